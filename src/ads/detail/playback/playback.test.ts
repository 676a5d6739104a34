import { expect, it } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import { formatDateTime } from '@/core/format/time'
import type { AdPlayback, AdPlaybackTask } from '../../adPlayback'
import { scheduleTexts, tasksRoute } from './adSchedules'
import { adBadge, adSummary, offlineScreens } from './adSummary'
import { adTaskTexts, withdrawableTasks } from './adTasks'

const OPEN = '2099-12-31T00:00:00Z'
const end = '2027-01-01T10:00:00Z'
const work = (changes: Partial<Ad> = {}): Ad => ({ id: 5, name: 'Lunch', status: 'published', ...changes })
const task = (changes: Partial<AdPlaybackTask> = {}): AdPlaybackTask => ({
  scheduleId: 41,
  deviceId: 21,
  deviceName: 'Window',
  storeName: 'Pier',
  placement: 'Door',
  taskName: 'Cold drinks',
  direct: true,
  started: true,
  adId: 5,
  onScreen: false,
  startTime: '2026-12-20T10:00:00Z',
  endTime: OPEN,
  delivery: { deviceOnline: true },
  ...changes,
})
const playing = (tasks: AdPlaybackTask[], changes: Partial<AdPlayback> = {}): Partial<Ad> => ({
  playback: {
    state: 'active',
    activeTasks: 1,
    deviceCount: 1,
    onScreen: true,
    primary: {},
    tasks,
    ...changes,
  },
})
const schedule = (deviceId: number, status = 'active', endTime = OPEN) => ({
  id: deviceId,
  deviceId,
  status,
  endTime,
  startTime: '',
  device: { name: 'Window', status: 'offline' },
})

const creation = { creation: { schemaVersion: 2 }, generated: { imageUrls: ['a.png'] } }
const upload = { creationUpload: { version: 2, media: { url: 'u.png' } } }
const played = task({ delivery: { state: 'played' } })
/** The display still shows what was there before. */
const replaced = {
  delivery: { state: 'played', deviceStages: 'reported', appliedVersion: 1, taskVersion: 2 },
}
const unused = { playback: { state: 'none' } }

it.each<[string, Partial<Ad>]>([
  ['AI is creating…', { ...playing([]), contentData: creation, latestGenStatus: 'processing' }],
  ['Generation failed', { contentData: creation, latestGenStatus: 'failed' }],
  ['Not scheduled', { contentData: creation, ...unused }],
  ['Not scheduled', { contentData: upload }],
  ['Playing', { contentData: creation, ...playing([]) }],
  ['Draft', { contentData: {}, ...unused }],
])('calls a draft "%s"', (label, changes) => {
  expect(adBadge(work({ status: 'draft', ...changes })).label).toBe(label)
})

it.each<[string, Partial<Ad>]>([
  ['On 1 screen', { schedules: [schedule(21), schedule(21, 'pending'), schedule(22, 'expired')] }],
  [
    `On 2 screens · until ${formatDateTime(end)}`,
    { schedules: [schedule(21, 'active', end), schedule(22, 'active', '')] },
  ],
  ['On 3 screens', { status: 'draft', ...playing([], { deviceCount: 3 }) }],
  ['On 1 screen', playing([played, task({ deviceId: 22 }), task({ deviceId: 23, ...replaced })])],
  [
    `Scheduled for 2 screens · until ${formatDateTime(end)}`,
    playing([task({ endTime: end }), task({ deviceId: 22, endTime: end, ...replaced })]),
  ],
  ['Scheduled for 1 screen', { schedules: [schedule(21, 'pending')] }],
  [
    'On 1 screen · 1 screen still uses an earlier version',
    playing([played, task({ deviceId: 22, adId: 4 })]),
  ],
  ['1 screen still uses an earlier version', playing([task({ endTime: end }), task({ adId: 4 })])],
  ['Published, but no screen picked yet', {}],
  [
    'Stopped',
    playing([], { state: 'ended', activeTasks: 0, deviceCount: 0, primary: { endReason: 'stopped' } }),
  ],
  ['Stopped', { status: 'offline', ...unused }],
  ['Not published yet', { status: 'rejected' }],
])('sums up "%s"', (summary, changes) => {
  expect(adSummary(work(changes))).toBe(summary)
})

it('counts each display once that cannot say what it shows', () => {
  const offline = { delivery: { deviceOnline: false } }
  const tasks = [task(), task({ deviceId: 22, ...offline }), task({ deviceId: 22, ...offline })]
  expect(offlineScreens(work(playing([...tasks, task({ deviceId: 23, delivery: { ended: true } })])))).toBe(1)
  expect(offlineScreens(work({ schedules: [schedule(21), schedule(21), schedule(22, 'expired')] }))).toBe(1)
})

const start = formatDateTime('2026-12-20T10:00:00Z')
it.each<[string, Partial<AdPlaybackTask>, string[]]>([
  [
    'on screen',
    { onScreen: true },
    [
      ...['Playing success', 'Pier · Door', 'Published from this ad'],
      `From ${start} · Until stopped or replaced by a later task`,
    ],
  ],
  [
    'of a display that is missing',
    { direct: false, adId: 4, placement: '', endTime: end, delivery: { state: 'recovering' } },
    [
      ...[
        'Awaiting recovery warning,Earlier version warning',
        'Pier · Placement not set',
        'Device task “Cold drinks”',
      ],
      `${start} – ${formatDateTime(end)}`,
    ],
  ],
  [
    'that was withdrawn',
    { adId: 4, startTime: '', endTime: '', delivery: { ended: true, endReason: 'cancelled' } },
    ['Withdrawn neutral', '', 'Published from this ad', '- – -'],
  ],
])('tells of a task %s', (_, changes, lines) => {
  const { badges, place, origin, time } = adTaskTexts(task(changes), 5)
  expect([badges.map(({ label, tone }) => `${label} ${tone}`).join(), place, origin, time]).toEqual(lines)
})

it('takes back only what was published from the work and has not begun', () => {
  const waiting = task({ scheduleId: 42, started: false })
  const tasks = [task(), waiting, task({ started: false, direct: false })]
  const ended = task({ started: false, delivery: { ended: true } })
  expect(withdrawableTasks(work(playing([...tasks, ended])))).toEqual([waiting])
})

it('shows a task that no summary tells of, and leads to where it can be stopped', () => {
  const { display, badges, time } = scheduleTexts(schedule(21, 'paused'))
  expect([display, ...badges.map(({ label }) => label), time]).toEqual([
    'Window',
    'Offline',
    'paused',
    '- ~ No end',
  ])
  const routes = [
    work({ storeId: 3, schedules: [schedule(21), schedule(22)] }),
    work({ schedules: [schedule(21), schedule(22)] }),
    work({ storeId: 3, schedules: [schedule(21, 'expired')] }),
  ].map(tasksRoute)
  expect(routes).toEqual(['/stores/3/manage', { path: '/devices/21', query: { view: 'tasks' } }, null])
})
