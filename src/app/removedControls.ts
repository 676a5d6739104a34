import { focusHeadingOf, isFocusLost, partsAround } from '@/ui/focusHeading'

/**
 * A button that goes away with what it did, at once or with the answer that it waited for, leaves the keyboard and the
 * screen reader nowhere. They go on with the same button of the next thing in its list, else from the heading above. A
 * page that knows a better place takes it at once.
 */
export function followRemovedControls(): void {
  window.addEventListener(
    'click',
    () => {
      const pressed = document.activeElement
      if (!(pressed instanceof HTMLButtonElement)) return
      const list = pressed.closest('ul, ol')
      const place = twinsIn(list, pressed).indexOf(pressed)
      const parts = partsAround(pressed)
      requestAnimationFrame(function goOn() {
        if (pressed.isConnected && pressed.getAttribute('aria-busy') === 'true') requestAnimationFrame(goOn)
        if (pressed.isConnected || !isFocusLost()) return
        const twins = list?.isConnected ? twinsIn(list, pressed) : []
        const next = twins[place] ?? twins.at(-1)
        if (next) next.focus({ preventScroll: true })
        else focusHeadingOf(parts)
      })
    },
    { capture: true },
  )
}

function twinsIn(list: Element | null, { className }: Element): HTMLButtonElement[] {
  const buttons = [...(list?.querySelectorAll('button') ?? [])]
  return buttons.filter((button) => button.className === className && !button.disabled)
}
