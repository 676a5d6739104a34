import { loadRouteLocation, type Router } from 'vue-router'

const FIRST_PAGE_TAKES = 2000

/** Fetches the tabs' pages while the phone has nothing else to do, so that each opens at the first tap. */
export function fetchTabPages(router: Router): void {
  const tabs = router.getRoutes().filter(({ name, meta }) => name === meta.tab)
  const fetchAll = () => {
    for (const { path } of tabs) {
      // A tap on the tab tries again, and tells.
      loadRouteLocation(router.resolve(path)).catch(() => {})
    }
  }
  setTimeout(() => {
    // Not on an iPhone.
    if ('requestIdleCallback' in window) requestIdleCallback(fetchAll)
    else fetchAll()
  }, FIRST_PAGE_TAKES)
}
