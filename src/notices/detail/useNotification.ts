import { ref, watch } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { useRecord } from '@/core/async/useRecord'
import { errorCode } from '@/core/http/errors'
import { getNotification, markNotificationRead, markNotificationUnread } from '../api'

const silent = { silent: true }

/** One notification. Whoever opens it has read it. */
export function useNotification(id: () => number) {
  const {
    record: notice,
    state,
    isLoading,
    refresh,
    take,
  } = useRecord({
    id,
    request: () => getNotification(id(), silent),
  })
  const hasReadFailed = ref(false)
  const isMarkingUnread = ref(false)
  const hasUnreadFailed = ref(false)
  const beginMark = latestWins()

  async function markRead(): Promise<void> {
    const shown = notice.value
    if (!shown) return
    const isCurrent = beginMark()
    hasReadFailed.value = false
    try {
      await markNotificationRead(shown.id, silent)
      if (isCurrent()) take({ ...shown, isRead: true })
    } catch {
      if (isCurrent()) hasReadFailed.value = true
    }
  }

  /** True when it is unread again. */
  async function markUnread(): Promise<boolean> {
    const shown = notice.value
    if (!shown || isMarkingUnread.value) return false
    const isCurrent = beginMark()
    isMarkingUnread.value = true
    hasUnreadFailed.value = false
    try {
      await markNotificationUnread(shown.id, silent)
      return isCurrent()
    } catch (error) {
      if (!isCurrent()) return false
      if (errorCode(error) === 404) take(null)
      else hasUnreadFailed.value = true
      return false
    } finally {
      isMarkingUnread.value = false
    }
  }

  watch(notice, (shown) => {
    hasUnreadFailed.value = false
    if (shown && !shown.isRead && !isMarkingUnread.value) void markRead()
  })

  return {
    notice,
    state,
    isLoading,
    refresh,
    marks: { hasReadFailed, markRead, isMarkingUnread, hasUnreadFailed, markUnread },
  }
}
