import { expect, it } from 'vitest'
import type { Device } from '@/core/api/devices'
import type { Schedule } from '@/playback/schedule/schedule'
import type { OverviewRepresentative } from '@/playback/schedule/scheduleOverview'
import { storeTaskViewFromOverview } from './card/taskView'
import { pendingInStore, storeTaskStates, type StoreReading } from './storeTasks'
import type { StoreOverviewEntry, StoreOverviewState } from './useStoreScheduleOverview'

const now = new Date('2026-12-23T12:00')
const at = (time: string) => new Date(`2026-12-23T${time}`).toISOString()
const media = (...urls: string[]) => urls.map((url) => ({ type: 'image', url }))

it.each<[string, Partial<OverviewRepresentative>, object]>([
  [
    'a task that runs until somebody stops it',
    { group: 'current', startTime: at('09:00'), endTime: '2099-12-31T00:00:00Z' },
    { kind: 'current', time: 'Starts 12/23, 09:00 · no end time', badge: { label: 'Running' } },
  ],
  [
    'a task that comes',
    { group: 'upcoming', startTime: at('15:00') },
    { kind: 'pending', time: 'Starts 12/23, 15:00', badge: { label: 'Upcoming' } },
  ],
  [
    'a review that waits for other tasks',
    { group: 'reviewing', kind: 'review', reviewId: 7, queue: true },
    {
      kind: 'reviewing',
      reviewId: 7,
      scheduleId: undefined,

      time: 'Starts after existing tasks once approved',
      badge: { label: 'In review', tone: 'warning' },
    },
  ],
  [
    'a review that was turned down',
    { group: 'history', kind: 'review', reviewState: 'rejected', endedAt: at('08:00') },
    { kind: 'history', badge: { tone: 'danger' }, time: 'Ended 12/23, 08:00' },
  ],
  [
    'a task that was stopped',
    { group: 'history', endReason: 'stopped' },
    { badge: { label: 'Stopped', tone: 'neutral' }, time: '' },
  ],
  [
    'more media than there is room for',
    { media: media('', 'b.png', 'c.png', 'd.png', 'e.png'), mediaCount: 5 },
    { media: media('b.png', 'c.png'), total: 5 },
  ],
])('tells of %s', (_, given, told) => {
  const task = { group: 'current', kind: 'task', scheduleId: 3, ...given }
  expect(storeTaskViewFromOverview(task)).toMatchObject(told)
})

const display = (id: number, status = 'online') =>
  ({ id, status, name: '', uniqueCode: `SV-${id}` }) as Device
const overviewOf = (
  entries: [number, StoreOverviewEntry][],
  given: Partial<StoreOverviewState> = {},
): StoreOverviewState => ({
  unsupported: false,
  loaded: true,
  failed: false,
  truncated: false,
  devices: new Map(entries),
  ...given,
})
const task = (given: Partial<Schedule> = {}): Schedule => ({
  id: 1,
  status: 'active',
  startTime: at('09:00'),
  endTime: at('18:00'),
  ad: { name: 'Lunch', coverUrl: 'lunch.png' } as Schedule['ad'],
  ...given,
})
const read = (...list: Schedule[]) => ({ list, loaded: true, failed: false })

function reading(given: Partial<StoreReading>): StoreReading {
  return {
    devices: [display(1), display(2)],
    overview: overviewOf([]),
    schedules: new Map(),
    activeReviews: null,
    verified: true,
    now,
    ...given,
  }
}
const told = (given: StoreReading) =>
  [...storeTaskStates(given).values()].map(({ state, view }) => view?.name ?? state)

const lunch: StoreOverviewEntry = {
  pendingCount: 2,
  representative: { group: 'current', kind: 'task', name: 'Lunch' },
}
const older = overviewOf([], { unsupported: true, loaded: false })

it.each<[string, Partial<StoreReading>, string[], number | null]>([
  [
    'has arrived',
    {
      overview: overviewOf([
        [1, lunch],
        [2, { pendingCount: 1 }],
      ]),
    },
    ['Lunch', 'ready'],
    3,
  ],
  [
    'does not count what is pending',
    {
      overview: overviewOf([
        [1, lunch],
        [2, {}],
      ]),
    },
    ['Lunch', 'ready'],
    null,
  ],
  ['was cut', { overview: overviewOf([[1, lunch]], { truncated: true }) }, ['Lunch', 'failed'], null],
  ['failed', { overview: overviewOf([[1, lunch]], { failed: true }) }, ['failed', 'failed'], null],
  ['is on its way', { overview: overviewOf([], { loaded: false }) }, ['loading', 'loading'], null],
  [
    'is unknown to the service, and the tasks tell instead',
    {
      overview: older,
      schedules: new Map([
        [1, read(task(), task({ id: 2, status: 'pending', startTime: at('15:00') }))],
        [2, read()],
      ]),
      activeReviews: new Map([[2, 1]]),
    },
    ['Lunch', 'ready'],
    2,
  ],
  [
    'is unknown to the service, and a display’s tasks could not be read',
    {
      overview: older,
      schedules: new Map([[1, { ...read(), failed: true }]]),
      activeReviews: new Map(),
    },
    ['failed', 'loading'],
    null,
  ],
  ['is unknown, and nobody could count the reviews', { overview: older, devices: [] }, [], null],
])('says what displays play and how much is pending when the overview %s', (_, given, tasks, pending) => {
  expect(told(reading(given))).toEqual(tasks)
  expect(pendingInStore(reading(given))).toBe(pending)
})

it('believes what a display reported only until it is known to be offline', () => {
  const onScreen = task({ id: 2, status: 'pending', startTime: at('15:00'), delivery: { playing: true } })
  const kindFor = (status: string, verified: boolean) => {
    const given = {
      overview: older,
      devices: [display(1, status)],
      schedules: new Map([[1, read(onScreen)]]),
    }
    return storeTaskStates(reading({ ...given, verified })).get(1)?.view?.kind
  }
  expect([kindFor('online', true), kindFor('offline', false), kindFor('offline', true)]).toEqual([
    ...['current', 'current', 'pending'],
  ])
})
