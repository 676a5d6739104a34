import { ref, shallowRef } from 'vue'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { useUserStore } from '@/core/stores/user'
import { getTaskChange } from '@/playback/api'
import { isChangeNotFound } from './outcome'
import { clearPendingChange } from './pendingChange'
import type { TaskChange } from './taskChange'

const FINAL = ['cancelled', 'ended']

/** One change, asked for again as long as it can still move. */
export function useTaskChange(operationId: string) {
  const user = useUserStore()
  const change = shallowRef<TaskChange | null>(null)
  /** The service knows no such change. */
  const isMissing = ref(false)
  /** Of the last load. What was known before stays. */
  const hasFailed = ref(false)

  const refresh = pollWhileSeen(
    async (isCurrent) => {
      try {
        const { data } = await getTaskChange<TaskChange>(operationId)
        if (!isCurrent()) return
        show(data)
        // It did reach the service.
        clearPendingChange(user.userInfo?.id, operationId)
      } catch (error) {
        if (!isCurrent()) return
        if (isChangeNotFound(error)) {
          change.value = null
          isMissing.value = true
        } else {
          hasFailed.value = true
        }
      }
    },
    15_000,
    () => change.value !== null && !FINAL.includes(change.value.phase),
  )

  function show(known: TaskChange): void {
    change.value = known
    isMissing.value = false
    hasFailed.value = false
  }

  /** After the submission was sent once more: what the service did not know before, it may know now. */
  async function askAnew(): Promise<void> {
    isMissing.value = false
    await refresh()
  }

  return { change, isMissing, hasFailed, refresh, show, askAnew }
}

export type ChangeRecord = ReturnType<typeof useTaskChange>
