import { loadRouteLocation, useRouter } from 'vue-router'
import { getProfile, sendLogout } from '@/core/api/auth'
import { applyChange } from '@/core/async/applyChange'
import { t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import { useConfirmSheet } from '@/ui/sheets/confirm'

/** Asks, and signs out once the service has ended the session; without it the merchant stays signed in. */
export function useLogout(setBusy: (busy: boolean) => void): () => Promise<void> {
  const router = useRouter()
  const user = useUserStore()

  async function endSession(): Promise<string | void> {
    setBusy(true)
    try {
      // Without a signal the merchant would be left signed out on this page.
      await loadRouteLocation(router.resolve('/login'))
      const outcome = await applyChange({
        send: sendLogout,
        // Any call of a session that has ended signs out by itself.
        isDone: () =>
          getProfile().then(
            () => false,
            () => !user.token,
          ),
        refused: t('set.logoutFailed'),
      })
      if (outcome !== true) return outcome
      user.logout()
      await router.replace('/login')
    } finally {
      setBusy(false)
    }
  }

  return async () => {
    await useConfirmSheet({
      title: t('set.logoutTitle'),
      message: t('set.logoutNote'),
      confirmText: t('set.logoutConfirm'),
      errorText: t('set.logoutFailed'),
      danger: true,
      run: endSession,
    })
  }
}
