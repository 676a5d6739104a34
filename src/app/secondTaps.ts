const LASTS = 400
const REACH = 24

/**
 * Many people tap everything twice. The second tap would press whatever the next page, or the sheet that has just come
 * up, has in that place, or close the menu that the first one opened.
 */
export function ignoreSecondTaps(): void {
  let last = {
    opener: null as Element | null,
    layer: null as Element | null,
    page: '',
    at: -Infinity,
    x: 0,
    y: 0,
  }

  function onClick(click: MouseEvent): void {
    // By keyboard, or by our own code.
    if (click.detail === 0) return
    const target = click.target instanceof Element ? click.target : null
    const opener = target?.closest('[aria-expanded]') ?? null
    const layer = target?.closest('[role="dialog"]') ?? null
    const { timeStamp: at, clientX: x, clientY: y } = click
    const tap = { opener, layer, page: location.pathname, at, x, y }
    const isSecond = at - last.at < LASTS && Math.hypot(x - last.x, y - last.y) < REACH
    const isElsewhere = tap.page !== last.page || layer !== last.layer
    const isLost = isSecond && (isElsewhere || (opener !== null && opener === last.opener))
    // A third one counts again: somebody is tapping on purpose.
    last = isLost ? { ...tap, at: -Infinity } : tap
    if (!isLost) return
    click.preventDefault()
    click.stopImmediatePropagation()
  }

  document.addEventListener('click', onClick, { capture: true })
}
