import { onBeforeUnmount, ref, watch, type Ref } from 'vue'
import { isCalm } from '@/ui/gestures/isCalm'

const TURN = 6000

/** Shows one of so many after the other, unless somebody is busy with them. */
export function useSlides(count: () => number): {
  place: Readonly<Ref<number>>
  isPaused: Ref<boolean>
  /** Before the first comes the last. */
  show: (place: number) => void
} {
  const place = ref(0)
  const isPaused = ref(false)
  const isStill = isCalm()
  let timer: ReturnType<typeof setInterval> | undefined

  const turnTo = (next: number) => (place.value = (next + count()) % count())

  function restart(): void {
    clearInterval(timer)
    if (isStill || count() < 2) return
    timer = setInterval(() => {
      if (!isPaused.value && document.visibilityState === 'visible') turnTo(place.value + 1)
    }, TURN)
  }
  watch(
    count,
    () => {
      if (place.value >= count()) place.value = 0
      restart()
    },
    { immediate: true },
  )
  onBeforeUnmount(() => clearInterval(timer))

  return {
    place,
    isPaused,
    show(next) {
      turnTo(next)
      restart()
    },
  }
}
