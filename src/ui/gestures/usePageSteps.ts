import { nextTick, watch, type Ref, type WatchSource } from 'vue'
import { focusHeading, isFocusLost } from '@/ui/focusHeading'
import { noteArrival } from './arrivals'
import { useDoubleTap } from './doubleTap'

/** A page that turns into its next step, which begins at the top. */
export function usePageSteps(page: Readonly<Ref<HTMLElement | null>>, step: WatchSource) {
  watch(
    step,
    async () => {
      window.scrollTo({ top: 0 })
      noteArrival(page.value)
      // The page may have a better place for it.
      await nextTick()
      if (isFocusLost()) focusHeading(page.value)
    },
    { flush: 'post' },
  )

  // Whoever taps "Next" or "Back" twice has not seen the step whose buttons lie there now.
  const isDoubleTap = useDoubleTap(step)
  return {
    dropSecondTap(tap: Event): void {
      if (!isDoubleTap(tap)) return
      tap.preventDefault()
      tap.stopPropagation()
    },
  }
}
