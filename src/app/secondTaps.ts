const LASTS = 400
const REACH = 24
const PRESSED = 'a, button, input, select, textarea, summary, label, [role], [tabindex]'

interface Tap {
  control: Element | null
  page: string
  at: number
  x: number
  y: number
}

/**
 * Many people tap everything twice. The second tap would press whatever has meanwhile come up under the finger, on the
 * next page, in a sheet or in a list that moved up, or close the menu that the first one opened.
 */
export function ignoreSecondTaps(): void {
  let last: Tap | null = null
  let isLost = false

  function onPress(press: PointerEvent): void {
    isLost = last !== null && isSecond(press, last)
    // A third one counts again: somebody is tapping on purpose.
    last = null
    onTouch(press)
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
    if (event instanceof InputEvent) last = null
  }

  window.addEventListener('pointerdown', onPress, { capture: true })
  for (const touch of ['touchstart', 'touchend'] as const)
    window.addEventListener(touch, onTouch, { capture: true, passive: true })
  for (const mouse of ['mousedown', 'click'] as const)
    window.addEventListener(mouse, onMouse, { capture: true })
  window.addEventListener('input', onInput, { capture: true })
}

function isSecond(press: PointerEvent, last: Tap): boolean {
  const { control, page, at, x, y } = tapOf(press)
  if (at - last.at >= LASTS || Math.hypot(x - last.x, y - last.y) >= REACH) return false
  if (page !== last.page) return true
  if (control === last.control) return control?.matches('summary, [aria-expanded]') ?? false
  // Where nothing has changed, somebody types on small keys.
  return pressedBy(document.elementFromPoint(last.x, last.y)) !== last.control
}

function tapOf({ target, timeStamp: at, clientX: x, clientY: y }: MouseEvent): Tap {
  return { control: pressedBy(target), page: location.pathname, at, x, y }
}

/** A label and its field are one. */
function pressedBy(target: EventTarget | null): Element | null {
  if (!(target instanceof Element)) return null
  const control = target.closest(PRESSED) ?? target
  return control instanceof HTMLLabelElement ? (control.control ?? control) : control
}
