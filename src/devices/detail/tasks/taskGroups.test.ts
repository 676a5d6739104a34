import { expect, it } from 'vitest'
import type { PublishReview } from '@/playback/reviews/publishReview'
import type { Schedule } from '@/playback/schedule/schedule'
import { taskGroups, type KnownTasks } from './taskGroups'
import { mediaSummaryText, taskRowTexts } from './taskRow'

const NOW = Date.parse('2026-03-10T12:00:00Z')
const task = (id: number, changes: Partial<Schedule> = {}): Schedule => ({
  id,
  status: 'pending',
  startTime: '2026-03-10T10:00:00Z',
  endTime: '2099-12-31T00:00:00Z',
  ...changes,
})
const review = (id: number, updatedAt = '') => ({ id, updatedAt }) as PublishReview
const nothing: KnownTasks = { schedules: [], activeReviews: [], endedTasks: [], settledReviews: [] }
const keys = (known: Partial<KnownTasks>) => {
  const { running, upcoming, history } = taskGroups({ ...nothing, ...known }, NOW)
  return [running, upcoming, history].map((items) => items.map(({ key }) => key).join(' '))
}

it('lists what runs in playing order, and reviews before what comes', () => {
  const later = '2026-03-11T10:00:00Z'
  const schedules = [
    task(1, { playOrder: 2 }),
    task(2, { playOrder: 1, startTime: later }),
    task(3, { playOrder: 1, startTime: later, status: 'active' }),
    task(4, { playOrder: 1 }),
  ]
  expect(keys({ schedules, activeReviews: [review(9)] })).toEqual([
    'task-4 task-3 task-1',
    'review-9 task-2',
    '',
  ])
})

it('merges what was by its time, the task first at the same one', () => {
  const endedTasks = ['09:00', '08:00', '06:00'].map((time, id) =>
    task(id, { endedAt: `2026-03-10T${time}:00Z` }),
  )
  const settledReviews = [review(7, '2026-03-10T08:00:00Z'), review(8, '2026-03-10T07:00:00Z')]
  expect(keys({ endedTasks, settledReviews })[2]).toBe('task-0 task-1 review-7 review-8 task-2')
})

type Medium = [type: 'image' | 'video', duration?: number]
const playing = (...media: Medium[]) =>
  ({
    id: 1,
    name: '',
    assets: media.map(([type, duration], id) => ({ id, adId: 1, type, duration, url: 'u' })),
  }) satisfies Schedule['ad']

it.each<[Partial<Schedule>, string]>([
  [{ ad: playing(['image', 5], ['image', 700]) }, 'Image · 5–600s each'],
  [{ ad: playing(['image'], ['image', 15]), duration: 15 }, 'Image · 15s each'],
  [{ ad: playing(['video'], ['image'], ['video']) }, 'Images: 1 · Videos: 2'],
  [{ ad: playing(['video']), dailyStartTime: '08:00:00' }, 'Video · plays to the end · 08:00:00–23:59:59'],
  [{ ad: null }, 'Image · 10s each'],
])('tells what a task plays: %j', (changes, text) => {
  expect(mediaSummaryText(task(1, changes)).replace(/[\u2066\u2069]/g, '')).toBe(text)
})

it('marks a timed insert until it is over', () => {
  const item = { key: '', kind: 'task', task: task(1, { temporary: true }) } as const
  const badges = (['upcoming', 'history'] as const).map((group) => taskRowTexts(item, group).badges)
  expect(badges.map((list) => list.map(({ label }) => label))).toEqual([
    ['Upcoming', 'Inserted'],
    ['History'],
  ])
})
