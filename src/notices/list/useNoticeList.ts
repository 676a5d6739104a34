import { computed, ref, shallowRef, watch } from 'vue'
import { comebacks } from '@/core/async/comebacks'
import { latestWins } from '@/core/async/latestWins'
import { pollWhileSeen } from '@/core/async/pollWhileSeen'
import { usePagedList } from '@/core/async/usePagedList'
import { useUserStore } from '@/core/stores/user'
import { listNotifications } from '../api'
import { resolveNotificationCategory, type NotificationCategory } from '../notification'
import { getNotificationUnreadCount, readUnread } from '../unread'

/** The notifications of one category, how many are unread, and what can be done to them. */
export function useNoticeList(category: () => NotificationCategory) {
  const user = useUserStore()
  const list = usePagedList((page) => listNotifications({ ...page, category: category() }))
  const notices = computed(() =>
    list.rows.value.filter((notice) => resolveNotificationCategory(notice) === category()),
  )

  const unread = shallowRef(readUnread(null))
  const beginCount = latestWins()
  async function countUnread(): Promise<void> {
    const isCurrent = beginCount()
    const answer = await getNotificationUnreadCount({ silent: true }).catch(() => null)
    if (isCurrent()) unread.value = answer?.data ?? readUnread(null)
  }

  watch(comebacks, () => unread.value.total === null && countUnread())

  const isBusy = ref(false)
  const hasFailed = ref(false)
  const begin = latestWins()

  /** False when nobody knows whether it was done. `forget` takes what is gone from the list. */
  async function run(request: () => Promise<unknown>, forget?: () => void): Promise<boolean> {
    if (isBusy.value || list.isLoading.value) return false
    const isCurrent = begin()
    isBusy.value = true
    hasFailed.value = false
    const isDone = await request().then(
      () => true,
      () => false,
    )
    if (!isCurrent()) return isDone
    isBusy.value = false
    hasFailed.value = !isDone
    if (isDone) {
      forget?.()
      load()
    }
    return isDone
  }

  function load(): void {
    void list.reload()
    void countUnread()
  }

  function reset(): void {
    begin()
    beginCount()
    isBusy.value = false
    hasFailed.value = false
    list.clear()
    unread.value = readUnread(null)
    if (user.userInfo) load()
  }
  watch([category, () => user.userInfo?.id], reset, { immediate: true })
  pollWhileSeen(
    async () => {
      if (list.isLoading.value) return
      void countUnread()
      await list.renew()
    },
    0,
    () => false,
  )

  return { list, notices, unread, load, action: { isBusy, hasFailed, run } }
}
