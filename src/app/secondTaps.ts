const LASTS = 400
const REACH = 24

/**
 * Many people tap everything twice. The second tap would press whatever the next page has in that place, or close the
 * menu that the first one opened.
 */
export function ignoreSecondTaps(): void {
  let last = { opener: null as Element | null, page: '', at: -Infinity, x: 0, y: 0 }

  function onClick(click: MouseEvent): void {
    // By keyboard, or by our own code.
    if (click.detail === 0) return
    const opener = click.target instanceof Element ? click.target.closest('[aria-expanded]') : null
    const { timeStamp: at, clientX: x, clientY: y } = click
    const tap = { opener, page: location.pathname, at, x, y }
    const isSecond = at - last.at < LASTS && Math.hypot(x - last.x, y - last.y) < REACH
    const isLost = isSecond && (tap.page !== last.page || (opener !== null && opener === last.opener))
    // A third one counts again: somebody is tapping on purpose.
    last = isLost ? { ...tap, at: -Infinity } : tap
    if (!isLost) return
    click.preventDefault()
    click.stopImmediatePropagation()
  }

  document.addEventListener('click', onClick, { capture: true })
}
