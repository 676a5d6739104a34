import type { NavigationGuardReturn, RouteLocationNormalized } from 'vue-router'
import { markOnboardingSeen, onboardingSeen } from '@/core/stores/recentAccounts'
import { useUserStore } from '@/core/stores/user'

/** Lets everybody in where the page is public; a visitor meets the guide on the first visit, else the sign-in page. */
export function guard(to: RouteLocationNormalized, from: RouteLocationNormalized): NavigationGuardReturn {
  const isFirst = from.matched.length === 0
  const signedIn = useUserStore().token !== ''
  if (isFirst && signedIn) markOnboardingSeen()
  if (to.meta.public || signedIn) return true
  return {
    path: isFirst && !onboardingSeen() ? '/welcome' : '/login',
    query: to.fullPath === '/' ? {} : { redirect: to.fullPath },
  }
}
