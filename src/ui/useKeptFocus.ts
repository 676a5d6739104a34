import { watch } from 'vue'

/**
 * Controls that are disabled while a call runs lose the focus. The last one gets it back when nothing else took it, and
 * what stands around them when it has gone.
 */
export function useKeptFocus(isBusy: () => boolean, around?: () => HTMLElement | null | undefined): void {
  let last: Element | null = null
  watch(isBusy, (busy) => busy && (last = document.activeElement), { flush: 'sync' })
  watch(
    isBusy,
    (busy) => {
      const isLost = document.activeElement === document.body || document.activeElement === last
      const heir = last?.isConnected ? last : around?.()
      if (!busy && isLost && heir instanceof HTMLElement) heir.focus({ preventScroll: true })
    },
    { flush: 'post' },
  )
}
