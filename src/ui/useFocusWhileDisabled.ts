import { watch } from 'vue'
import { isFocusLost } from './focusHeading'

/** A browser takes the focus from a button that is disabled while something runs. It gets it back, unless another has it. */
export function useFocusWhileDisabled(
  isDisabled: () => boolean | undefined,
  button: () => HTMLElement | null,
): void {
  let hadFocus = false
  watch(isDisabled, (now) => now && (hadFocus = document.activeElement === button()), { flush: 'sync' })
  watch(isDisabled, (now) => !now && hadFocus && isFocusLost() && button()?.focus({ preventScroll: true }), {
    flush: 'post',
  })
}
