/** Whether the panel's content has gone up under a bar that stays on screen. */
export function isUnderBar(panel: HTMLElement, bar: HTMLElement): boolean {
  return panel.getBoundingClientRect().top < bar.getBoundingClientRect().bottom - 1
}

/** Lets the panel begin right below a bar that sticks, however short its content is. Gives the position held. */
export function scrollPanelBelow(panel: HTMLElement, bar: HTMLElement): number {
  const { top, height } = panel.getBoundingClientRect()
  const position = window.scrollY + top - bar.getBoundingClientRect().bottom
  const bottoms = [...panel.children].map((child) => child.getBoundingClientRect().bottom - top)
  const content = Math.max(0, ...bottoms)
  const pageWithoutSpare = document.documentElement.scrollHeight - (height - content)
  const missing = position + window.innerHeight - pageWithoutSpare
  panel.style.minHeight = missing > 0 ? `${content + missing}px` : ''
  window.scrollTo(0, position)
  return position
}

/** What loads into a new tab moves the page; for a moment it is moved back. */
export function holdScroll(position: number, isOver: () => boolean): void {
  const end = performance.now() + 300
  const hold = () => {
    if (isOver() || performance.now() > end) return
    if (Math.abs(window.scrollY - position) > 1) window.scrollTo(0, position)
    requestAnimationFrame(hold)
  }
  requestAnimationFrame(hold)
}
