import { computed, onActivated, onDeactivated, ref } from 'vue'
import { dismissBillingPromo, getBillingPromo } from '@/billing/api'
import { legalConsentNeeded } from '@/consents/legal/legalConsent'
import { latestWins } from '@/core/async/latestWins'
import { purchasesHidden } from '@/core/platform/platform'
import { splashVisible } from '@/core/splash'
import { useUserStore } from '@/core/stores/user'

const silent = { silent: true }

/** Offers the plans when the service says so: once a visit, and never again to who has waved them away. */
export function usePromotion() {
  const user = useUserStore()
  const isOffered = ref(false)
  const begin = latestWins()
  let declinedBy: number | undefined

  onActivated(async () => {
    const userId = user.userInfo?.id
    if (legalConsentNeeded.value || purchasesHidden() || !userId || userId === declinedBy) return
    const isCurrent = begin()
    // Without an answer the next visit asks again.
    const answer = await getBillingPromo(silent).catch(() => null)
    if (!answer || !isCurrent()) return
    if (answer.data.show) isOffered.value = true
    else declinedBy = userId
  })

  function close(): void {
    isOffered.value = false
  }
  onDeactivated(() => {
    begin()
    close()
  })

  // The start picture goes first.
  const isShown = computed(() => isOffered.value && !splashVisible.value)

  return {
    isShown,
    close,
    dismiss(): void {
      declinedBy = user.userInfo?.id
      dismissBillingPromo(silent).catch(() => {}) // It stays away on this phone all the same.
    },
  }
}
