import { computed, ref } from 'vue'

/** What a display did so many ms ago it may no longer do. */
const LONGEST = 5 * 60_000
/** An answer that comes within a second needs no warning before it. */
const GRACE = 1000

/**
 * The time by which a page judges what displays do. A phone that comes out of a pocket shows yesterday's answer until
 * the next one is there, so the clock moves on when somebody looks, not with the answer.
 */
export function readingClock() {
  const now = ref(Date.now())
  const readAt = ref(now.value)
  const isSlow = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  function set(): void {
    clearTimeout(timer)
    isSlow.value = false
    now.value = Date.now()
  }

  return {
    now,
    /** What was read last says nothing about now, and nothing newer has come yet. */
    isOutdated: computed(() => isSlow.value && now.value - readAt.value > LONGEST),
    /** Somebody looks, and the page begins to read. */
    look(): void {
      set()
      timer = setTimeout(() => (isSlow.value = true), GRACE)
    },
    /** It has been read. */
    stamp(): void {
      set()
      readAt.value = now.value
    },
  }
}
