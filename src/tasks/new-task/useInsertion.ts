import { ref } from 'vue'
import { useI18n } from 'vue-i18n'
import type { Ad } from '@/core/api/adRecord'
import { getInsertPlan } from '@/core/api/publishing'
import { latestWins } from '@/core/async/latestWins'
import { errorCode } from '@/core/http/errors'
import { newRequestId } from '@/core/requestId'
import type { TaskForm } from '../form/useTaskForm'
import type { ImpactDevice } from '../impact/impactView'
import { buildInsertImpact } from '../impact/insertImpact'
import { diffInsertPlans } from '../impact/planChanges'
import type { InsertPlan } from '../impact/plans'
import type { PlacedDevice } from './useDisplay'
import type { Impact } from './useImpact'
import type { Problem } from './useProblem'
import type { Submission } from './useSubmission'
import type { TargetTask } from './useTargetTask'

interface Inserting {
  display: () => PlacedDevice | null
  form: TaskForm
  works: () => readonly Ad[]
  /** What the preview says about the display, and about works of other stores. */
  about: (device: PlacedDevice) => { device: ImpactDevice; notes: string[] }
  target: TargetTask
  problem: Problem
  impact: Impact
  submission: Submission
}

/** Works join a task as the merchant saw it, or not at all. */
export function useInsertion(inserting: Inserting) {
  const { display, form, works, about, target, problem, impact, submission } = inserting
  const { t } = useI18n()
  const isChecking = ref(false)
  const begin = latestWins()

  /** Whether the task still stands as it is shown; then asks the merchant to confirm. */
  async function check(): Promise<void> {
    const device = display()
    const seen = target.plan.value
    problem.clear()
    if (!seen) return problem.show(t('nt.errTask'), 'target')
    if (target.isChanged.value) return target.markChanged(target.changes.value)
    const wrong = form.problem(false)
    if (wrong) return problem.show(t(wrong.key), wrong.field)
    if (!device || isChecking.value) return

    const isCurrent = begin()
    isChecking.value = true
    try {
      const { data: plan } = await getInsertPlan<InsertPlan>(seen.scheduleId)
      if (!isCurrent()) return
      if (plan.token !== seen.token) return target.markChanged(diffInsertPlans(t, seen, plan))
      const position = target.position.value
      impact.ask({
        change: {
          kind: 'insert',
          scheduleId: plan.scheduleId,
          body: {
            items: form.taskItems(),
            position,
            planToken: plan.token,
            requestId: newRequestId(),
            expectAssetIds: plan.assets.map(({ id }) => id),
            expectDeviceId: device.id,
            expectStoreId: device.storeId,
          },
          review: plan.review?.required ?? false,
        },
        view: buildInsertImpact(t, {
          plan,
          works: works().map(({ name }) => name),
          position,
          replace: false,
          ...about(device),
        }),
      })
    } catch (error) {
      if (!isCurrent()) return
      if (errorCode(error) === 404) target.markGone()
      else void problem.show(t('creator.readFailed'))
    } finally {
      isChecking.value = false
    }
  }

  async function insert(): Promise<void> {
    const refusal = await submission.submit()
    if (!refusal || refusal.kind === 'refused') return
    impact.isShown.value = false
    if (refusal.kind === 'gone') target.markGone()
    else if (refusal.kind === 'stale') target.markChanged()
    else void problem.show(t('nt.storeChanged'), 'store')
  }

  return { isChecking, check, insert }
}
