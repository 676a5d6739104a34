import { watch, type Ref, type WatchSource } from 'vue'
import { noteArrival } from './arrivals'
import { useDoubleTap } from './doubleTap'

/** A page that turns into its next step, which begins at the top. */
export function usePageSteps(page: Readonly<Ref<HTMLElement | null>>, step: WatchSource) {
  watch(
    step,
    () => {
      window.scrollTo({ top: 0 })
      noteArrival(page.value)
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
