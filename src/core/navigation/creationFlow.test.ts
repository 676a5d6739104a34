/*
 * Checks the life of a hand-off: saved under a user and an id, completed with the created work,
 * loaded again, then removed or expired. The last cases decide which earlier pages a task may step
 * back to.
 */
import { expect, it, vi } from 'vitest'
import {
  completeCreationFlow,
  isOutsideFlow,
  loadCreationFlow,
  removeCreationFlow,
  saveCreationFlow,
} from './creationFlow'

it('hands a created work back to the task that asked for it', () => {
  const state = { returnTo: '/devices/3/new-task', deviceId: 3, storeId: 1 }
  const flow = saveCreationFlow(9, state)
  // 0 is no id, so the flow stays without a result.
  expect(completeCreationFlow(9, flow, 0)).toBeNull()
  expect(completeCreationFlow(9, flow, 55)).toBe(`/devices/3/new-task?flow=${flow}`)
  expect(loadCreationFlow(9, flow)).toMatchObject({ ...state, resultId: 55 })
  // The user's id is part of the key, so user 8 finds nothing.
  expect(loadCreationFlow(8, flow)).toBeNull()
  removeCreationFlow(9, flow)
  expect(loadCreationFlow(9, flow)).toBeNull()
})

it('forgets a hand-off after a day, and one that returns to another display', () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const flow = saveCreationFlow(9, { returnTo: '/devices/3/new-task', deviceId: 3, storeId: 1 })
  // Display 3 must return to `/devices/3/new-task`; the path with 4 is refused on reading.
  const other = saveCreationFlow(9, { returnTo: '/devices/4/new-task', deviceId: 3, storeId: 1 })
  // Exactly a day old still counts; one millisecond more does not.
  vi.setSystemTime(Date.now() + 86_400_000)
  expect([loadCreationFlow(9, flow), loadCreationFlow(9, other)]).toEqual([expect.anything(), null])
  vi.setSystemTime(Date.now() + 1)
  expect(loadCreationFlow(9, flow)).toBeNull()
  vi.useRealTimers()
})

it.each([
  ['/templates/image--neutral?storeId=1&flow=f', false],
  ['/create/upload', false],
  ['/devices/3?view=tasks', true],
  [null, false],
])('lets a task step back to %s: %s', (previous, may) => {
  expect(isOutsideFlow(previous, 'f')).toBe(may)
})
