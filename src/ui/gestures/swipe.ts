/** Which way a finger goes, once it has gone far enough to tell. */
export function swipeAxis(dx: number, dy: number): 'x' | 'y' | null {
  const across = Math.abs(dx)
  const along = Math.abs(dy)
  if (across < 10 && along < 10) return null
  return across > 1.2 * along ? 'x' : 'y'
}

/** The tab on the side that the finger uncovers, if there is one. */
export function neighbourTab<T>(tabs: readonly T[], current: T, dx: number, isRtl: boolean): T | undefined {
  const index = tabs.indexOf(current)
  if (index < 0 || dx === 0) return undefined
  const goesForward = dx < 0 !== isRtl
  return tabs[index + (goesForward ? 1 : -1)]
}

/** Whether a swipe was long or quick enough to change the tab. */
export function isSwipe(dx: number, elapsed: number, width: number): boolean {
  const distance = Math.abs(dx)
  const isFlick = distance >= 30 && distance / Math.max(elapsed, 1) >= 0.5
  return isFlick || distance >= Math.min(80, width / 4)
}

const CONTROLS =
  'input, textarea, select, video, [contenteditable=""], [contenteditable="true"], [role="slider"], [data-swipe-ignore]'

function scrollsSideways(element: Element): boolean {
  return (
    element.scrollWidth > element.clientWidth + 1 && /auto|scroll/.test(getComputedStyle(element).overflowX)
  )
}

/** Whether a swipe may begin on what the finger touched inside the area. */
export function isSwipeable(target: EventTarget | null, area: Element): boolean {
  let element = target instanceof Element ? target : null
  while (element && element !== area) {
    if (element.matches(CONTROLS) || scrollsSideways(element)) return false
    element = element.parentElement
  }
  return true
}
