import { watch } from 'vue'
import { focusHeadingOf, isFocusLost, partsAround } from './focusHeading'

/**
 * Controls that are disabled while a call runs lose the focus. The last one gets it back when nothing else took it. Has
 * it gone, the focus goes to `around`, else to the heading above.
 */
export function useKeptFocus(isBusy: () => boolean, around?: () => HTMLElement | null | undefined): void {
  let last: Element | null = null
  let parts: Element[] = []
  watch(
    isBusy,
    (busy) => {
      // Where a sheet asked first, the focus comes back from it only after the call has begun.
      if (!busy && isFocusLost()) return
      last = document.activeElement
      parts = partsAround(last)
    },
    { flush: 'sync' },
  )
  watch(
    isBusy,
    (busy) => {
      const isLost = document.activeElement === document.body || document.activeElement === last
      const heir = last?.isConnected ? last : around?.()
      if (busy || !isLost) return
      if (heir instanceof HTMLElement) heir.focus({ preventScroll: true })
      else focusHeadingOf(parts)
    },
    { flush: 'post' },
  )
}
