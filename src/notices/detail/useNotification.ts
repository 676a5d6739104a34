import { ref, shallowRef, watch } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { errorCode } from '@/core/http/errors'
import { isId, isRecord } from '@/core/records'
import { useUserStore } from '@/core/stores/user'
import { getNotification, markNotificationRead, markNotificationUnread } from '../api'
import type { Notification } from '../notification'

const silent = { silent: true }

/** One notification. Whoever opens it has read it. */
export function useNotification(id: () => number) {
  const user = useUserStore()
  const notice = shallowRef<Notification | null>(null)
  const isLoading = ref(true)
  /** It does not exist, or no longer. */
  const isGone = ref(false)
  const hasFailed = ref(false)
  const hasReadFailed = ref(false)
  const isMarkingUnread = ref(false)
  const hasUnreadFailed = ref(false)

  const begin = latestWins()
  /** Of the newest load: what is done to its notification ends with it. */
  let isCurrent = begin()

  async function load(): Promise<void> {
    const isNewest = (isCurrent = begin())
    isLoading.value = true
    isGone.value = hasFailed.value = hasReadFailed.value = hasUnreadFailed.value = false
    if (!isId(id())) return lose()
    try {
      const { data } = await getNotification(id(), silent)
      if (!isNewest()) return
      notice.value = isRecord(data) ? data : null
      hasFailed.value = !notice.value
      if (notice.value && !notice.value.isRead) void markRead()
    } catch (error) {
      if (!isNewest()) return
      if (errorCode(error) === 404) return lose()
      notice.value = null
      hasFailed.value = true
    }
    isLoading.value = false
  }

  function lose(): void {
    notice.value = null
    isGone.value = true
    isLoading.value = false
  }

  async function markRead(): Promise<void> {
    const shown = notice.value
    if (!shown) return
    const isStillShown = isCurrent
    hasReadFailed.value = false
    try {
      await markNotificationRead(shown.id, silent)
      if (isStillShown()) notice.value = { ...shown, isRead: true }
    } catch {
      if (isStillShown()) hasReadFailed.value = true
    }
  }

  /** True when it is unread again. */
  async function markUnread(): Promise<boolean> {
    const shown = notice.value
    if (!shown || isMarkingUnread.value) return false
    const isStillShown = isCurrent
    isMarkingUnread.value = true
    hasUnreadFailed.value = false
    try {
      await markNotificationUnread(shown.id, silent)
      if (!isStillShown()) return false
      notice.value = { ...shown, isRead: false }
      return true
    } catch (error) {
      if (isStillShown()) {
        if (errorCode(error) === 404) lose()
        else hasUnreadFailed.value = true
      }
      return false
    } finally {
      isMarkingUnread.value = false
    }
  }

  watch(
    [id, () => user.userInfo?.id],
    ([, userId], [, userBefore]) => {
      if (userId !== userBefore) notice.value = null
      if (userId) void load()
    },
    { immediate: true },
  )

  return {
    ...{ notice, isLoading, isGone, hasFailed, load },
    ...{ hasReadFailed, markRead },
    ...{ isMarkingUnread, hasUnreadFailed, markUnread },
  }
}
