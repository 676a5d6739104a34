export const isFocusLost = () => document.activeElement === document.body

/** Where reading goes on when the control that had the focus went away with what stood there before. */
export function focusHeading(part: ParentNode | null): void {
  const heading = part?.querySelector<HTMLElement>('h2') ?? part?.querySelector<HTMLElement>('h1')
  if (!heading) return
  heading.tabIndex = -1
  heading.focus({ preventScroll: true })
}

/** What an element stands in, from the inside out: asked while it is still there. */
export function partsAround(element: Element | null): Element[] {
  const part = element?.parentElement?.closest('section, article, [role="dialog"], main')
  return part ? [part, ...partsAround(part)] : []
}

/** Of what stood around an element that has gone, the closest that is still there and has a heading. */
export function focusHeadingOf(parts: readonly Element[]): void {
  focusHeading(parts.find((part) => part.isConnected && part.querySelector('h1, h2')) ?? null)
}
