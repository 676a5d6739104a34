import { expect, it } from 'vitest'
import type { OverviewRepresentative } from '@/playback/schedule/scheduleOverview'
import { filterQuery, readFilter } from './overviewFilter'
import { representativeLine, representativeRoute } from './representative'

it.each([
  [
    { storeId: '12', deviceId: '21', status: 'empty' },
    { storeId: 12, deviceId: 21, status: 'empty' },
  ],
  [
    { storeId: '-12', deviceId: '2.5', status: 'running' },
    { storeId: 0, deviceId: 0, status: 'all' },
  ],
  [
    { storeId: 'all', deviceId: ['21', '22'] },
    { storeId: 0, deviceId: 0, status: 'all' },
  ],
])('reads the filter of the address %j', (query, filter) => {
  expect(readFilter(query)).toEqual(filter)
  expect(readFilter(JSON.parse(JSON.stringify(filterQuery(readFilter(query)))))).toEqual(filter)
})

const startTime = '2026-12-23T13:00:00Z'
const endTime = '2026-12-23T15:00:00Z'
const task = (more: Partial<OverviewRepresentative>): OverviewRepresentative => ({
  group: 'current',
  kind: 'task',
  scheduleId: 7,
  ...more,
})

it.each([
  [task({ startTime, endTime }), '12/23, 13:00–12/23, 15:00'],
  [task({ group: 'history', endReason: 'stopped', endedAt: endTime }), 'Stopped · 12/23, 15:00'],
  [task({ group: 'history', endReason: 'stopped' }), 'Stopped'],
  [task({ group: 'history', kind: 'review', reviewState: 'rejected' }), 'Ad publishing failed'],
  [task({ group: 'reviewing', kind: 'review' }), 'Starts once approved'],
  [task({ group: 'reviewing', kind: 'review', queue: true }), 'Starts after existing tasks once approved'],
])('says of %j: %s', (one, line) => {
  expect(representativeLine(one)).toBe(line)
})

it('leads to the task, or to the review that holds it', () => {
  const review = task({ kind: 'review', reviewId: 71 })
  expect(representativeRoute(21, review)).toEqual({ path: '/publish-reviews/71', query: { deviceId: '21' } })
  expect(representativeRoute(21, task({}))).toBe('/devices/21/tasks/7')
  expect(representativeRoute(21, task({ scheduleId: undefined }))).toBeNull()
})
