/*
 * Pins how the task list of a display is read: whether content is still on its way, and which
 * report counts as the one on screen. Tasks are built by a small factory, and each case varies
 * only the delivery, since both functions decide by that.
 */
import { describe, expect, it } from 'vitest'
import type { Schedule } from '@/playback/schedule/schedule'
import { findPlayingSchedule, hasPendingDelivery } from './currentAd'

type Delivery = NonNullable<Schedule['delivery']>

const onScreen: Delivery = {
  deviceStages: 'reported',
  playing: true,
  lastPlaying: { at: '2026-03-10T12:00:00Z', assetId: 7 },
}
function task(id: number, delivery?: Delivery): Schedule {
  return {
    id,
    status: 'active',
    ad: { id, name: '', assets: [{ id: 7 }] } as unknown as Schedule['ad'],
    startTime: '',
    endTime: '',
    delivery,
  }
}

// An empty list gives false, as nothing can be on its way, while tasks that all lack a delivery
// give null for "unknown".
it.each([
  ['no task', [], false],
  ['tasks without a word on their delivery', [task(1)], null],
  ['one on its way', [task(1), task(2, { state: 'dispatching' })], true],
  ['one that recovers', [task(1, { state: 'recovering' })], true],
  ['one that ended on its way', [task(1, { state: 'dispatching', ended: true })], false],
  ['one that waits for its day', [task(1, { state: 'pending_dispatch' })], false],
])('knows from %s whether new content is coming', (_, schedules, pending) => {
  expect(hasPendingDelivery(schedules)).toBe(pending)
})

describe('what a display reports', () => {
  const at = (time: string, assetId = 7) => ({ ...onScreen, lastPlaying: { at: time, assetId } })

  it('is the newest report, and of equal ones the first', () => {
    // Task 1 is taken first, "soon" is no time and is skipped, task 3 is newer and replaces task
    // 1, and task 4 loses because an equal time does not replace.
    const list = [
      task(1, at('2026-03-10T11:59:00Z')),
      task(2, at('soon')),
      task(3, onScreen),
      task(4, onScreen),
    ]
    expect(findPlayingSchedule(list)).toMatchObject({ schedule: { id: 3 }, asset: { id: 7 } })
    // Asset 8 is not among the ad's assets, so the report stands without one. Had no report been
    // found, the result would be undefined and fail toBeNull.
    expect(findPlayingSchedule([task(5, at('2026-03-10T12:00:00Z', 8))])?.asset).toBeNull()
  })

  it.each([
    ['has ended', { ended: true }],
    ['gives way to an insert', { suspendedById: 4 }],
    ['is not on screen', { playing: false }],
    ['comes from a display without reports', { deviceStages: '' }],
  ])('counts no task that %s', (_, change) => {
    expect(findPlayingSchedule([task(1, { ...onScreen, ...change })])).toBeNull()
  })
})
