import type { Ref } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { errorCode } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { newRequestId } from '@/core/requestId'
import { readTime } from '@/playback/schedule/schedule'
import { isOpenEnd } from '@/playback/schedule/spanTexts'
import { workName } from '@/playback/works/workFace'
import { useBusy } from '../changes/useBusy'
import type { PlacedDevice } from '../display/useDisplay'
import type { Content } from '../form/useContent'
import { useVersions } from '../form/useVersions'
import { buildInsertImpact } from '../impact/insertImpact'
import { diffInsertPlans } from '../impact/planChanges'
import type { InsertPlan } from '../impact/plans'
import type { AssetRun } from '../impact/replaceRun'
import { getInsertPlan } from '../publishing'
import type { Problem } from '../submission/useProblem'
import type { Submission } from '../submission/useSubmission'
import type { SeenTask } from './useSeenTask'

interface Inserting {
  device: Readonly<Ref<PlacedDevice | null>>
  content: Content
  target: {
    seen: SeenTask
    /** The assets whose place the works take; null while they only join the task. */
    replaced?: Readonly<Ref<AssetRun | null>>
    /** It has ended. */
    markGone: () => void
    /** The display hangs in another store by now. */
    markMoved: () => void
  }
  problem: Problem
  submission: Submission
}

/** Works join a task as the merchant saw it, or not at all. */
export function useInsertion({ device, content, target, problem, submission }: Inserting) {
  const { form, works, notes } = content
  const { seen } = target
  const { isBusy: isChecking, run } = useBusy()
  const begin = latestWins()
  const settleVersions = useVersions(content)

  /** Whether the task still stands as it is shown; then asks the merchant to confirm. */
  async function check(): Promise<void> {
    const shown = seen.plan.value
    const display = device.value
    problem.clear()
    if (!shown) return problem.show(t('nt.errTask'), 'target')
    if (seen.isChanged.value) return seen.markChanged(seen.changes.value)
    const wrong = form.problem(false)
    if (wrong) return problem.show(t(wrong.key), wrong.field)
    if (!display) return

    await run(async () => {
      if (!(await settleVersions())) return
      const isCurrent = begin()
      try {
        const { data: plan } = await getInsertPlan(shown.scheduleId)
        if (!isCurrent()) return
        if (plan.token === shown.token) ask(plan, display)
        else seen.markChanged(diffInsertPlans(shown, plan))
      } catch (error) {
        if (!isCurrent()) return
        if (errorCode(error) === 404) target.markGone()
        else void problem.show(t('creator.readFailed'))
      }
    })
  }

  function ask(plan: InsertPlan, display: PlacedDevice): void {
    const replaced = target.replaced?.value
    const { position, length: leaving } = replaced ?? { position: seen.position.value, length: 0 }
    submission.impact.ask({
      change: {
        kind: 'insert',
        scheduleId: plan.scheduleId,
        body: {
          items: form.taskItems(),
          position,
          replace: target.replaced && Boolean(replaced),
          ...(leaving > 1 && { replaceCount: leaving }),
          planToken: plan.token,
          requestId: newRequestId(),
          expectAssetIds: plan.assets.map(({ id }) => id),
          expectDeviceId: display.id,
          expectStoreId: display.storeId,
        },
        review: plan.review?.required ?? false,
        endsAt: isOpenEnd(plan.endTime) ? undefined : readTime(plan.endTime),
      },
      view: buildInsertImpact({
        plan,
        names: seen.names.value,
        works: works.value.map(workName),
        position,
        leaving,
        ...notes.about(display),
      }),
    })
  }

  async function insert(): Promise<void> {
    const refusal = await submission.submit()
    // The preview itself says any other reason.
    if (!refusal || refusal.kind === 'refused') return
    submission.impact.isShown.value = false
    if (refusal.kind === 'work') void problem.show(refusal.text, 'media')
    // All works are there, so it is the task.
    else if (refusal.kind === 'gone') await check()
    else if (refusal.kind === 'stale') seen.markChanged()
    else target.markMoved()
  }

  return { isChecking, check, insert }
}
