import { onActivated, onBeforeUnmount, onDeactivated, onMounted } from 'vue'

/**
 * Tells when the merchant comes to the screen and when they leave it, each once: a kept-alive screen is both mounted
 * and activated on its first visit, and what comes up on it later is only mounted. The result tells whether they are
 * there.
 */
export function onVisit(arrive: () => void, leave?: () => void): () => boolean {
  let isThere = false

  function begin(): void {
    if (isThere) return
    isThere = true
    arrive()
  }
  function end(): void {
    if (!isThere) return
    isThere = false
    leave?.()
  }
  onMounted(begin)
  onActivated(begin)
  onDeactivated(end)
  onBeforeUnmount(end)

  return () => isThere
}
