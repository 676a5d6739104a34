import { computed, ref } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import { useRouter } from 'vue-router'
import { latestWins } from '@/core/async/latestWins'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { useUserStore } from '@/core/stores/user'
import { deviceTasksRoute } from '@/devices/deviceTasksRoute'
import { publishReviewRoute, reviewSubmittedKey } from '@/playback/reviews/heldForReview'
import { outcomeOfAnswer, outcomeOfFailure } from './outcome'
import {
  clearPendingChange,
  isInTime,
  loadPendingChange,
  resubmitPendingChange,
  type PendingChange,
} from './pendingChange'
import { taskChangeRoute } from './taskChangeRoute'
import type { Busy } from './useBusy'
import type { ChangeRecord } from './useTaskChange'

// A review that holds the submission looks like no change at all, and only the same request finds it.
const isTooLate = (copy: PendingChange) => !copy.review && !isInTime(copy)

/** For a submission that the service knows nothing of: once more exactly as it was, or back to the page that sent it. */
export function useResubmission(
  { deviceId, operationId }: { deviceId: number; operationId: string },
  { isMissing, refresh, askAnew }: ChangeRecord,
  { run }: Busy,
) {
  const { t } = useI18n()
  const router = useRouter()
  const writeQuery = usePageQuery()
  const userId = useUserStore().userInfo?.id
  const begin = latestWins()

  const pending = computed(() => (isMissing.value ? loadPendingChange(userId, operationId) : null))
  const hasBecomeLate = ref(false)
  /** Sent again now it would end later than the merchant wanted. */
  const isLate = computed(() => pending.value !== null && (hasBecomeLate.value || isTooLate(pending.value)))

  const forget = () => clearPendingChange(userId, operationId)

  function goBack(): void {
    const copy = pending.value
    // While a review may hold it, the page that sent it must ask before it sends anything else.
    if (!copy?.review) forget()
    returnTo(copy)
  }

  function returnTo(copy: PendingChange | null): void {
    void router.replace(copy?.returnTo ?? deviceTasksRoute(deviceId))
  }

  const resubmit = () =>
    run(async () => {
      const copy = pending.value
      if (!copy) return
      if (isTooLate(copy)) {
        hasBecomeLate.value = true
        return refresh()
      }
      const isCurrent = begin()
      const outcome = await resubmitPendingChange(copy).then(outcomeOfAnswer, outcomeOfFailure)
      if (outcome.kind !== 'unknown') forget()
      if (!isCurrent()) return

      switch (outcome.kind) {
        case 'unknown':
          showToast(t('td.chgRetryUnknown'))
          await askAnew()
          break
        case 'review':
          showToast(t(reviewSubmittedKey(copy.kind, outcome.state)))
          void router.replace(publishReviewRoute(outcome.reviewId, deviceId))
          break
        case 'duplicate':
          showToast(outcome.message || t('pr.duplicate'))
          void router.replace(publishReviewRoute(outcome.reviewId, deviceId))
          break
        case 'changed':
        case 'made':
          showToast(t('td.chgRetried'))
          await showChange(outcome.kind === 'changed' ? outcome.operationId : operationId)
          break
        default:
          showToast(t('td.chgRetryRejected', { reason: outcome.message || t('td.actionFailed') }))
          returnTo(copy)
      }
    })

  async function showChange(id: string): Promise<void> {
    if (id !== operationId) return void router.replace(taskChangeRoute(deviceId, id))
    const isHere = await writeQuery(({ unknown, ...others }) => (unknown ? others : null))
    if (isHere) await askAnew()
  }

  return { pending, isLate, goBack, resubmit }
}
