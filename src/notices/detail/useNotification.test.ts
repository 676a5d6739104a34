import { enableAutoUnmount, mount } from '@vue/test-utils'
import { h } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { signInAs } from '@/core/stores/signInAs'
import { useNotification } from './useNotification'

enableAutoUnmount(afterEach)
beforeEach(() => void signInAs(1))

const answer = (data: unknown) => ({ code: 0, message: '', data }) as never
const failure = (code: number) => new ApiError('', { code })

function use<T>(state: () => T): T {
  const made: T[] = []
  mount({ setup: () => (made.push(state()), () => h('p')) })
  return made[0] as T
}

it('opens a notification as read, and says so when the service did not keep that', async () => {
  vi.spyOn(apiClient, 'get').mockResolvedValue(answer({ id: 7, title: 'Ready' }))
  const put = vi.spyOn(apiClient, 'put').mockRejectedValueOnce(failure(500)).mockResolvedValue(answer(null))
  const { notice, state, marks } = use(() => useNotification(() => 7))
  const { hasReadFailed, markRead, markUnread } = marks
  await vi.waitFor(() => expect(hasReadFailed.value).toBe(true))
  expect(notice.value?.isRead).toBeFalsy()
  await markRead()
  expect([notice.value?.isRead, hasReadFailed.value]).toEqual([true, false])

  put.mockRejectedValue(failure(404))
  expect(await markUnread()).toBe(false)
  expect([notice.value, state.value]).toEqual([null, 'missing'])
})

it('asks nobody for an address without an id', () => {
  const get = vi.spyOn(apiClient, 'get').mockClear()
  expect(use(() => useNotification(() => NaN)).state.value).toBe('missing')
  expect(get).not.toHaveBeenCalled()
})
