import { onActivated, onBeforeUnmount, onDeactivated, onMounted } from 'vue'

/**
 * Loads when the screen appears and again `pause` ms after each load ended. Nothing runs while the page is hidden
 * or another screen stands in front; coming back loads at once. The result loads now, by hand.
 */
export function pollWhileSeen(load: () => Promise<unknown>, pause: number): () => Promise<void> {
  let active = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let running: Promise<void> | null = null

  const isSeen = () => active && document.visibilityState === 'visible'

  function refresh(): Promise<void> {
    clearTimeout(timer)
    running ??= load()
      // The load tells its own failures; the next one comes all the same.
      .catch(() => {})
      .then(() => {
        running = null
        clearTimeout(timer)
        if (isSeen()) timer = setTimeout(refresh, pause)
      })
    return running
  }

  function follow(): void {
    if (isSeen()) void refresh()
    else clearTimeout(timer)
  }
  // A kept-alive screen is mounted and activated on its first visit: one load serves both.
  function appear(): void {
    if (active) return
    active = true
    document.addEventListener('visibilitychange', follow)
    follow()
  }
  function leave(): void {
    active = false
    document.removeEventListener('visibilitychange', follow)
    follow()
  }

  onMounted(appear)
  onActivated(appear)
  onDeactivated(leave)
  onBeforeUnmount(leave)
  return refresh
}
