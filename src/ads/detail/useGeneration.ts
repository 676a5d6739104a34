import { computed, ref, shallowRef, watch } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { latestWins } from '@/core/async/latestWins'
import { phoneStorage } from '@/core/storage/phoneStorage'
import { getActiveGeneration } from '@/generation/api'
import { useGenTasksStore } from '@/generation/genTasks'

/** What the page of a work tells about its generation. */
export interface ShownGeneration {
  taskId: number
  hasFailed: boolean
  startedAt: Date
  errorMsg?: string
}

const closedKey = (adId: number, taskId: number) => `gen-fail-ack-${adId}-${taskId}`

/** The generation of a work that runs, or that failed and was not closed yet. `reload` reads the work again. */
export function useGeneration(adId: number, reload: () => Promise<unknown>) {
  const tasks = useGenTasksStore()
  const begin = latestWins()
  const followed = ref(0)
  // In the store, an old failure would be told as news at every visit, and a new one leaves with its notice.
  const failure = shallowRef<ShownGeneration | null>(null)

  const generation = computed<ShownGeneration | null>(() => {
    if (failure.value) return failure.value
    const task = tasks.getTask(followed.value)
    if (!task || task.status === 'done' || task.status === 'timedOut') return null
    const { taskId, startedAt, errorMsg, status } = task
    return { taskId, startedAt, errorMsg, hasFailed: status === 'failed' }
  })

  async function check({ name }: Ad): Promise<void> {
    const isCurrent = begin()
    // Without an answer the page says nothing of it; the record of the work has its state.
    const answer = await getActiveGeneration(adId).catch(() => null)
    if (!answer || !isCurrent()) return
    failure.value = null
    if (!answer.data) return
    const { id: taskId, status, errorMsg, createdAt } = answer.data
    const startedAt = new Date(createdAt ?? Date.now())
    if (status === 'failed') {
      const isClosed = phoneStorage.read(closedKey(adId, taskId)) !== null
      if (!isClosed) failure.value = { taskId, startedAt, errorMsg, hasFailed: true }
    } else if (status !== 'done') {
      tasks.track({ taskId, adId, adName: name, startedAt, status })
      followed.value = taskId
    }
  }

  watch(
    () => tasks.getTask(followed.value)?.status,
    async (status) => {
      if (status !== 'done' && status !== 'failed') return
      if (status === 'failed') failure.value = generation.value
      const taskId = followed.value
      await reload()
      if (status === 'done' && followed.value === taskId) followed.value = 0
    },
  )

  function close(): void {
    const taskId = generation.value?.taskId
    if (!taskId) return
    phoneStorage.write(closedKey(adId, taskId), '1')
    tasks.dismiss(taskId)
    followed.value = 0
    failure.value = null
  }

  return { generation, check, close }
}
