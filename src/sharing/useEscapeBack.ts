import { onBeforeUnmount, watch } from 'vue'
import { isForInputMethod } from '@/ui/gestures/inputMethod'
import { hasFloatingLayer } from '@/ui/sheets/floatingLayers'

/** While active, Escape goes one step back in a sheet that it would close otherwise. */
export function useEscapeBack(
  isActive: () => boolean,
  panel: () => HTMLElement | null | undefined,
  goBack: () => void,
): void {
  function onKeydown(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || event.defaultPrevented || isForInputMethod(event) || hasFloatingLayer())
      return
    const focused = document.activeElement
    if (focused && focused !== document.body && !panel()?.contains(focused)) return
    event.preventDefault()
    event.stopImmediatePropagation()
    goBack()
  }

  // On the window, so that it hears the key before the sheet does.
  const stop = () => window.removeEventListener('keydown', onKeydown, true)
  watch(isActive, (active) => (active ? window.addEventListener('keydown', onKeydown, true) : stop()))
  onBeforeUnmount(stop)
}
