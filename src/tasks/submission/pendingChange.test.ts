import { expect, it, vi } from 'vitest'
import { newRequestId } from '@/core/requestId'
import { taskChangeRoute } from '../changes/taskChangeRoute'
import { isInTime, isOver, lastChange, pendingChange, type PendingChange } from './pendingChange'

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
  pendingChange(1, 'r1').write(change)
  pendingChange(undefined, 'r2').write(change)
  pendingChange(1, 'r3').write({ ...change, kind: 'restore' as 'task', body: { requestId: 'r3' } })
  expect(pendingChange(1, 'r1').read()).toMatchObject(change)
  expect(pendingChange(2, 'r1').read()).toBeNull()
  expect(pendingChange(1, 'r3').read()).toBeNull()
  expect(localStorage.getItem('task-change-pending::r2')).not.toBeNull()
  expect(pendingChange(undefined, 'r2').read()).toBeNull()
})

it.each([
  [{ deviceId: 5 }, 'device-task-unknown:1:5', { kind: 'insert', scheduleId: 8, body: change.body }],
  [{ deviceId: 5, scheduleId: 8 }, 'task-media-pending:1:8', change.body],
])('finds the last change of page %j through its own copy', (page, key, copy) => {
  const last = lastChange(1, page)
  last.write(change)
  expect(JSON.parse(sessionStorage.getItem(key) ?? '')).toEqual(copy)
  expect(last.read()).toMatchObject({ ...change, legacyKey: key })
  last.remove()
  expect([sessionStorage.length, localStorage.length]).toEqual([0, 0])
})

it('forgets a change together with the copy of its page, unless that has sent another one since', () => {
  const last = lastChange(1, { deviceId: 5 })
  last.write(change)
  last.write({ ...change, body: { requestId: 'r2' } })
  pendingChange(1, 'r1').remove()
  expect(last.read()?.body.requestId).toBe('r2')
  pendingChange(1, 'r2').remove()
  expect(last.exists()).toBe(false)
})

it.each([
  [{ deviceId: 5 }, '/devices/5/new-task'],
  [{ deviceId: 5, scheduleId: 8 }, '/devices/5/tasks/8/media'],
])('still asks from page %j about a change that another window has settled', (page, returnTo) => {
  const last = lastChange(1, page)
  last.write(change)
  const elsewhere = pendingChange(1, 'r1')
  localStorage.clear()
  expect(last.read()).toMatchObject({ kind: 'insert', scheduleId: 8, body: change.body, returnTo })
  elsewhere.remove()
  expect(last.exists()).toBe(false)
})

it.each([
  [{ endsAt: 1, body: {} }, true],
  [{ endsAt: 9e12, body: {} }, false],
  [{ body: { startTime: '1970-01-01 00:00:00', durationMinutes: 5 } }, true],
  [{ body: { startTime: '1970-01-01 00:00:00', durationMinutes: 5, resolution: 'queue' } }, false],
  [{ body: { startTime: '1970-01-01 00:00:00', openEnded: true } }, false],
])('sees whether the time of %j has passed: %s', (sent, expected) => {
  expect(isOver(sent, Date.parse('1970-01-02'))).toBe(expected)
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
