import { watch } from 'vue'
import { useUserStore } from '@/core/stores/user'
import { links } from './links'

export type SignOutReason = 'expired' | 'elsewhere'

const REASON_STAYS_KNOWN = 5000

let last: { at: number; reason: SignOutReason } | null = null

/** Why the service ended the last session. Null when the merchant did, and once somebody has signed in again. */
export function signOutReason(): SignOutReason | null {
  return last?.reason ?? null
}

/**
 * Ends the session and opens the sign-in page, which says why. Calls that fail just after a forced sign-out
 * repeat its reason.
 */
export function forceLogout(forced: boolean, reason: SignOutReason = 'expired'): void {
  const user = useUserStore()
  user.logout()
  if (forced) {
    last = { at: Date.now(), reason }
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
  if (last && (forced || Date.now() - last.at < REASON_STAYS_KNOWN)) query.reason = last.reason
  links.openSignIn(query)
}
