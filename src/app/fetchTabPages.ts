import { loadRouteLocation, type Router } from 'vue-router'

const FIRST_PAGE_TAKES = 2000

const pause = (time: number) => new Promise((isOver) => setTimeout(isOver, time))
// Not on an iPhone.
const idle = () =>
  'requestIdleCallback' in window ? new Promise((isIdle) => requestIdleCallback(isIdle)) : pause(0)

/**
 * Fetches the tabs' pages while the phone has nothing else to do, so that each opens at the first tap. One after the
 * other: all at once they would keep a slow phone from answering.
 */
export async function fetchTabPages(router: Router): Promise<void> {
  const tabs = router.getRoutes().filter(({ name, meta }) => name === meta.tab)
  await pause(FIRST_PAGE_TAKES)
  for (const { path } of tabs) {
    await idle()
    // A tap on the tab tries again, and tells.
    await loadRouteLocation(router.resolve(path)).catch(() => {})
  }
}
