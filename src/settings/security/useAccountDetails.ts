/*
 * Fetches the merchant's profile into the user store and tells through view whether it is loading,
 * ready or failed. Side by side with it, each load asks whether e-mail verification is on; that
 * answer does not touch view.
 */
import { ref } from 'vue'
import { getEmailStatus, getProfile } from '@/core/api/auth'
import { latestWins } from '@/core/async/latestWins'
import { useUserStore } from '@/core/stores/user'
import { forEachUser } from '@/settings/forEachUser'

/** Brings the merchant's own record up to date before anybody decides by it. */
export function useAccountDetails() {
  const user = useUserStore()
  const begin = latestWins()
  const view = ref<'loading' | 'ready' | 'failed'>('loading')
  /** Whether the service sends e-mail at all. */
  const emailVerifyOffered = ref(false)

  async function load(): Promise<void> {
    const isCurrent = begin()
    view.value = 'loading'
    void askForEmailVerification()
    try {
      const { data } = await getProfile()
      // An answer overtaken by a newer load must not write an older record into the store.
      if (!isCurrent()) return
      user.setUserInfo(data)
      view.value = 'ready'
    } catch {
      if (isCurrent()) view.value = 'failed'
    }
  }

  async function askForEmailVerification(): Promise<void> {
    const answer = await getEmailStatus().catch(() => null)
    // A failed call counts as not offered.
    emailVerifyOffered.value = answer?.data.enabled === true
  }

  forEachUser(load)
  return { view, emailVerifyOffered, load }
}
