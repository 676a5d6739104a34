import { useRoute, useRouter } from 'vue-router'
import { readRedirect } from '@/account/shared/readRedirect'
import type { AccountForm } from '@/account/shared/useAccountForm'
import { previousEntry } from '@/core/navigation/previousEntry'
import { isRedirectFor } from '@/core/navigation/redirectOwner'
import { replaceWithPrevious } from '@/core/navigation/replaceWithPrevious'
import { rememberRecentAccount } from '@/core/stores/recentAccounts'
import { useUserStore, type LoginResult } from '@/core/stores/user'

/** Keeps who signed in and opens the page that was first asked for. */
export function useFinishSignIn({ form }: AccountForm) {
  const route = useRoute()
  const router = useRouter()
  const user = useUserStore()
  // Creation pages count too: this is a way forward, not a way back.
  const redirect = readRedirect(route.query.redirect)

  /** `remember` is false for a social account, whose name opens nothing in the password form. */
  return async (result: LoginResult, { remember = true } = {}): Promise<void> => {
    const previous = previousEntry()
    user.signIn(result)
    if (remember) rememberRecentAccount(result.user.username || form.username)
    const asked = isRedirectFor(result.user.id) ? redirect : ''
    const target = result.user.deletionScheduledAt ? '/settings/deletion-pending' : asked || '/'
    // Neither the guide nor the same page once more stands behind it.
    const isBehind = previous?.startsWith('/welcome') || previous === target
    const opened = isBehind ? replaceWithPrevious(router, target) : router.replace(target)
    // The router itself tells of a page that does not load.
    await opened.catch(() => {})
  }
}
