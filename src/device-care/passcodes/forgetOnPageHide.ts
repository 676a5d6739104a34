import { onScopeDispose } from 'vue'

/** A browser may keep a page that was left, with all that was typed in it. */
export function forgetOnPageHide(forget: () => void): void {
  window.addEventListener('pagehide', forget)
  onScopeDispose(() => window.removeEventListener('pagehide', forget))
}
