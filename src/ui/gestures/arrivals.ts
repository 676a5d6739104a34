const seenSince = new WeakMap<Element, number>()

/** Notes a page, a sheet or a button that has just come up. The merchant sees it from the next frame on. */
export function noteArrival(layer: Element | null | undefined): void {
  if (!layer) return
  seenSince.set(layer, Infinity)
  requestAnimationFrame(() => seenSince.set(layer, performance.now()))
}

/** Since when one sees an element: it may be newer than the page or sheet that it stands on, or older. */
export function arrivalOf(element: Element | null): number {
  if (!element) return -Infinity
  return Math.max(seenSince.get(element) ?? -Infinity, arrivalOf(element.parentElement))
}
