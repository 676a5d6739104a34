import type { NavigationGuardReturn, RouteLocationNormalized } from 'vue-router'
import { lastForcedSignOut } from '@/core/http/forcedSignOut'
import { notePageOwner, redirectState } from '@/core/navigation/redirectOwner'
import { markOnboardingSeen, onboardingSeen } from '@/core/stores/recentAccounts'
import { useUserStore } from '@/core/stores/user'

/** Lets everybody in where the page is public; a visitor meets the guide on the first visit, else the sign-in page. */
export function guard(to: RouteLocationNormalized, from: RouteLocationNormalized): NavigationGuardReturn {
  const isFirst = from.matched.length === 0
  const user = useUserStore()
  const signedIn = user.token !== ''
  if (signedIn) notePageOwner(user.userInfo?.id)
  if (isFirst && signedIn) markOnboardingSeen()
  if (to.meta.public || signedIn) return true

  const query: Record<string, string> = {}
  if (to.fullPath !== '/') query.redirect = to.fullPath
  // Somebody may tap on while the sign-in page is still being fetched.
  const ended = lastForcedSignOut()
  if (ended) query.reason = ended.reason
  return { path: isFirst && !onboardingSeen() ? '/welcome' : '/login', query, state: redirectState() }
}
