import { ref, shallowRef } from 'vue'
import { t } from '@/core/messages/catalog'
import { assetPlace, type AssetPlace } from '@/playback/works/positions'
import type { InsertPlan } from '../impact/plans'
import type { Problem } from '../submission/useProblem'

/** A task as the merchant sees it, and the place in it that the works take. */
export function useSeenTask(problem: Problem) {
  const plan = shallowRef<InsertPlan | null>(null)
  const position = ref<AssetPlace>(assetPlace(0))
  /** The task is no longer the one that the merchant sees, and takes no works until it is loaded again. */
  const isChanged = ref(false)
  /** What is different. */
  const changes = shallowRef<readonly string[]>([])

  function show(known: InsertPlan | null): void {
    plan.value = known
    isChanged.value = false
    changes.value = []
  }

  function markChanged(lines: readonly string[] = []): void {
    isChanged.value = true
    changes.value = lines
    void problem.show(t('nt.taskChanged'), 'position')
  }

  return { plan, position, isChanged, changes, show, markChanged }
}

export type SeenTask = ReturnType<typeof useSeenTask>
