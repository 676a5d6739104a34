import { computed, nextTick, onMounted, ref } from 'vue'
import { afterPaint } from '@/core/async/afterPaint'
import { latestWins } from '@/core/async/latestWins'
import type { CreatorTaskEntry } from '../conversation/taskCard'

/** More than a screen holds. */
const FIRST = 6
const STEP = 3

/**
 * A long talk opens at its end: the newest cards stand at once, from the one that changed last, and the older ones come above
 * them a few at a time.
 */
export function useNewestCards(cards: () => readonly CreatorTaskEntry[]) {
  const isHere = latestWins()()
  const times = cards().map(({ updatedAt }) => Date.parse(updatedAt) || 0)
  const changedLast = times.lastIndexOf(Math.max(...times))
  const missing = ref(Math.max(0, Math.min(changedLast, times.length - FIRST)))

  async function addOlder(): Promise<void> {
    // iPhones let the page jump when something comes above what is read.
    const keepsPlace = CSS.supports('overflow-anchor', 'auto')
    while (missing.value > 0) {
      await afterPaint()
      if (!isHere()) return
      const oldest = document.getElementById(cards()[missing.value]?.localId ?? '')
      const before = oldest?.getBoundingClientRect().top ?? 0
      missing.value = Math.max(0, missing.value - STEP)
      await nextTick()
      if (keepsPlace || !oldest || before >= 0) continue
      window.scrollBy({ top: oldest.getBoundingClientRect().top - before, behavior: 'instant' })
    }
  }
  onMounted(addOlder)

  return computed(() => cards().slice(missing.value))
}
