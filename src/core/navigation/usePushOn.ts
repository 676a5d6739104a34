import { useRoute, useRouter, type RouteLocationRaw } from 'vue-router'
import { contextQuery } from './contextQuery'

/** Opens a page that goes on with this one's store and display, and with the task that waits for an ad. */
export function usePushOn(): (to: RouteLocationRaw) => Promise<unknown> {
  const route = useRoute()
  const router = useRouter()
  return (to) => {
    const { path, query } = router.resolve(to)
    return router.push({ path, query: { ...contextQuery(route.query), ...query } })
  }
}
