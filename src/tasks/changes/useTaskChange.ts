import { ref, shallowRef } from 'vue'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { useUserStore } from '@/core/stores/user'
import { pendingChange } from '../submission/pendingChange'
import { publishOnce } from '../submission/publishOnce'
import { isChangeNotFound } from '../submission/refusal'
import { getTaskChange, type TaskChange } from './taskChange'

const FINAL = ['cancelled', 'ended']

/** One change, asked for again as long as it can still move, or may still reach the service. */
export function useTaskChange(operationId: string) {
  /** What was sent without a known outcome. */
  const sent = pendingChange(useUserStore().userInfo?.id, operationId)
  const once = publishOnce(sent)
  const change = shallowRef<TaskChange | null>(null)
  /** "missing": the service knows no such change. "awaited": neither, but it may still arrive. */
  const state = ref<'loading' | 'known' | 'awaited' | 'missing' | 'failed'>('loading')

  const refresh = pollWhileSeen(
    async (isCurrent) => {
      // Another window may have settled it.
      once.open.value = sent.read()
      const mayArrive = once.mayBeLate()
      try {
        const { data } = await getTaskChange(operationId)
        if (!isCurrent()) return
        change.value = data
        state.value = 'known'
        once.settle()
      } catch (error) {
        if (!isCurrent()) return
        if (isChangeNotFound(error)) {
          change.value = null
          state.value = mayArrive ? 'awaited' : 'missing'
        } else if (!change.value) {
          // What was known before stays.
          state.value = 'failed'
        }
      }
    },
    () => (change.value ? 15_000 : 5_000),
    () =>
      change.value ? !FINAL.includes(change.value.phase) : state.value === 'awaited' || once.mayBeLate(),
  )

  return { once, change, state, refresh }
}

export type ChangeRecord = ReturnType<typeof useTaskChange>
