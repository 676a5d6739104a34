import { computed, ref, shallowRef } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { t } from '@/core/messages/catalog'
import { taskItemTitle, type TaskItem } from '@/playback/delivery/taskItem'
import { getDeviceTask } from '@/playback/schedule/taskDetail'
import { assetPlace, type AssetPlace } from '@/playback/works/positions'
import type { AssetNames } from '../impact/impactTexts'
import type { InsertPlan } from '../impact/plans'
import type { Problem } from '../submission/useProblem'

/** A task as the merchant sees it, and the place in it that the works take. */
export function useSeenTask(problem: Problem) {
  const plan = shallowRef<InsertPlan | null>(null)
  /** They tell what a plan does not: how its assets are called, and which came with one ad. */
  const items = shallowRef<readonly TaskItem[]>([])
  const names = computed(
    (): AssetNames =>
      new Map(items.value.flatMap((item) => item.assetIds.map((id) => [id, taskItemTitle(item)]))),
  )
  const groupOf = (assetId: number) => items.value.find(({ assetIds }) => assetIds.includes(assetId))?.group
  const begin = latestWins()
  const position = ref<AssetPlace>(assetPlace(0))
  /** The task is no longer the one that the merchant sees, and takes no works until it is loaded again. */
  const isChanged = ref(false)
  /** What is different. */
  const changes = shallowRef<readonly string[]>([])

  /** Where works only join the task, nothing waits for its items. */
  function show(known: InsertPlan | null, knownItems?: readonly TaskItem[]): void {
    const isCurrent = begin()
    plan.value = known
    isChanged.value = false
    changes.value = []
    if (knownItems) items.value = knownItems
    else if (known?.deviceId) void readItems(known.deviceId, known.scheduleId, isCurrent)
  }

  async function readItems(deviceId: number, scheduleId: number, isCurrent: () => boolean): Promise<void> {
    const answer = await getDeviceTask(deviceId, scheduleId, { silent: true }).catch(() => null)
    if (isCurrent()) items.value = answer?.data.items ?? []
  }

  function markChanged(lines: readonly string[] = []): void {
    isChanged.value = true
    changes.value = lines
    void problem.show(t('nt.taskChanged'), 'position')
  }

  return { plan, names, groupOf, position, isChanged, changes, show, markChanged }
}

export type SeenTask = ReturnType<typeof useSeenTask>
