import { ref, shallowRef } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
import { taskItemTitle } from '@/playback/delivery/taskItem'
import { getDeviceTask } from '@/playback/schedule/taskDetail'
import { assetPlace, type AssetPlace } from '@/playback/works/positions'
import type { AssetNames } from '../impact/impactTexts'
import type { InsertPlan } from '../impact/plans'
import type { Problem } from '../submission/useProblem'

/** A task as the merchant sees it, and the place in it that the works take. */
export function useSeenTask(problem: Problem) {
  const plan = shallowRef<InsertPlan | null>(null)
  /** A plan has none, and nothing waits for them. */
  const names = shallowRef<AssetNames>(new Map())
  const begin = latestWins()
  const position = ref<AssetPlace>(assetPlace(0))
  /** The task is no longer the one that the merchant sees, and takes no works until it is loaded again. */
  const isChanged = ref(false)
  /** What is different. */
  const changes = shallowRef<readonly string[]>([])

  function show(known: InsertPlan | null): void {
    plan.value = known
    isChanged.value = false
    changes.value = []
    if (known) void readNames(known)
  }

  async function readNames({ deviceId, scheduleId }: InsertPlan): Promise<void> {
    const isCurrent = begin()
    if (!deviceId) return
    const answer = await getDeviceTask(deviceId, scheduleId, { silent: true }).catch(() => null)
    const items = answer?.data.items ?? []
    const named = items.flatMap((item) => item.assetIds.map((id) => [id, taskItemTitle(item)] as const))
    if (isCurrent()) names.value = new Map(named)
  }

  function markChanged(lines: readonly string[] = []): void {
    isChanged.value = true
    changes.value = lines
    void problem.show(t('nt.taskChanged'), 'position')
  }

  return { plan, names, position, isChanged, changes, show, markChanged }
}

export type SeenTask = ReturnType<typeof useSeenTask>
