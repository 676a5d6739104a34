import { ref, shallowRef } from 'vue'
import { useI18n } from 'vue-i18n'
import { latestWins } from '@/core/async/latestWins'
import { formatDateTime } from '@/core/format/time'
import { getTaskChange, listDeviceSchedules } from '@/playback/api'
import { useConfirmSheet } from '@/ui/sheets/confirm'
import { isChangeNotFound } from '../changes/outcome'
import { isInTime, type PendingChange } from '../changes/pendingChange'
import { taskChangeRoute } from '../changes/taskChangeRoute'
import type { Submission } from '../submission/useSubmission'

/** A submission whose answer was lost: sent again as it was, or found to be settled. */
export function useUnsettled(deviceId: number, submission: Submission, settled: (message: string) => void) {
  const { t } = useI18n()
  const { attempt, isSubmitting } = submission
  /** Why it is still not settled. */
  const message = ref('')
  /** What the display plays, once the merchant asked; a line for each task. */
  const tasks = shallowRef<readonly string[] | null>(null)
  const begin = latestWins()

  async function resend(): Promise<void> {
    const change = attempt.value
    if (!change || isSubmitting.value) return
    message.value = ''
    if (!isInTime(change) && !(await mayBeLate(change))) return
    const refusal = await submission.send(change)
    if (refusal === 'unknown') message.value = t('creator.submitUnknown')
    else if (refusal) settled(t('nt.retryRejected', { reason: refusal.message || t('nt.publishFailed') }))
  }

  /**
   * The task would end later than the merchant wants. It is sent all the same while a review may hold it, of which the
   * service tells only whoever sends the same again.
   */
  async function mayBeLate({ body: { requestId }, review }: PendingChange): Promise<boolean> {
    const isCurrent = begin()
    isSubmitting.value = true
    try {
      await getTaskChange(requestId)
      if (!isCurrent()) return false
      submission.settle()
      await submission.leadTo(taskChangeRoute(deviceId, requestId))
    } catch (error) {
      if (!isCurrent()) return false
      if (!isChangeNotFound(error)) message.value = t('creator.submitUnknown')
      else if (review) return true
      else {
        submission.settle()
        settled(t('nt.retryTooLate'))
      }
    } finally {
      isSubmitting.value = false
    }
    return false
  }

  async function checkTasks(): Promise<void> {
    const isCurrent = begin()
    message.value = ''
    try {
      const { data } = await listDeviceSchedules(deviceId, { silent: true })
      if (!isCurrent()) return
      tasks.value = data.map(
        ({ id, ad, adName, startTime }) => `${ad?.name || adName || id} · ${formatDateTime(startTime)}`,
      )
    } catch {
      if (isCurrent()) message.value = t('creator.readFailed')
    }
  }

  /** The merchant has seen that it did not succeed. */
  async function beginAnew(): Promise<void> {
    const isSure = await useConfirmSheet({
      title: t('creator.newAttempt'),
      message: t('creator.retryChecked'),
      confirmText: t('creator.newAttempt'),
    })
    if (!isSure) return
    submission.settle()
    settled('')
  }

  return { message, tasks, resend, checkTasks, beginAnew }
}
