import { ref, shallowRef } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { phoneTimeZone } from '@/core/format/time'
import { clientErrorText } from '@/core/http/clientErrorText'
import { isHttpNotFound } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useBusy } from '../changes/useBusy'
import type { ChosenTimes, TimingBody } from '../form/timing'
import type { ConflictMode, TaskPlan } from '../impact/plans'
import type { Problem } from '../submission/useProblem'
import type { BatchDraft } from './batchDraft'
import { batchTargetCategory, type TargetCategory } from './batchTargets'
import { CATEGORIES } from './categories'
import {
  carryConflictChoice,
  isConflictChoiceValid,
  makeConflictChoice,
  type ConflictChoice,
} from './conflictChoice'
import { refusedTimes } from './refusedTimes'
import { planTaskBatch, type BatchPlanTarget } from './taskBatch'
import type { BatchDisplay, BatchDisplays } from './useBatchDisplays'

interface Planning {
  batch: BatchDraft
  displays: BatchDisplays
  times: ChosenTimes
  problem: Problem
  /** Back to the settings, where something has to be put right. */
  returnToForm: (message: string, field: string) => void
}

/**
 * How choices outlive a new plan. After the merchant's own change ("refresh") they hold as long as the same tasks are in
 * the way. Where the displays' tasks may have changed without them ("strict") they hold on the very same plan only.
 */
const KEEPERS = {
  refresh: carryConflictChoice,
  strict: (choice: ConflictChoice | undefined, plan: TaskPlan | null | undefined) =>
    isConflictChoiceValid(choice, plan) ? choice : undefined,
}

/** What the task would do on each display, and how the merchant wants the tasks in its way treated there. */
export function useBatchPlan({ batch, displays, times, problem, returnToForm }: Planning) {
  const answers = shallowRef<ReadonlyMap<number, BatchPlanTarget>>(new Map())
  const isReviewRequired = ref(false)
  /** Where the phone's clock ran when the times were planned. */
  const timeZone = ref('')
  /** A task that starts at once has got shorter since the merchant looked at it. */
  const isTimeRefreshed = ref(false)
  /** Rows that the merchant opened or closed. */
  const opened = ref<Readonly<Record<number, boolean>>>({})
  const { isBusy: isPlanning, run } = useBusy()
  const begin = latestWins()

  const planOf = (id: number) => answers.value.get(id)?.plan ?? null
  /** Only one that holds on the display's plan. */
  function choiceOf(id: number): ConflictChoice | undefined {
    const choice = batch.choices[id]
    return isConflictChoiceValid(choice, planOf(id)) ? choice : undefined
  }
  const categoryOf = ({ id, isOnline }: BatchDisplay): TargetCategory =>
    batchTargetCategory(answers.value.get(id), batch.choices[id], isOnline)
  /** By itself where something is to be decided. At the review, what a choice ends is seen before the button, too. */
  function isRowOpen(display: BatchDisplay): boolean {
    const isChosen = batch.stage === 'review' && choiceOf(display.id) !== undefined
    return opened.value[display.id] ?? (isChosen || CATEGORIES[categoryOf(display)].isOpen)
  }

  /** Displays whose choice was made on this visit, or shown. */
  const seen = new Set<number>()
  /** Where a choice of an earlier visit ends tasks: the merchant is led there once before they publish. */
  function firstOldEnding(): BatchDisplay | undefined {
    const endings = displays.list.value.filter(({ id }) => choiceOf(id)?.mode === 'replace' && !seen.has(id))
    endings.forEach(({ id }) => seen.add(id))
    return endings[0]
  }

  function choose(id: number, mode: ConflictMode): void {
    const plan = planOf(id)
    if (!plan) return
    seen.add(id)
    batch.choices = { ...batch.choices, [id]: makeConflictChoice(plan, mode) }
    // It does not close under the finger: what the choice does to other tasks stands there now.
    opened.value = { ...opened.value, [id]: true }
  }

  /** The service did not accept what was chosen for these displays. */
  function decideAgain(targets: readonly { deviceId: number }[]): void {
    const ids = targets.map(({ deviceId }) => deviceId)
    opened.value = Object.fromEntries(ids.map((id) => [id, true]))
    batch.choices = Object.fromEntries(
      Object.entries(batch.choices).filter(([id]) => !ids.includes(Number(id))),
    )
  }

  /** True when there is a new plan; after a failure the last one stays. */
  async function plan(timing: TimingBody, keep: keyof typeof KEEPERS): Promise<boolean> {
    isTimeRefreshed.value = false
    if (!batch.targets.length) return false
    const made = await run(async () => {
      const isCurrent = begin()
      const here = phoneTimeZone()
      try {
        const { data } = await planTaskBatch(timing, batch.targets)
        if (!isCurrent()) return false
        const found = new Map(data.targets.map((target) => [target.deviceId, target]))
        displays.drop(({ deviceId }) => (found.get(deviceId)?.status ?? 'ok') !== 'ok')
        answers.value = found
        isReviewRequired.value = data.review?.required ?? false
        batch.planned = timing
        timeZone.value = here
        batch.choices = Object.fromEntries(
          batch.targets.flatMap(({ deviceId }) => {
            const choice = KEEPERS[keep](batch.choices[deviceId], found.get(deviceId)?.plan)
            return choice ? [[deviceId, choice]] : []
          }),
        )
        return true
      } catch (error) {
        if (isCurrent()) tell(error)
        return false
      }
    })
    return made ?? false
  }

  function tell(error: unknown): void {
    const refused = refusedTimes(error, times)
    if (refused) returnToForm(refused.text, refused.field)
    else if (isHttpNotFound(error)) problem.note(t('batch.unsupported'))
    else problem.note(clientErrorText(error, t('play.planFailed')))
  }

  /** The merchant sees that it has changed, and confirms again. */
  async function refreshTime(timing: TimingBody): Promise<void> {
    isTimeRefreshed.value = await plan(timing, 'refresh')
  }

  /** For displays that the last plan says nothing of. */
  async function planAgain(): Promise<void> {
    problem.clear()
    if (batch.planned) await plan(batch.planned, 'strict')
  }

  return {
    isPlanning,
    isReviewRequired,
    timeZone,
    isTimeRefreshed,
    opened,
    planOf,
    choiceOf,
    categoryOf,
    choose,
    isRowOpen,
    firstOldEnding,
    decideAgain,
    plan,
    refreshTime,
    planAgain,
  }
}

export type BatchPlanning = ReturnType<typeof useBatchPlan>
