import { watch } from 'vue'
import {
  isNavigationFailure,
  NavigationFailureType,
  onBeforeRouteLeave,
  useRouter,
  type HistoryState,
  type LocationQuery,
  type LocationQueryRaw,
} from 'vue-router'
import { pendingRoute } from './pendingRoute'

/** The new query from the one that stands, or null when there is nothing to change. */
type QueryChange = (query: LocationQuery) => LocationQueryRaw | null

interface PageQueryOptions {
  /** The merchant stays where the page was scrolled to; a new address begins at the top otherwise. */
  staysInPlace?: boolean
}

/**
 * The only way for a page to write its own query. The router carries one navigation at a time, so a write must never
 * meet a way out: it comes in a later turn, waits while another page is on its way, and falls away with its page.
 *
 * The result tells whether the page still stands. Await it before anything that leads to another page. A page calls
 * this before its own leave guards.
 */
export function usePageQuery({ staysInPlace = false }: PageQueryOptions = {}): (
  change: QueryChange,
  state?: HistoryState,
) => Promise<boolean> {
  const router = useRouter()
  const pending = pendingRoute(router)
  const current = () => router.currentRoute.value
  const page = current().matched.at(-1)
  // Other leave guards may ask the merchant first; the router tells everybody else only after their answer.
  onBeforeRouteLeave((to) => void (pending.value = to))

  return async (change, state) => {
    const { path } = current()
    const isHere = () => current().path === path && current().matched.at(-1) === page

    // Whatever led to this write may also be what leads away, a moment later.
    await new Promise((nextTurn) => setTimeout(nextTurn))
    while (isHere()) {
      if (pending.value) {
        await new Promise((moved) => watch(pending, moved, { flush: 'sync', once: true }))
        continue
      }
      const { query, hash } = current()
      const written = change(query)
      if (!written) return true
      // The router itself tells of a failure; a way out that began meanwhile is waited for like any other.
      const location = { query: written, hash, state: { ...state, staysInPlace } }
      const failure = await router.replace(location).catch(() => undefined)
      if (isNavigationFailure(failure, NavigationFailureType.cancelled)) continue
      return isHere()
    }
    return false
  }
}
