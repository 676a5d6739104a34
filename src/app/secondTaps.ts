import { arrivalOf } from '@/ui/gestures/arrivals'

const LASTS = 400
const REACH = 24
const PRESSED = 'a, button, input, select, textarea, summary, label, [role], [tabindex]'
const OPENS = 'summary, [aria-expanded]'
const TOGGLES = '[aria-pressed], [type="checkbox"]'

interface Touch {
  control: Element | null
  at: number
  x: number
  y: number
}

interface Tap extends Touch {
  page: string
  /** When the screen had drawn what it did. */
  seenAt: number
}

/**
 * A tap counts for what the merchant saw. Many people tap everything twice, and go on tapping while nothing seems to
 * happen. That would press whatever has meanwhile come up under the finger, on the next page, in a sheet or in a list
 * that moved up, close the menu that the first tap opened, and take back what it chose.
 */
export function ignoreSecondTaps(): void {
  /** The last touch, whatever became of it. */
  let finger: Touch | null = null
  let pausesFrom = -Infinity
  /** The last tap that counted, unless another touch followed. */
  let last: Tap | null = null
  let isLost = false

  /** What came up where the finger was takes no tap before a pause in the tapping, long enough to see it. */
  function isUnseen(press: Touch): boolean {
    const arrival = arrivalOf(press.control)
    const isBack = press.control?.closest('[data-app-back]')
    if (!finger || !isNear(press, finger) || isBack) pausesFrom = -Infinity
    // A control that took the last tap, too, stands on what has come up: it has only stayed.
    else if (arrival > finger.at)
      pausesFrom = press.control === finger.control && !isLost ? -Infinity : arrival
    const isTooSoon = press.at - pausesFrom < LASTS
    if (isTooSoon) pausesFrom = press.at
    return isTooSoon
  }

  function onPress(event: PointerEvent): void {
    const press = touchOf(event)
    const isSlip = isUnseen(press) || (last !== null && isSecond(press, last))
    isLost = isSlip && !isByScreenReader(event)
    // Nor has anybody seen the next page or sheet before a pause. Rows that move up are removed one after the other.
    const isRowGone = last?.page === location.pathname && !last.control?.isConnected
    if (isLost && press.control !== last?.control && !isRowGone) pausesFrom = press.at
    finger = press
    // A third one counts again: somebody is tapping on purpose. Nobody means to turn a switch back and forth.
    if (!isLost || !press.control?.matches(TOGGLES)) last = null
    onTouch(event)
  }

  function onTouch(touch: Event): void {
    if (isLost) touch.stopImmediatePropagation()
  }

  function onMouse(event: MouseEvent): void {
    // By keyboard, or by our own code.
    if (event.detail === 0) return
    onTouch(event)
    // Nor does it take the focus from a field that has just come up.
    if (isLost) event.preventDefault()
    else if (event.type === 'click') last = tapOf(event)
  }

  /** Whoever has typed in between means the next tap. Switches tell of input too, but of nothing typed. */
  function onInput(event: Event): void {
    if (event instanceof InputEvent) last = finger = null
  }

  window.addEventListener('pointerdown', onPress, { capture: true })
  for (const touch of ['touchstart', 'touchend'] as const)
    window.addEventListener(touch, onTouch, { capture: true, passive: true })
  for (const mouse of ['mousedown', 'click'] as const)
    window.addEventListener(mouse, onMouse, { capture: true })
  window.addEventListener('input', onInput, { capture: true })
}

const isNear = (a: Touch, b: Touch) => Math.hypot(a.x - b.x, a.y - b.y) < REACH

/** It presses for its user with a mouse that touches nothing. */
const isByScreenReader = ({ pointerType, pressure }: PointerEvent) =>
  pointerType === 'mouse' && pressure === 0

function isSecond(press: Touch, last: Tap): boolean {
  if (!isNear(press, last)) return false
  const { control, at } = press
  const isSame = control === last.control
  if (isSame && control?.matches(TOGGLES)) return at - last.seenAt < LASTS
  if (at - last.at >= LASTS) return false
  if (location.pathname !== last.page) return true
  if (isSame) return control?.matches(OPENS) ?? false
  // Where nothing has changed, somebody types on small keys.
  return pressedBy(document.elementFromPoint(last.x, last.y)) !== last.control
}

function touchOf({ target, timeStamp: at, clientX: x, clientY: y }: MouseEvent): Touch {
  return { control: pressedBy(target), at, x, y }
}

function tapOf(event: MouseEvent): Tap {
  const tap = { ...touchOf(event), page: location.pathname, seenAt: Infinity }
  requestAnimationFrame(() => (tap.seenAt = performance.now()))
  return tap
}

/** A label and its field are one. */
function pressedBy(target: EventTarget | null): Element | null {
  if (!(target instanceof Element)) return null
  const control = target.closest(PRESSED) ?? target
  return control instanceof HTMLLabelElement ? (control.control ?? control) : control
}
