import { computed, ref, shallowRef, watch, type Ref } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { phoneTimeZone } from '@/core/format/time'
import { clientErrorText } from '@/core/http/clientErrorText'
import { t } from '@/core/messages/catalog'
import { newRequestId } from '@/core/requestId'
import { trimmed } from '@/core/text/trimmed'
import { useBusy } from '../changes/useBusy'
import type { PlacedDevice } from '../display/useDisplay'
import type { TimingBody } from '../form/timing'
import type { Content } from '../form/useContent'
import { useVersions } from '../form/useVersions'
import { isModeAllowed, modeOptions } from '../impact/conflictModes'
import { diffPlans } from '../impact/planChanges'
import type { ConflictMode, TaskPlan } from '../impact/plans'
import { buildPublishImpact } from '../impact/publishImpact'
import { trackChangeEvent } from '../impact/trackChangeEvent'
import { planDeviceTask } from '../publishing'
import { isInTime } from '../submission/pendingChange'
import type { Problem } from '../submission/useProblem'
import type { Submission } from '../submission/useSubmission'

interface Publishing {
  device: Readonly<Ref<PlacedDevice | null>>
  content: Content
  problem: Problem
  submission: Submission
}

/** A new task: its settings, what the service plans for them, what that does to other tasks, and the publication. */
export function usePublication({ device, content, problem, submission }: Publishing) {
  const { form, notes } = content
  const { impact } = submission
  const step = ref<1 | 2>(1)
  const plan = shallowRef<TaskPlan | null>(null)
  const options = computed(() => plan.value && modeOptions([plan.value]))
  /** Only the merchant chooses it; a new plan can merely take it back. */
  const mode = ref<ConflictMode | ''>('')
  /** Other tasks were in the way when the merchant chose how to treat them, and no longer are. */
  const isWayClear = ref(false)
  const { isBusy: isPlanning, run } = useBusy()
  const begin = latestWins()
  const settleVersions = useVersions(content)

  // What can be chosen, and what was, belongs to the times that it was planned for.
  watch(() => [form.startMode, form.endMode, form.startAt, form.endAt], forgetPlan, { flush: 'sync' })

  function forgetPlan(): void {
    plan.value = null
    mode.value = ''
    problem.clear('mode', 'start', 'end')
  }

  function chooseMode(chosen: ConflictMode): void {
    if (chosen !== mode.value) trackChangeEvent('mode_changed', { kind: 'task', mode: chosen })
    mode.value = chosen
    problem.clear('mode')
  }

  /** Back to the settings, where something has to be put right. */
  function returnToSettings(message: string, field = ''): void {
    impact.isShown.value = false
    step.value = 1
    void problem.show(message, field)
  }

  function checkForm(): TimingBody | null {
    problem.clear()
    const wrong = form.problem()
    const timing = form.timing()
    if (wrong) returnToSettings(t(wrong.key), wrong.field)
    else if (timing.problem !== undefined) returnToSettings(t(timing.problem), timing.field)
    else return timing.body
    return null
  }

  /** Asks the service what the task would do, and the merchant how to treat the tasks in its way. */
  const makePlan = (display: PlacedDevice, timing: TimingBody, withoutMode: string) =>
    run(async (): Promise<TaskPlan | null> => {
      const isCurrent = begin()
      try {
        const { data } = await planDeviceTask(display.id, timing)
        if (!isCurrent()) return null
        isWayClear.value = Boolean(plan.value?.conflicts.length && mode.value) && !data.conflicts.length
        plan.value = data
        if (isModeAllowed([data], mode.value)) return data
        mode.value = ''
        returnToSettings(withoutMode, 'mode')
      } catch (error) {
        if (isCurrent()) returnToSettings(clientErrorText(error, t('play.planFailed')))
      }
      return null
    })

  /** From the settings to the preview. */
  async function preview(): Promise<void> {
    const display = device.value
    const timing = checkForm()
    if (display && timing && (await makePlan(display, timing, t('play.mRequired')))) step.value = 2
  }

  /** Every confirmation rests on a plan of its own, and is a submission of its own. */
  async function confirm(reason = ''): Promise<void> {
    if (!(await run(settleVersions))) return
    const display = device.value
    const earlier = plan.value
    const timing = checkForm()
    const now = display && timing && (await makePlan(display, timing, t('play.mChanged')))
    if (!now) return
    const isAnother = earlier !== null && earlier.token !== now.token
    const resolution = now.conflicts.length ? mode.value : ''
    const name = trimmed(form.name)
    const endsBySetTime = timing.startNow && !timing.openEnded && resolution !== 'queue'
    const { device: shown, notes: about } = notes.about(display)
    impact.ask({
      change: {
        kind: 'task',
        body: {
          ...timing,
          name,
          items: form.taskItems(),
          planToken: now.token,
          resolution,
          requestId: newRequestId(),
          expectStoreId: display.storeId,
        },
        review: now.review?.required ?? false,
        endsAt: endsBySetTime ? Date.parse(form.endAt) : undefined,
        timeZone: phoneTimeZone(),
      },
      view: buildPublishImpact({
        name,
        plans: [now],
        mode: resolution,
        startNow: timing.startNow,
        devices: [shown],
        notes: about,
      }),
      notice: reason || noticeOf(isAnother),
      diff: isAnother ? diffPlans([earlier], [now], mode.value) : [],
    })
  }

  function noticeOf(isAnother: boolean): string {
    if (isWayClear.value) return t('play.ciNoConflictNow')
    return isAnother ? t('play.ciRecalculated') : ''
  }

  async function publish(): Promise<void> {
    const question = impact.question.value
    // The service counts the minutes from the moment when it is asked.
    if (question && !isInTime(question.change)) return confirm(t('nt.timeRefreshed'))
    const refusal = await submission.submit()
    if (refusal?.kind === 'moved') returnToSettings(t('nt.storeChanged'), 'store')
    if (refusal?.kind === 'work') returnToSettings(refusal.text, 'media')
    if (refusal?.kind === 'stale') await confirm(t('play.ciRecalculated'))
  }

  /** After an earlier submission is settled, the merchant begins with the settings. */
  function startOver(message: string): void {
    plan.value = null
    returnToSettings(message)
  }

  return {
    step,
    plan,
    options,
    mode,
    isWayClear,
    isPlanning,
    chooseMode,
    preview,
    confirm,
    publish,
    startOver,
  }
}
