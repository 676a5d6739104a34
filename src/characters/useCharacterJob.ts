import { ref, watch } from 'vue'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { useUserStore } from '@/core/stores/user'
import { readCharacterJob } from '@/generation/characterJob'
import { finishCharacterJob } from '@/generation/finishCharacterJob'
import { useGenTasksStore } from '@/generation/genTasks'
import { useCharacterOrders } from './create/useCharacterOrders'

const PAUSE = 4000

/** Follows the character that is being generated, wherever it was begun, until it is saved or has failed. */
export function useCharacterJob(onSaved?: (id: number) => void) {
  const user = useUserStore()
  const tasks = useGenTasksStore()
  const jobState = ref<'none' | 'running' | 'failed'>('none')
  /** The notice of the same generation may save the character first, and the job is gone then. */
  let taskId: number | undefined

  async function ask(isCurrent: () => boolean): Promise<void> {
    const userId = user.userInfo?.id
    taskId = readCharacterJob(userId)?.taskId ?? taskId
    if (jobState.value === 'none' && taskId) jobState.value = 'running'
    const outcome = await finishCharacterJob(userId, taskId)
    if (!isCurrent()) return
    const isOpen = outcome.status === 'running' || outcome.status === 'failed'
    jobState.value = isOpen ? outcome.status : 'none'
    if (isOpen) return
    taskId = undefined
    if (outcome.status !== 'saved' || !onSaved) return
    // The merchant sees it now, and needs no notice.
    tasks.dismiss(outcome.taskId)
    onSaved(outcome.id)
  }
  const refresh = pollWhileSeen(ask, PAUSE, () => jobState.value === 'running')
  // The order may still have been on its way when the merchant came.
  const orders = useCharacterOrders()
  watch(
    () => orders.job,
    (job) => job && void refresh(),
  )

  return jobState
}
