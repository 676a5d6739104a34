const seenSince = new WeakMap<Element, number>()

/** Notes a page, sheet or dialog that has just come up. The merchant sees it from the next frame on. */
export function noteArrival(layer: Element | null | undefined): void {
  if (!layer) return
  seenSince.set(layer, Infinity)
  requestAnimationFrame(() => seenSince.set(layer, performance.now()))
}

/** Since when one sees the page, sheet or dialog that an element stands on. */
export function arrivalOf(element: Element | null): number {
  if (!element) return -Infinity
  return seenSince.get(element) ?? arrivalOf(element.parentElement)
}
