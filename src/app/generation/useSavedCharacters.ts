import { ref, watch } from 'vue'
import { readCharacterJob } from '@/core/generation/characterJob'
import { finishCharacterJob } from '@/core/generation/finishCharacterJob'
import { useGenTasksStore } from '@/core/stores/genTasks'
import { useUserStore } from '@/core/stores/user'

/**
 * Saves a generated character as soon as its generation is done, wherever the merchant is by then. The result tells
 * whether the character of a task is saved.
 */
export function useSavedCharacters(): (taskId: number) => boolean {
  const store = useGenTasksStore()
  const user = useUserStore()
  const savedTaskId = ref(0)

  async function save(doneTaskIds: number[]): Promise<void> {
    const userId = user.userInfo?.id
    const job = readCharacterJob(userId)
    // Without a job a page may have been faster, and the character is saved already.
    if (!doneTaskIds.length || (job && !doneTaskIds.includes(job.taskId))) return
    // After a failure the job stays, and the pages with characters try again.
    const outcome = await finishCharacterJob(userId).catch(() => null)
    if (outcome?.status === 'saved') savedTaskId.value = outcome.taskId
  }

  watch(
    () =>
      store.visibleTasks
        .filter(({ kind, status }) => kind === 'character' && status === 'done')
        .map(({ taskId }) => taskId)
        .join(),
    (ids) => void save(ids.split(',').filter(Boolean).map(Number)),
    { immediate: true },
  )

  return (taskId) => taskId === savedTaskId.value
}
