import { computed, nextTick, ref, watch, type Ref } from 'vue'
import type { FollowedStatus } from '@/creation/result/generatingText'
import { isOpen, isRunning, type CardStatus, type CreatorTaskEntry } from './taskCard'

/** The cards that the merchant waits for, in place of the talk. */
export function useAwaitedBatch(tasks: Readonly<Ref<readonly CreatorTaskEntry[]>>) {
  /** Empty while the talk is on screen. */
  const activeWaitBatchId = ref('')
  const awaited = computed(() => tasks.value.filter(({ batchId }) => batchId === activeWaitBatchId.value))

  const activeBatchProgress = computed(() => {
    const count = (wanted: CardStatus) => awaited.value.filter(({ status }) => status === wanted).length
    const total = awaited.value.length
    return total > 0 ? { total, done: count('done'), failed: count('failed'), open: count('unknown') } : null
  })
  const waitingTaskStatus = computed((): FollowedStatus => {
    const has = (...wanted: string[]) => awaited.value.some(({ status }) => wanted.includes(status))
    if (has('processing')) return 'processing'
    if (has('pending', 'submitting')) return 'pending'
    if (has('unknown')) return 'unknown'
    return has('timedOut') ? 'timedOut' : 'none'
  })
  const waitingTaskStage = computed(() => awaited.value.find(isRunning)?.stage ?? '')

  /** Shows the progress of cards, or what came of them: the talk opens at those that were waited for. */
  async function inspectBatch(batchId: string): Promise<void> {
    activeWaitBatchId.value = batchId
    await nextTick()
    if (!awaited.value.some(isOpen)) activeWaitBatchId.value = ''
  }
  watch(
    () => awaited.value.some(isOpen),
    (isWaiting) => !isWaiting && (activeWaitBatchId.value = ''),
  )

  return {
    awaited,
    activeWaitBatchId,
    activeBatchProgress,
    waitingTaskStatus,
    waitingTaskStage,
    inspectBatch,
  }
}
