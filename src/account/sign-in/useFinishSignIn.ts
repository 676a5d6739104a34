import { useRoute, useRouter } from 'vue-router'
import { readRedirect } from '@/account/shared/readRedirect'
import type { AccountForm } from '@/account/shared/useAccountForm'
import type { LoginResult } from '@/core/api/auth'
import { rememberRecentAccount } from '@/core/stores/recentAccounts'
import { useUserStore } from '@/core/stores/user'

/** Keeps who signed in and opens the page that was first asked for. */
export function useFinishSignIn({ form }: AccountForm) {
  const route = useRoute()
  const router = useRouter()
  const user = useUserStore()
  // Creation pages count too: this is a way forward, not a way back.
  const redirect = readRedirect(route.query.redirect)

  /** `remember` is false for a social account, whose name opens nothing in the password form. */
  return async (result: LoginResult, { remember = true } = {}): Promise<void> => {
    user.signIn(result)
    if (remember) rememberRecentAccount(result.user.username || form.username)
    const target = result.user.deletionScheduledAt ? '/settings/deletion-pending' : redirect || '/'
    // The router itself tells of a page that does not load.
    await router.replace(target).catch(() => {})
  }
}
