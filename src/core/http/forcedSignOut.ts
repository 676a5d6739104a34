import { watch } from 'vue'
import { useUserStore } from '@/core/stores/user'
import { errorCode, errorReason, serviceErrorText } from './errors'
import { links } from './links'

export type SignOutReason = 'expired' | 'elsewhere'

interface ForcedSignOut {
  reason: SignOutReason
  /** The service's own, for the sign-in page. None when the session just ran out. */
  words: string
}

let last: ForcedSignOut | null = null

/** How the service ended the last session. Null when the merchant did, and once somebody has signed in again. */
export function lastForcedSignOut(): Readonly<ForcedSignOut> | null {
  return last
}

/** Ends the session that the service refused, if there is one, and opens the sign-in page, which says why. */
export function forceLogout(refusal: unknown): void {
  const user = useUserStore()
  if (user.token) {
    user.logout()
    last = {
      reason: errorReason(refusal) === 'signed_in_elsewhere' ? 'elsewhere' : 'expired',
      words: errorCode(refusal) === 401 ? '' : serviceErrorText(refusal),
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
  if (last) query.reason = last.reason
  links.openSignIn(query)
}
