import { ref, shallowRef, watch } from 'vue'
import { getNotificationUnreadCount } from '@/core/api/notifications'
import { latestWins } from '@/core/async/latestWins'
import { useUserStore } from '@/core/stores/user'
import { listNotifications } from '../api'
import type { Notification, NotificationCategory } from '../notification'
import { hasMoreAfter, PAGE_SIZE, readUnread, withPage, type Unread } from './noticePages'

const UNKNOWN: Unread = { total: null, categories: null }

/** The notifications of one category, a page at a time, and what can be done to them. */
export function useNoticeList(category: () => NotificationCategory) {
  const user = useUserStore()
  const notices = shallowRef<readonly Notification[]>([])
  const unread = shallowRef(UNKNOWN)
  const hasMore = ref(false)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  /** An action runs. */
  const isBusy = ref(false)
  const hasActionFailed = ref(false)

  const begin = latestWins()
  const beginCount = latestWins()
  let nextPage = 1

  async function countUnread(): Promise<void> {
    const isCurrent = beginCount()
    const answer = await getNotificationUnreadCount({ silent: true }).catch(() => null)
    if (isCurrent()) unread.value = answer ? readUnread(answer.data) : UNKNOWN
  }

  async function load(fromStart = false): Promise<void> {
    if (isBusy.value || (isLoading.value && !fromStart)) return
    const isCurrent = begin()
    isLoading.value = true
    hasFailed.value = false
    if (fromStart) {
      nextPage = 1
      notices.value = []
      hasMore.value = false
      void countUnread()
    }
    const wanted = category()
    try {
      const { data } = await listNotifications({ page: nextPage, pageSize: PAGE_SIZE, category: wanted })
      if (!isCurrent()) return
      notices.value = withPage(notices.value, data.list, wanted)
      hasMore.value = hasMoreAfter(nextPage, data)
      nextPage++
    } catch {
      if (!isCurrent()) return
      hasFailed.value = true
    }
    isLoading.value = false
  }

  /** False when nobody knows whether it was done. */
  async function act(request: () => Promise<unknown>): Promise<boolean> {
    if (isBusy.value || isLoading.value) return false
    const isCurrent = begin()
    isBusy.value = true
    hasActionFailed.value = false
    const isDone = await request().then(
      () => true,
      () => false,
    )
    if (!isCurrent()) return isDone
    isBusy.value = false
    hasActionFailed.value = !isDone
    if (isDone) void load(true)
    return isDone
  }

  function reset(): void {
    begin()
    beginCount()
    isBusy.value = false
    isLoading.value = false
    hasActionFailed.value = false
    notices.value = []
    unread.value = UNKNOWN
    if (user.userInfo) void load(true)
  }
  watch([category, () => user.userInfo?.id], reset, { immediate: true })

  return { notices, unread, hasMore, isLoading, hasFailed, isBusy, hasActionFailed, load, act }
}
