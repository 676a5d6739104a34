import { enableAutoUnmount, mount } from '@vue/test-utils'
import { h, nextTick, ref, type Ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { signInAs } from '@/core/stores/signInAs'
import { deleteNotification } from '../api'
import type { NotificationCategory } from '../notification'
import { useNoticeList } from './useNoticeList'

enableAutoUnmount(afterEach)
beforeEach(() => void signInAs(1))

const answer = (data: unknown) => ({ code: 0, message: '', data }) as never
const failure = (code: number) => new ApiError('', { code })

function use<T>(state: () => T): T {
  const made: T[] = []
  mount({ setup: () => (made.push(state()), () => h('p')) })
  return made[0] as T
}

it('shows the category chosen last, whichever answer comes last', async () => {
  const answers: Partial<Record<string, (value: never) => void>> = {}
  vi.spyOn(apiClient, 'get').mockImplementation((address, { params } = {}) =>
    address === '/notifications'
      ? new Promise((resolve) => (answers[String(params?.category)] = resolve))
      : Promise.reject(failure(500)),
  )
  const category: Ref<NotificationCategory> = ref('system')
  const { notices, list } = use(() => useNoticeList(() => category.value))
  category.value = 'inbox'
  await nextTick()
  answers.inbox?.(answer({ list: [{ id: 2, category: 'inbox' }], total: 1 }))
  answers.system?.(answer({ list: [{ id: 1, category: 'system' }], total: 1 }))
  await vi.waitFor(() => expect(list.isLoading.value).toBe(false))
  expect(notices.value.map(({ id }) => id)).toEqual([2])
})

it('adds a page without showing a notification twice or under another category', async () => {
  const notice = (id: number, given = {}) => ({ id, category: 'inbox', ...given })
  const pages = [
    [notice(1), notice(2)],
    [notice(3), notice(1, { isRead: true }), notice(4, { category: 'system' })],
  ]
  vi.spyOn(apiClient, 'get').mockImplementation(async (_, { params } = {}) =>
    answer({ list: pages[Number(params?.page) - 1], total: 45 }),
  )
  const { notices, list } = use(() => useNoticeList(() => 'inbox'))
  await vi.waitFor(() => expect(list.hasMore.value).toBe(true))
  await list.loadMore()
  expect(notices.value).toEqual([notice(1, { isRead: true }), notice(2), notice(3)])
})

it('has what came while the app was away, without a sign of the reading', async () => {
  const ids = [1]
  vi.spyOn(apiClient, 'get').mockImplementation(async () =>
    answer({ list: ids.map((id) => ({ id, category: 'inbox' })), total: 1, count: ids.length }),
  )
  const { notices, list, unread } = use(() => useNoticeList(() => 'inbox'))
  await vi.waitFor(() => expect(notices.value).toHaveLength(1))
  ids.unshift(2)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(list.isLoading.value).toBe(false)
  await vi.waitFor(() => expect([notices.value.length, unread.value.total]).toEqual([2, 2]))
})

it('takes a notification for deleted when a second try no longer finds it', async () => {
  vi.spyOn(apiClient, 'get').mockResolvedValue(answer({ list: [], total: 0 }))
  const remove = vi.spyOn(apiClient, 'delete').mockRejectedValueOnce(new Error('no answer'))
  const { list, action } = use(() => useNoticeList(() => 'inbox'))
  await vi.waitFor(() => expect(list.isLoading.value).toBe(false))
  expect(await action.run(() => deleteNotification(7))).toBe(false)
  remove.mockRejectedValue(failure(404))
  expect(await action.run(() => deleteNotification(7))).toBe(true)
})
