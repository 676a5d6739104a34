import { nextTick, watch } from 'vue'

/** Controls that are disabled while a call runs lose the focus. The last one gets it back when nothing else took it. */
export function useKeptFocus(isBusy: () => boolean): void {
  let last: Element | null = null
  watch(
    isBusy,
    async (busy) => {
      if (busy) {
        last = document.activeElement
        return
      }
      await nextTick()
      const isLost = document.activeElement === document.body || document.activeElement === last
      if (isLost && last instanceof HTMLElement) last.focus({ preventScroll: true })
    },
    { flush: 'sync' },
  )
}
