import { loadRouteLocation, useRouter } from 'vue-router'
import { sendLogout } from '@/core/api/auth'
import { t } from '@/core/messages/catalog'
import { useUserStore } from '@/core/stores/user'
import { useConfirmSheet } from '@/ui/sheets/confirm'

/** Asks, and signs out once the service has ended the session; without it the merchant stays signed in. */
export function useLogout(setBusy: (busy: boolean) => void): () => Promise<void> {
  const router = useRouter()
  const user = useUserStore()

  async function endSession(): Promise<void> {
    setBusy(true)
    try {
      // Without a signal the merchant would be left signed out on this page.
      await loadRouteLocation(router.resolve('/login'))
      await sendLogout()
    } finally {
      setBusy(false)
    }
  }

  return async () => {
    const isLoggedOut = await useConfirmSheet({
      title: t('set.logoutTitle'),
      message: t('set.logoutNote'),
      confirmText: t('set.logoutConfirm'),
      errorText: t('set.logoutFailed'),
      danger: true,
      run: endSession,
    })
    if (!isLoggedOut) return
    user.logout()
    await router.replace('/login')
  }
}
