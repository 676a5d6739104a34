import { computed, ref, shallowRef, watch } from 'vue'
import { errorCode } from '@/core/http/errors'
import { isId } from '@/core/records'
import { useUserStore } from '@/core/stores/user'
import { latestWins } from './latestWins'
import { pollWhileSeen } from './pollWhileSeen'

interface Rules<T> {
  /** As the page's address has it. One that names nothing is missing without a question. */
  id?: () => number | string
  /** Silent, as nobody asked for most readings. Null for an answer that says that there is none. */
  request: () => Promise<{ data: T | null }>
  isMissing?: (error: unknown) => boolean
  /** For a record that changes by itself: read again so many ms after each answer, while it is open. */
  pause?: number
  isOpen?: (record: T) => boolean
}

const namesNothing = (id: number | string) => (typeof id === 'number' ? !isId(id) : !id.trim())

/**
 * One record of the service. It is read when its page opens, for another id or user, and whenever the merchant comes
 * back to it. A record that is known stays on the screen until it is known to be gone.
 */
export function useRecord<T>({ id, request, isMissing = isNotFound, pause, isOpen }: Rules<T>) {
  const user = useUserStore()
  const begin = latestWins()
  const record = shallowRef<T | null>(null)
  const isLoading = ref(true)
  const isGone = ref(false)
  const failure = shallowRef<unknown>()

  function settle(known: T | null): void {
    begin()
    record.value = known
    isGone.value = known === null
    failure.value = undefined
    isLoading.value = false
  }

  async function load(isCurrent: () => boolean): Promise<void> {
    if (id && namesNothing(id())) return settle(null)
    const isNewest = begin()
    isLoading.value = true
    try {
      const { data } = await request()
      if (isNewest() && isCurrent()) settle(data)
    } catch (error) {
      if (!isNewest() || !isCurrent()) return
      if (isMissing(error)) return settle(null)
      failure.value = error
      isLoading.value = false
    }
  }

  function canChange(): boolean {
    if (pause === undefined || isGone.value) return false
    return failure.value !== undefined || !record.value || !isOpen || isOpen(record.value)
  }
  const refresh = pollWhileSeen(load, pause ?? 0, canChange)

  watch([() => id?.(), () => user.userInfo?.id], () => {
    begin()
    record.value = null
    isGone.value = false
    failure.value = undefined
    isLoading.value = true
    if (user.userInfo) void refresh()
  })

  return {
    record,
    isLoading,
    /** What is known of it. A record may stand after "failed" too. */
    state: computed(() => {
      if (isGone.value) return 'missing'
      if (failure.value !== undefined) return 'failed'
      return record.value ? 'ready' : 'loading'
    }),
    /** What the last reading failed with. */
    failure,
    refresh: () => refresh(),
    /** The record as an action left it, or null when that found it gone. */
    take(known: T | null): void {
      const isOutdated = isLoading.value || pause !== undefined
      settle(known)
      if (known && isOutdated) void refresh()
    },
  }
}

function isNotFound(error: unknown): boolean {
  return errorCode(error) === 404
}
