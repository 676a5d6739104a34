import { ref, type Ref } from 'vue'
import { useI18n } from 'vue-i18n'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import { errorCode } from '@/core/http/errors'
import { newRequestId } from '@/core/requestId'
import type { PlacedDevice } from '../display/useDisplay'
import type { TaskForm } from '../form/useTaskForm'
import type { ImpactDevice } from '../impact/impactView'
import { buildInsertImpact } from '../impact/insertImpact'
import { diffInsertPlans } from '../impact/planChanges'
import type { InsertPlan } from '../impact/plans'
import { replaceRunLength } from '../impact/replaceRun'
import { getInsertPlan } from '../publishing'
import type { Impact } from '../submission/useImpact'
import type { Problem } from '../submission/useProblem'
import type { Refusal, Submission } from '../submission/useSubmission'
import type { SeenTask } from './useSeenTask'

interface Inserting {
  display: () => PlacedDevice | null
  form: TaskForm
  works: () => readonly Ad[]
  /** What the preview says about the display, and about works of other stores. */
  about: (device: PlacedDevice) => { device: ImpactDevice; notes: string[] }
  target: SeenTask & {
    /** The works take the place of an asset. */
    isReplacing?: Ref<boolean>
    /** The display hangs in another store by now. */
    markMoved: () => void
  }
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
      if (plan.token !== seen.token) return target.markChanged(diffInsertPlans(seen, plan))
      const position = target.position.value
      const replace = target.isReplacing?.value
      const leaving = replace ? replaceRunLength(plan, position) : 1
      impact.ask({
        change: {
          kind: 'insert',
          scheduleId: plan.scheduleId,
          body: {
            items: form.taskItems(),
            position,
            replace,
            ...(leaving > 1 && { replaceCount: leaving }),
            planToken: plan.token,
            requestId: newRequestId(),
            expectAssetIds: plan.assets.map(({ id }) => id),
            expectDeviceId: device.id,
            expectStoreId: device.storeId,
          },
          review: plan.review?.required ?? false,
        },
        view: buildInsertImpact({
          plan,
          works: works().map(({ name }) => name),
          position,
          replace: replace ?? false,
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
    if (refusal) explain(refusal)
  }

  function explain({ kind, message }: Refusal): void {
    if (kind === 'refused') {
      // An open preview says it itself.
      if (!impact.isShown.value) void problem.show(message || t('nt.publishFailed'))
      return
    }
    impact.isShown.value = false
    if (kind === 'gone') target.markGone()
    else if (kind === 'stale') target.markChanged()
    else target.markMoved()
  }

  return { isChecking, check, insert, explain }
}
