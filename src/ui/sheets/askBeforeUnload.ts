import { onScopeDispose, watch } from 'vue'

/**
 * For unsaved input when the merchant reloads, or steps back out of the app altogether: no page is asked then, only the
 * browser can ask, in its own words.
 */
export function askBeforeUnload(hasChanges: () => boolean): void {
  const ask = (event: BeforeUnloadEvent) => event.preventDefault()
  const rest = () => window.removeEventListener('beforeunload', ask)
  // Only while it is needed: a page that listens is not kept for the way back by every browser.
  watch(hasChanges, (has) => (has ? window.addEventListener('beforeunload', ask) : rest()), {
    immediate: true,
  })
  onScopeDispose(rest)
}
