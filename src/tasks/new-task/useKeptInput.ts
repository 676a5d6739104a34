import { ref, watch, type Ref } from 'vue'
import { useRouter, type RouteLocationRaw } from 'vue-router'
import {
  keptFlows,
  loadCreationFlow,
  saveCreationFlow,
  type CreationFlowState,
} from '@/core/navigation/creationFlow'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { asText } from '@/core/records'
import { workStorage } from '@/core/storage/workStorage'
import { useUserStore } from '@/core/stores/user'
import type { PlacedDevice } from '../display/useDisplay'
import type { PendingChange } from '../submission/pendingChange'
import type { Exit } from '../submission/useExit'
import { readTaskDraft, type TaskDraft } from './taskDraft'

/** What an earlier visit left, or why there is nothing to go on with. */
type Kept = { draft: TaskDraft | null; resultId?: number; wasPicking: boolean } | 'none' | 'expired' | 'moved'

/**
 * The page's input outlives a reload, and the way to a page where a new work is made and back. It is kept from the
 * moment when all of it is there, so that a weak signal never takes anything away from it.
 */
export function useKeptInput(input: () => TaskDraft, device: Readonly<Ref<PlacedDevice | null>>, exit: Exit) {
  const router = useRouter()
  const writeQuery = usePageQuery()
  const userId = useUserStore().userInfo?.id ?? 0
  const isKeeping = ref(false)
  let flow: string | undefined

  const pickingKey = () => `device-task-picking:${userId}:${flow}`

  /** The task for this display that the merchant left last without sending or discarding it. */
  function findUnfinished({ id, storeId }: PlacedDevice, defaultName: string) {
    const found = keptFlows(userId).find(([, kept]) => {
      const draft = kept.deviceId === id && kept.storeId === storeId && readTaskDraft(kept.task)
      if (!draft || draft.isDone) return false
      return draft.selectedIds.length > 0 || draft.name !== defaultName || kept.resultId !== undefined
    })
    return found && { flow: found[0], since: Number(found[1].updatedAt) }
  }

  /** The input that was sent so; empty where it is no longer kept. */
  function flowOf({ returnTo }: PendingChange): string {
    const sent = asText(router.resolve(returnTo).query.flow)
    return loadCreationFlow(userId, sent) ? sent : ''
  }

  /** Takes over what is kept under this id for this display. */
  function open(id: string, { id: deviceId, storeId }: PlacedDevice): Kept {
    if (!id) return 'none'
    const state = loadCreationFlow(userId, id)
    if (!state) return 'expired'
    if (state.deviceId !== deviceId || state.storeId !== storeId) return 'moved'
    flow = id
    const wasPicking = workStorage().read(pickingKey()) === '1'
    workStorage().remove(pickingKey())
    return { draft: readTaskDraft(state.task), resultId: state.resultId, wasPicking }
  }

  function save(changes: Partial<TaskDraft> = {}): void {
    if (!device.value) return
    const { id: deviceId, storeId } = device.value
    const state: CreationFlowState = {
      returnTo: `/devices/${deviceId}/new-task`,
      deviceId,
      storeId,
      task: { ...input(), ...changes },
    }
    flow = saveCreationFlow(userId, state, flow)
  }
  watch(
    () => isKeeping.value && input(),
    () => save(),
    { deep: true },
  )

  /** False when the page is gone by then. */
  async function keep(): Promise<boolean> {
    isKeeping.value = true
    save()
    return writeQuery(() => ({ flow }))
  }

  /** The merchant wants nothing of it any more. */
  function discard(): void {
    if (flow) save({ isDone: true })
  }

  /** Goes to where a new work is made. The way back finds these works, and the choice of works open. */
  async function leaveToCreate(route: RouteLocationRaw, selectedIds: readonly number[]): Promise<void> {
    save({ selectedIds })
    workStorage().write(pickingKey(), '1')
    const { path, query } = router.resolve(route)
    await exit.leave(() => router.push({ path, query: { ...query, flow } }))
  }

  return { findUnfinished, flowOf, open, keep, discard, leaveToCreate }
}

export type KeptInput = ReturnType<typeof useKeptInput>
