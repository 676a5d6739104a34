/** Where reading goes on when the control that had the focus went away with what stood there before. */
export function focusHeading(page: ParentNode | null = document): void {
  const heading = page?.querySelector<HTMLElement>('h2') ?? page?.querySelector<HTMLElement>('h1')
  if (!heading) return
  heading.tabIndex = -1
  heading.focus({ preventScroll: true })
}

export const isFocusLost = () => document.activeElement === document.body
