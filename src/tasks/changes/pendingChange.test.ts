import { expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { newRequestId } from '@/core/requestId'
import {
  clearPendingChange,
  isInTime,
  loadPendingChange,
  resubmitPendingChange,
  savePendingChange,
  type PendingChange,
} from './pendingChange'
import { taskChangeRoute } from './taskChangeRoute'

const change: PendingChange = {
  kind: 'insert',
  deviceId: 5,
  scheduleId: 8,
  body: { requestId: 'r1', planToken: 'p' },
  returnTo: '/devices/5/new-task?storeId=2',
  legacyKey: 'copy',
  review: false,
}

it('keeps a change for its user and its request', () => {
  savePendingChange(1, 'r1', change)
  savePendingChange(undefined, 'r2', change)
  savePendingChange(1, 'r3', { ...change, kind: 'restore' as 'task', body: { requestId: 'r3' } })
  expect(loadPendingChange(1, 'r1')).toEqual(change)
  expect(loadPendingChange(2, 'r1')).toBeNull()
  expect(loadPendingChange(1, 'r3')).toBeNull()
  expect(sessionStorage.getItem('task-change-pending::r2')).not.toBeNull()
  expect(loadPendingChange(undefined, 'r2')).toBeNull()
})

it.each([
  [{ kind: 'insert', body: { requestId: 'r1' } }, null],
  [{ requestId: 'r1' }, null],
  [{ body: { requestId: 'newer' } }, 'kept'],
  ['no record', 'kept'],
])('forgets a change together with the copy %j, if that is of the same request', (copy, rest) => {
  savePendingChange(1, 'r1', change)
  sessionStorage.setItem('copy', JSON.stringify(copy))
  clearPendingChange(1, 'r1')
  expect(loadPendingChange(1, 'r1')).toBeNull()
  expect(sessionStorage.getItem('copy')).toBe(rest && JSON.stringify(copy))
})

it.each([
  [{ kind: 'task' }, '/devices/5/tasks'],
  [{ kind: 'insert' }, '/schedules/8/insert'],
  [{ kind: 'publish', adId: 3 }, '/ads/3/publish'],
] as const)('sends %j again as it was', async (changes, path) => {
  const post = vi
    .spyOn(apiClient, 'post')
    .mockResolvedValue({ code: 0, message: '', data: { review: { id: 0 } } })
  expect(await resubmitPendingChange({ ...change, ...changes })).toEqual({ operationId: 'r1', review: null })
  expect(post.mock.lastCall?.slice(0, 2)).toEqual([path, { ...change.body, reviewAware: true }])
})

it('sees when a task that starts at once would end too late', () => {
  const task = { endsAt: 3_600_000, body: { requestId: 'r', durationMinutes: 59 } }
  expect([isInTime(task, 60_000), isInTime(task, 60_001)]).toEqual([true, false])
  expect(isInTime({ body: task.body }, 9e9)).toBe(true)
})

it('gives every submission an id, and a change its address', () => {
  expect(newRequestId()).toMatch(/^[\da-f-]{36}$/)
  vi.stubGlobal('crypto', {})
  expect(newRequestId()).toMatch(/^req-\d+-[\da-z]{1,8}$/)
  expect(taskChangeRoute(5, 'a/b', true)).toEqual({
    path: '/devices/5/changes/a%2Fb',
    query: { unknown: '1' },
  })
})
