import { ref, watch } from 'vue'
import { showToast } from 'vant'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { clientErrorText } from '@/core/http/clientErrorText'
import { isUnread } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import type { Content } from '../form/useContent'
import { afterPublishing } from './afterPublishing'
import { isInTime, type PendingChange } from './pendingChange'
import type { Publication } from './publishOnce'
import { hasClientErrorCode, readRefusal } from './refusal'
import type { Submission } from './useSubmission'

interface Unsettled {
  submission: Submission
  /** What the merchant has prepared meanwhile. */
  content: Content
  /** The page takes another submission. `why`: nothing came of the earlier one. */
  settled: (why: string) => void
}

/** A submission whose answer was lost: sent again as it was, or found by the page itself. */
export function useUnsettled({ submission, content, settled }: Unsettled) {
  const { once, busy, hear } = submission
  /** Why it is still not settled. */
  const message = ref('')
  /** It may still reach the service, so that what the display plays says nothing yet. */
  const mayArrive = ref(once.mayBeLate())
  /** The service read the repeat and said no, which counts once the first can no longer arrive. */
  let refusal = ''

  function end(why: string): void {
    submission.settle()
    settled(why)
  }

  /** Nobody loses what they have prepared since, or is led away by a page that they have just opened. */
  async function goOn(change: PendingChange, publication: Publication, isByItself = false): Promise<void> {
    const prepared = content.comparedTo(change.body)
    const stays = prepared === 'other' || (isByItself && prepared === 'nothing')
    if (!stays) return submission.goOn(change, publication)
    showToast(afterPublishing(publication, change).text)
    settled('')
  }

  const resend = () =>
    busy.run(async () => {
      const change = once.open.value
      if (!change) return
      message.value = ''
      // Only the same request finds the review that holds it, however late it is.
      const isTooLate = !change.review && !isInTime(change)
      const outcome = await hear(() => (isTooLate ? once.ask() : once.submit(change)))
      switch (outcome?.kind) {
        case 'done':
          return goOn(change, outcome.answer)
        case 'refused': {
          const reason = readRefusal(outcome.error).text
          return end(isTooLate ? t('nt.retryTooLate') : t('nt.retryRejected', { reason }))
        }
        case 'unknown': {
          const { error } = outcome
          if (hasClientErrorCode(error) && !isUnread(error)) refusal = readRefusal(error).text
          message.value = clientErrorText(error, t('creator.submitUnknown'))
          void ask()
        }
      }
    })

  const ask = pollWhileSeen(
    async () => {
      const isLate = once.mayBeLate()
      const change = once.open.value
      if (change && !busy.isBusy.value && !content.isComing.value) {
        const outcome = await hear(once.ask)
        if (outcome?.kind === 'done') return goOn(change, outcome.answer, true)
        if (outcome?.kind === 'refused' && refusal) end(t('nt.retryRejected', { reason: refusal }))
      }
      mayArrive.value = isLate
    },
    5_000,
    () => mayArrive.value,
  )
  // Where the same works come late, they would stand there as if they had not been published.
  watch(content.isComing, () => void ask())

  return { message, mayArrive, resend, end }
}
