const FOCUSABLE = 'button, input, textarea, select, a[href], [tabindex]'
const UNREACHABLE = '[hidden], [inert], [style*="display: none"]'

/** Where Tab must put the focus to keep it in the panel, or null when the browser's own next step stays inside. */
export function trappedFocus(panel: HTMLElement, backwards: boolean): HTMLElement | null {
  const stops = tabStops(panel)
  const first = stops[0]
  const last = stops.at(-1)
  if (!first || !last) return panel

  const focused = document.activeElement
  if (!panel.contains(focused)) return backwards ? last : first
  if (backwards) return focused === panel || isSameStop(focused, first) ? last : null
  return isSameStop(focused, last) ? first : null
}

export function tabStops(panel: HTMLElement): HTMLElement[] {
  const elements = Array.from(panel.querySelectorAll<HTMLElement>(FOCUSABLE)).filter(
    (element) =>
      element.tabIndex >= 0 &&
      !element.hasAttribute('disabled') &&
      !element.closest(UNREACHABLE) &&
      element.getClientRects().length > 0,
  )
  return elements.filter((element) => !elements.some((other) => isChosenInstead(other, element)))
}

// Tab stops once at a group of radio buttons: at the chosen one, or at any while none is chosen.
const isRadio = (element: Element | null): element is HTMLInputElement =>
  element instanceof HTMLInputElement && element.type === 'radio'

const isSameStop = (a: Element | null, b: Element) =>
  a === b || (isRadio(a) && isRadio(b) && a.name !== '' && a.name === b.name)

const isChosenInstead = (other: HTMLElement, element: HTMLElement) =>
  other !== element && isSameStop(other, element) && isRadio(other) && other.checked
