import { ref } from 'vue'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { isUnread } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { hasClientErrorCode, refusalText } from '../changes/outcome'
import { isInTime } from './pendingChange'
import { readRefusal } from './refusal'
import type { Submission } from './useSubmission'

/**
 * A submission whose answer was lost: sent again as it was, or found by the page itself. `settled` hears why nothing
 * was done, and the page then takes another one.
 */
export function useUnsettled({ once, busy, follow, settle }: Submission, settled: (why: string) => void) {
  /** Why it is still not settled. */
  const message = ref('')
  /** It may still reach the service, so that what the display plays says nothing yet. */
  const mayArrive = ref(once.mayBeLate())
  /** The service read the repeat and said no, which counts once the first can no longer arrive. */
  let refusal = ''

  function end(why: string): void {
    settle()
    settled(why)
  }

  const resend = () =>
    busy.run(async () => {
      const change = once.open.value
      if (!change) return
      message.value = ''
      // Only the same request finds the review that holds it, however late it is.
      const isTooLate = !change.review && !isInTime(change)
      const outcome = await follow(change, () => (isTooLate ? once.ask() : once.submit(change)))
      if (!outcome) return
      const { kind, error } = outcome
      if (kind === 'refused') {
        const reason = readRefusal(error).text
        return end(isTooLate ? t('nt.retryTooLate') : t('nt.retryRejected', { reason }))
      }
      if (hasClientErrorCode(error) && !isUnread(error)) refusal = readRefusal(error).text
      message.value = refusalText(error) || t('creator.submitUnknown')
      void ask()
    })

  const ask = pollWhileSeen(
    async (isCurrent) => {
      const isLate = once.mayBeLate()
      const change = once.open.value
      if (change && !busy.isBusy.value) {
        const outcome = await follow(change, once.ask, true)
        if (!isCurrent()) return
        if (outcome?.kind === 'refused' && refusal) end(t('nt.retryRejected', { reason: refusal }))
      }
      mayArrive.value = isLate
    },
    5_000,
    () => mayArrive.value,
  )

  return { message, mayArrive, resend, end }
}
