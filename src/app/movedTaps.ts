const CONTROL = 'a, button, input, label, summary, [role="button"]'

/**
 * A tap takes the focus out of a field before it clicks. Whatever the page puts away or says then moves the button off
 * the finger, and the browser clicks beside it: the merchant would have to tap again. Call it after `ignoreSecondTaps`.
 */
export function followMovedTaps(): void {
  let press: MouseEvent | null = null
  window.addEventListener('mousedown', (event) => (press = event), { capture: true })
  window.addEventListener(
    'click',
    (click) => {
      // By keyboard, or by our own code.
      if (click.detail === 0 || !press) return
      const { target, clientX, clientY } = press
      press = null
      const control = target instanceof Element && target.closest<HTMLElement>(CONTROL)
      if (!control || control.contains(click.target as Node)) return
      if (clientX !== click.clientX || clientY !== click.clientY) return
      click.stopImmediatePropagation()
      click.preventDefault()
      control.click()
    },
    { capture: true },
  )
}
