import type { HistoryState, NavigationGuardReturn, RouteLocationNormalized } from 'vue-router'
import { lastForcedSignOut } from '@/core/http/forcedSignOut'
import { redirectState } from '@/core/navigation/redirectOwner'
import { markOnboardingSeen, onboardingSeen } from '@/core/stores/recentAccounts'
import { useUserStore } from '@/core/stores/user'

/** Lets everybody in where the page is public; a visitor meets the guide on the first visit, else the sign-in page. */
export function guard(to: RouteLocationNormalized, from: RouteLocationNormalized): NavigationGuardReturn {
  const isFirst = from.matched.length === 0
  const user = useUserStore()
  const signedIn = user.token !== ''
  if (isFirst && signedIn) markOnboardingSeen()
  if (to.meta.public || signedIn) return true

  const query: Record<string, string> = {}
  if (to.fullPath !== '/') query.redirect = to.fullPath
  // Somebody may tap on while the sign-in page is still being fetched.
  const ended = lastForcedSignOut()
  if (ended) query.reason = ended.reason
  // A step back to a page that was one's own would otherwise push the sign-in page anew, and never leave it.
  const isStepInHistory = (history.state as HistoryState | null)?.current === to.fullPath
  const path = isFirst && !onboardingSeen() ? '/welcome' : '/login'
  return { path, query, state: redirectState(), replace: isStepInHistory }
}
