import { computed, ref } from 'vue'
import { showToast } from 'vant'
import { useRouter } from 'vue-router'
import { latestWins } from '@/core/async/latestWins'
import { clientErrorText } from '@/core/http/clientErrorText'
import { t } from '@/core/messages/catalog'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { deviceTasksRoute } from '@/devices/deviceTasksRoute'
import { afterPublishing } from '../submission/afterPublishing'
import { isInTime, type PendingChange } from '../submission/pendingChange'
import type { Publication } from '../submission/publishOnce'
import { taskChangeRoute } from './taskChangeRoute'
import type { Busy } from './useBusy'
import type { ChangeRecord } from './useTaskChange'

// A review that holds the submission looks like no change at all, and only the same request finds it.
const isTooLate = (change: PendingChange) => !change.review && !isInTime(change)

/** For a submission that the service does not know: once more exactly as it was, or back to the page that sent it. */
export function useResubmission(deviceId: number, { once, state, refresh }: ChangeRecord, { run }: Busy) {
  const router = useRouter()
  const writeQuery = usePageQuery()
  const begin = latestWins()
  const { open } = once

  const hasBecomeLate = ref(false)
  /** Sent again now it would end later than the merchant wanted. */
  const isLate = computed(() => open.value !== null && (hasBecomeLate.value || isTooLate(open.value)))

  function goBack(): void {
    const change = open.value
    // As long as it may arrive, or wait for its review, the page that sent it asks before it sends anything else.
    if (state.value === 'missing' && !change?.review) once.settle()
    returnTo(change)
  }

  function returnTo(change: PendingChange | null): void {
    void router.replace(change?.returnTo ?? deviceTasksRoute(deviceId))
  }

  const resubmit = () =>
    run(async () => {
      const change = open.value
      if (!change) return
      if (isTooLate(change)) {
        hasBecomeLate.value = true
        return refresh()
      }
      const isCurrent = begin()
      const outcome = await once.submit(change)
      if (!isCurrent()) return

      switch (outcome.kind) {
        case 'unknown':
          showToast(t('td.chgRetryUnknown'))
          return refresh()
        case 'refused': {
          const reason = clientErrorText(outcome.error, t('td.actionFailed'))
          showToast(t('td.chgRetryRejected', { reason }))
          return returnTo(change)
        }
        case 'done':
          return goOn(change, outcome.answer)
      }
    })

  async function goOn(change: PendingChange, publication: Publication): Promise<void> {
    const { to, text } = afterPublishing(publication, change)
    if (publication.kind === 'review' || publication.kind === 'duplicate') {
      showToast(text)
      return void router.replace(to)
    }
    showToast(t('td.chgRetried'))
    const { requestId } = change.body
    const id = publication.kind === 'changed' ? publication.operationId : requestId
    if (id !== requestId) return void router.replace(taskChangeRoute(deviceId, id))
    const isHere = await writeQuery(({ unknown, ...others }) => (unknown ? others : null))
    if (isHere) await refresh()
  }

  return { isLate, goBack, resubmit }
}
