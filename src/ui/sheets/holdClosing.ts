import { holdBack } from '@/core/platform/backButton'

/** Takes Escape and the phone's back button away, for a dialog that must not be left. Call the result to let go. */
export function holdClosing(): () => void {
  const letBackGo = holdBack()
  window.addEventListener('keydown', swallowEscape, true)
  return () => {
    letBackGo()
    window.removeEventListener('keydown', swallowEscape, true)
  }
}

function swallowEscape(event: KeyboardEvent): void {
  if (event.key !== 'Escape') return
  event.preventDefault()
  event.stopImmediatePropagation()
}
