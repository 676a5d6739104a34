import { watch } from 'vue'
import { useUserStore } from '@/core/stores/user'
import { errorCode, errorReason, serviceErrorText } from './errors'
import { links } from './links'

export type SignOutReason = 'expired' | 'elsewhere'

interface ForcedSignOut {
  reason: SignOutReason
  /** The service's own, for the sign-in page. None when the session just ran out. */
  words: string
  at: number
}

const REASON_STAYS_KNOWN = 5000

let last: ForcedSignOut | null = null

/** How the service ended the last session. Null when the merchant did, and once somebody has signed in again. */
export function lastForcedSignOut(): Readonly<ForcedSignOut> | null {
  return last
}

/**
 * Ends the session that the service refused and opens the sign-in page, which says why. Calls that fail just after
 * it repeat its reason.
 */
export function forceLogout(refusal: unknown): void {
  const user = useUserStore()
  const wasSignedIn = user.token !== ''
  user.logout()
  if (wasSignedIn) {
    last = {
      reason: errorReason(refusal) === 'signed_in_elsewhere' ? 'elsewhere' : 'expired',
      words: errorCode(refusal) === 401 ? '' : serviceErrorText(refusal),
      at: Date.now(),
    }
    watch(
      () => user.token,
      () => (last = null),
      { flush: 'sync', once: true },
    )
  }

  const route = links.currentRoute()
  if (route.name === 'login') return
  const query: Record<string, string> = {}
  if (route.fullPath !== '/') query.redirect = route.fullPath
  if (last && Date.now() - last.at < REASON_STAYS_KNOWN) query.reason = last.reason
  links.openSignIn(query)
}
