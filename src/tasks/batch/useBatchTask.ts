import { computed, ref, watch } from 'vue'
import { comebacks } from '@/core/async/comebacks'
import { t } from '@/core/messages/catalog'
import { clearPageState } from '@/core/navigation/pageState'
import { useContextStore } from '@/core/stores/context'
import type { TimingBody } from '../form/timing'
import { useChosenWorks } from '../form/useChosenWorks'
import { useComingWorks } from '../form/useComingWorks'
import { useExit } from '../submission/useExit'
import { useProblem } from '../submission/useProblem'
import { CATEGORIES } from './categories'
import { useBatchDisplays } from './useBatchDisplays'
import { useBatchPlan } from './useBatchPlan'
import { useBatchSubmission } from './useBatchSubmission'
import { useKeptBatch } from './useKeptBatch'

/** One new task on its way to many displays. */
export function useBatchTask() {
  const context = useContextStore()
  const content = useChosenWorks(t('nt.defaultName'))
  const { form } = content
  const problem = useProblem()
  const exit = useExit()
  const coming = useComingWorks(content, problem, { silent: true })
  /** Works that have gone while the page stood at the review, so that the merchant has not missed them yet. */
  let loss: { text: string; selectedIds: readonly number[] } | null = null
  const kept = useKeptBatch(() => {
    const now = coming.keptForm()
    // A later visit must find out again.
    return loss ? { ...now, selectedIds: loss.selectedIds } : now
  })
  const { batch } = kept
  const displays = useBatchDisplays(batch)
  const planning = useBatchPlan({ batch, displays, times: form, problem, returnToForm })
  const submission = useBatchSubmission({
    kept,
    displays,
    planning,
    content,
    coming,
    problem,
    exit,
    checkForm,
    returnToForm,
    takeUp,
  })

  const isOpening = ref(true)
  const isBusy = computed(() => planning.isPlanning.value || submission.isSubmitting.value)
  const firstProblem = computed(() =>
    displays.list.value.find((display) => CATEGORIES[planning.categoryOf(display)].isOpen),
  )

  function returnToForm(message = '', field = ''): void {
    // What was sent is settled at the review, however outdated its times are by now.
    if (submission.isPending.value) return
    batch.stage = 'form'
    const missed = loss
    loss = null
    if (missed) void problem.show(missed.text, 'media')
    else if (message) void problem.show(message, field)
    else problem.clear()
  }

  function checkForm(): TimingBody | null {
    const wrong = form.problem()
    const timing = form.timing()
    if (loss) returnToForm()
    else if (wrong) returnToForm(t(wrong.key), wrong.field)
    else if (timing.problem !== undefined) returnToForm(t(timing.problem), timing.field)
    else return timing.body
    return null
  }

  let saved = batch.draft
  /** When the merchant left the batch, where they come as if to begin another for the same displays. */
  const unfinishedSince = ref(
    (history.state as { isUnfinished?: unknown } | null)?.isUnfinished ? (batch.updatedAt ?? 0) : 0,
  )

  /** Nothing came of what was sent: it is an unfinished batch like any other. */
  function takeUp(message: string): void {
    if (unfinishedSince.value) returnToForm(message)
    else problem.note(message)
  }

  /** Nothing of what was left unfinished but the displays. */
  function restart(): void {
    saved = loss = null
    unfinishedSince.value = 0
    Object.assign(batch, { planned: null, choices: {}, batchId: '', rejected: null })
    form.restart()
    coming.pick([])
    returnToForm()
  }

  /** All that was kept, whatever came of it on a try before. */
  function readForm(): Promise<boolean> {
    content.take([])
    if (saved) coming.restore({ ...saved, name: saved.name || form.name })
    return coming.add(saved?.selectedIds ?? [])
  }

  async function load(): Promise<void> {
    isOpening.value = true
    // Without the stores only a name is missing.
    void context.loadStores(false, { silent: true })
    await open()
    isOpening.value = false
  }

  /** Nobody answered when the page opened. */
  const isUnread = computed(() =>
    batch.stage === 'result' ? !submission.result.value : displays.state.value === 'failed',
  )
  watch(comebacks, () => {
    if (isUnread.value && !isOpening.value && !kept.isMissing) void load()
  })

  /** Where the merchant was before nobody could say whether the batch was published. */
  let stageBefore: typeof batch.stage | null = null

  async function open(): Promise<void> {
    const isResult = batch.stage === 'result'
    // The answer may have come when the page was gone.
    if (isResult || (batch.batchId && !batch.pending)) {
      const found = await submission.reread()
      // Only their icons are missing there.
      if (found === 'found') void displays.load()
      // What may be published is not offered for it again, however badly the service answers.
      if (found === 'unread') {
        if (!isResult) stageBefore = batch.stage
        batch.stage = 'result'
      }
      if (found !== 'missing') return
      if (isResult) batch.stage = stageBefore ?? (batch.planned ? 'review' : 'form')
    }
    const [areDisplaysThere, isComplete] = await Promise.all([displays.load(), readForm()])
    if (!areDisplaysThere) return
    if (!batch.pending) {
      if (!isComplete || unfinishedSince.value) batch.stage = 'form'
    } else if (!isComplete) {
      loss = { text: problem.text.value, selectedIds: saved?.selectedIds ?? [] }
      problem.clear()
    }
    kept.keep()
    if (batch.stage !== 'form' && batch.planned) await planning.plan(batch.planned, 'strict')
  }

  /** From the settings to the review. */
  async function goOn(): Promise<void> {
    if (isBusy.value || coming.isLoading.value) return
    if (!batch.targets.length) return problem.note(t('batch.noTargets'))
    problem.clear()
    const { ids } = coming.awaited.value
    if (ids.length && !(await coming.add(ids))) return
    const timing = checkForm()
    if (!timing || !(await planning.plan(timing, 'refresh'))) return
    planning.opened.value = {}
    Object.assign(batch, { rejected: null, stage: 'review' })
    // A reload leads back to here.
    clearPageState('isUnfinished')
  }

  return {
    batch,
    kept,
    content,
    problem,
    exit,
    coming,
    displays,
    planning,
    submission,
    isOpening,
    isBusy,
    firstProblem,
    unfinishedSince,
    load,
    goOn,
    returnToForm,
    restart,
  }
}

export type BatchTask = ReturnType<typeof useBatchTask>
