import { shallowRef, type ShallowRef } from 'vue'
import type { RouteLocationNormalized, Router } from 'vue-router'

type PendingRoute = ShallowRef<RouteLocationNormalized | null>

const followed = new WeakMap<Router, PendingRoute>()

/** Where the router is on its way to, which it does not tell itself; null while a page stands. */
export function pendingRoute(router: Router): PendingRoute {
  const known = followed.get(router)
  if (known) return known
  const pending: PendingRoute = shallowRef(null)
  followed.set(router, pending)
  const end = (to: RouteLocationNormalized) => {
    if (pending.value === to) pending.value = null
  }
  router.beforeEach((to) => void (pending.value = to))
  router.afterEach(end)
  router.onError((_error, to) => end(to))
  return pending
}
