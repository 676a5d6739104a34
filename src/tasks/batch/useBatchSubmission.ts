import { computed, ref, shallowRef } from 'vue'
import { showToast } from 'vant'
import { useRouter } from 'vue-router'
import { latestWins } from '@/core/async/latestWins'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import type { Outcome } from '@/core/async/sendOnce'
import { clientErrorText } from '@/core/http/clientErrorText'
import { errorCode, isClientError, isHttpNotFound, isUnread } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { newRequestId } from '@/core/requestId'
import { trimmed } from '@/core/text/trimmed'
import { publishReviewRoute } from '@/playback/reviews/heldForReview'
import { useBusy } from '../changes/useBusy'
import type { TimingBody } from '../form/timing'
import type { ChosenWorks } from '../form/useChosenWorks'
import type { ComingWorks } from '../form/useComingWorks'
import { useVersions } from '../form/useVersions'
import { isInTime } from '../submission/pendingChange'
import { envelopeErrorCode, type Duplicate } from '../submission/refusal'
import type { Exit } from '../submission/useExit'
import type { Problem } from '../submission/useProblem'
import type { PendingBatch } from './batchDraft'
import { batchOnce, findBatch, type BatchAnswer } from './batchOnce'
import { batchRejectedTargets, rejectedTargetAction, type RejectedTarget } from './batchTargets'
import { refusedTimes } from './refusedTimes'
import type { BatchSubmission, TaskBatch } from './taskBatch'
import type { BatchDisplays } from './useBatchDisplays'
import type { BatchPlanning } from './useBatchPlan'
import type { KeptBatch } from './useKeptBatch'

interface Submitting {
  kept: KeptBatch
  displays: BatchDisplays
  planning: BatchPlanning
  content: ChosenWorks
  coming: ComingWorks
  problem: Problem
  exit: Exit
  /** When the task plays, asked for now; null when the merchant is back at the settings. */
  checkForm: () => TimingBody | null
  returnToForm: (message: string, field: string) => void
  /** Nothing came of the submission, and the merchant goes on with the batch. */
  takeUp: (message: string) => void
}

/** One submission for all displays, and what became of it. */
export function useBatchSubmission(page: Submitting) {
  const { kept, displays, planning, content, coming, problem, exit } = page
  const { checkForm, returnToForm, takeUp } = page
  const { form } = content
  const { batch } = kept
  const router = useRouter()
  const once = batchOnce(kept.pending)
  const { isBusy: isSubmitting, run } = useBusy()
  const begin = latestWins()
  const settleVersions = useVersions(content)

  const result = shallowRef<TaskBatch | null>(null)
  /** What is sent for the first time is kept already, and not in doubt yet. */
  const isFirstTry = ref(false)
  const isPending = computed(() => batch.pending !== null && !isFirstTry.value)
  /** The merchant asked for it, and as long as it may be on its way, the page goes on asking. */
  const isSought = ref(false)
  /** It never reached the service. */
  let lost: BatchSubmission | null = null
  /** The service read a repeat and said no, which counts once the first can no longer arrive. */
  let refusal: unknown = null

  const confirm = () =>
    run(async () => {
      if (!(await settleVersions())) return
      planning.isTimeRefreshed.value = false
      const { planned } = batch
      const timing = checkForm()
      if (!timing || !planned) return
      const endsBySetTime = planned.startNow && !planned.openEnded
      if (endsBySetTime && timing.durationMinutes !== planned.durationMinutes) {
        return planning.refreshTime(timing)
      }
      const targets = batch.targets.map(({ deviceId, storeId }) => ({
        deviceId,
        expectStoreId: storeId,
        planToken: planning.planOf(deviceId)?.token ?? '',
        resolution: planning.choiceOf(deviceId)?.mode ?? ('' as const),
      }))
      const areAllQueued = targets.every(({ resolution }) => resolution === 'queue')
      const body = asLost({
        ...planned,
        batchId: newRequestId(),
        name: trimmed(form.name),
        items: form.taskItems(),
        targets,
      })
      batch.batchId = body.batchId
      isFirstTry.value = true
      const endsAt = endsBySetTime && !areAllQueued ? Date.parse(form.endAt) : undefined
      await send({ body, endsAt, timeZone: planning.timeZone.value })
    })

  /** What is sent again unchanged stays the same request, should the first one still turn up. */
  function asLost(body: BatchSubmission): BatchSubmission {
    const again = lost && { ...body, batchId: lost.batchId }
    const isUnchanged = JSON.stringify(again) === JSON.stringify(lost)
    lost = null
    return again && isUnchanged ? again : body
  }

  async function send(submission: PendingBatch): Promise<void> {
    const isCurrent = begin()
    problem.clear()
    const outcome = await once.submit(submission)
    isFirstTry.value = false
    if (!isCurrent()) return
    await hear(outcome)
    if (!result.value) return
    showToast(t(result.value.state === 'reviewing' ? 'batch.toastReviewing' : 'batch.toastSubmitted'))
  }

  async function hear(outcome: Outcome<PendingBatch, BatchAnswer>): Promise<void> {
    switch (outcome.kind) {
      case 'done':
        return outcome.answer.kind === 'batch' ? show(outcome.answer.batch) : leadToReview(outcome.answer)
      case 'refused':
        return refuse(outcome.error)
      case 'unknown':
        refusal = isClientError(outcome.error) && !isUnread(outcome.error) ? outcome.error : null
        isSought.value = false
        if (refusal) void seek()
    }
  }

  function show(found: TaskBatch): void {
    result.value = found
    Object.assign(batch, { batchId: found.batchId, rejected: null, stage: 'result' })
  }

  async function leadToReview({ reviewId, message }: Duplicate): Promise<void> {
    kept.forget()
    showToast(message)
    await exit.leave(() => router.replace(publishReviewRoute(reviewId)))
  }

  async function refuse(error: unknown): Promise<void> {
    batch.batchId = ''
    const rejected = batchRejectedTargets(error)
    const times = refusedTimes(error, form)
    if (rejected) return startOver(rejected)
    if (times) return returnToForm(times.text, times.field)
    if (isHttpNotFound(error)) return problem.note(t('batch.unsupported'))
    if (!isAboutWorks(error)) return problem.note(clientErrorText(error, t('nt.publishFailed')))
    returnToForm(clientErrorText(error, t('batch.worksChanged')), 'media')
    await coming.lookAgain()
  }

  /** Nothing was made. The displays that were the reason leave, or wait for another choice. */
  async function startOver(rejected: readonly RejectedTarget[]): Promise<void> {
    const actions = new Map(rejected.map(({ deviceId, status }) => [deviceId, rejectedTargetAction(status)]))
    displays.drop(({ deviceId }) => actions.get(deviceId) === 'remove')
    batch.rejected = rejected.filter(({ deviceId }) => actions.get(deviceId) !== 'remove')
    planning.decideAgain(batch.rejected.filter(({ deviceId }) => actions.get(deviceId) === 'recheck'))
    batch.stage = 'rejected'
    if (batch.planned) await planning.plan(batch.planned, 'strict')
  }

  /** The very same once more. What would play too long by now is only sought. */
  async function resubmit(): Promise<void> {
    const { pending } = batch
    if (pending && isInTime(pending)) await run(() => send(pending))
    else await seek()
  }

  async function ask(): Promise<void> {
    const isCurrent = begin()
    const outcome = await once.ask()
    if (!isCurrent()) return
    isSought.value = outcome.kind === 'unknown' && !outcome.error
    if (outcome.kind === 'done') return hear(outcome)
    if (outcome.kind === 'unknown') {
      if (outcome.error) problem.note(t('batch.queryFailed'))
      return
    }
    const { pending } = batch
    once.settle()
    if (refusal) return refuse(refusal)
    lost = pending?.body ?? null
    takeUp(t('batch.notFound'))
  }

  const follow = pollWhileSeen(
    async () => {
      if (isPending.value && isSought.value && !isSubmitting.value) await ask()
    },
    5_000,
    () => isSought.value,
  )

  /** Finds out what became of a submission without an answer. */
  function seek(): Promise<void> {
    problem.clear()
    isSought.value = true
    return follow()
  }

  /** Reads what was published earlier. */
  async function reread(): Promise<'found' | 'missing' | 'unread'> {
    const isCurrent = begin()
    try {
      const found = await findBatch(batch.batchId)
      if (!isCurrent()) return 'unread'
      if (found) show(found)
      return found ? 'found' : 'missing'
    } catch {
      return 'unread'
    }
  }

  return { isSubmitting, isPending, isSought, result, confirm, seek, resubmit, reread }
}

/** One was deleted, or has nothing to play. */
function isAboutWorks(error: unknown): boolean {
  const reason = envelopeErrorCode(error)
  const code = errorCode(error)
  return reason === 'publish_source_deleted' || code === 404 || (code === 400 && !reason)
}

export type BatchSubmitting = ReturnType<typeof useBatchSubmission>
