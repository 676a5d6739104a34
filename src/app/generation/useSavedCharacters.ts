import { reactive, watch } from 'vue'
import { useCharacterOrders } from '@/characters/create/useCharacterOrders'
import { useUserStore } from '@/core/stores/user'
import { finishCharacterJob } from '@/generation/finishCharacterJob'
import { useGenTasksStore } from '@/generation/genTasks'

/**
 * Saves a generated character as soon as its generation is done, wherever the merchant is by then. The result tells
 * whether the character of a task is saved.
 */
export function useSavedCharacters(): (taskId: number) => boolean {
  const store = useGenTasksStore()
  const user = useUserStore()
  // It finds what has been paid for and had no answer.
  useCharacterOrders()
  const saved = reactive(new Set<number>())

  async function save(taskId: number): Promise<void> {
    // After a failure the pages with characters try again.
    const outcome = await finishCharacterJob(user.userInfo?.id, taskId).catch(() => null)
    if (outcome?.status === 'saved') saved.add(taskId)
  }

  watch(
    () => store.visibleTasks.filter(({ kind, status }) => kind === 'character' && status === 'done'),
    (done, before = []) => {
      const known = new Set(before.map(({ taskId }) => taskId))
      for (const { taskId } of done) if (!known.has(taskId)) void save(taskId)
    },
    { immediate: true },
  )

  return (taskId) => saved.has(taskId)
}
