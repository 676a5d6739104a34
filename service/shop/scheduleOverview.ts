import type { Hono } from 'hono'
import type {
  OverviewDevice,
  OverviewRepresentative,
  ScheduleOverview,
} from '@/playback/schedule/scheduleOverview'
import { done, type ServiceEnv } from '../core/answers'
import { mine } from '../core/owner'
import { readQuery } from '../core/query'
import { isoTime } from '../core/time'
import { now, type World } from '../core/world'
import { displayOf } from '../displays/displays'
import {
  beginsItem,
  deliveryOf,
  endedTasksOf,
  endText,
  tasksOf,
  TIMEZONE,
  workOf,
} from '../displays/playback'
import type { Display, PlaybackTask } from '../displays/records'
import type { PublishReview } from '../reviews/records'
import { reviewOf, SETTLED } from '../reviews/reviews'

const MOST_LISTED = 200

function standsFor(
  world: World,
  display: Display,
  task: PlaybackTask,
  group: OverviewRepresentative['group'],
): OverviewRepresentative {
  const work = workOf(world, task)
  const assets = work?.assets ?? []
  const media = assets.filter((_, place) => beginsItem(assets, place)).map(({ type, url }) => ({ type, url }))
  const delivery = deliveryOf(world, display, task)
  return {
    group,
    kind: 'task',
    scheduleId: task.id,
    name: work?.name ?? task.name,
    startTime: isoTime(task.startTime),
    endTime: endText(task.endTime),
    endReason: delivery.endReason,
    endedAt: delivery.endedAt,
    media,
    mediaCount: media.length,
    delivery,
  }
}

function reviewStandsFor(
  world: World,
  review: PublishReview,
  group: OverviewRepresentative['group'],
): OverviewRepresentative {
  const { id, name, items, state, timing, updatedAt } = reviewOf(world, review)
  const start = review.held && 'start' in review.held ? review.held.start : null
  return {
    group,
    kind: 'review',
    reviewId: id,
    name,
    startTime: start === null ? undefined : isoTime(start),
    queue: timing.queue,
    reviewState: state,
    endedAt: group === 'history' ? updatedAt : undefined,
    media: items.map(({ type, url }) => ({ type, url })),
    mediaCount: items.length,
  }
}

/** What is over: the task that ended last, or a review that was turned down after it. */
function historyOf(
  world: World,
  display: Display,
  turnedDown: readonly PublishReview[],
): OverviewRepresentative | undefined {
  const ended = endedTasksOf(world, display).map((task) => standsFor(world, display, task, 'history'))
  const reviews = turnedDown.map((review) => reviewStandsFor(world, review, 'history'))
  return [...ended, ...reviews].sort((a, b) => (b.endedAt ?? '').localeCompare(a.endedAt ?? ''))[0]
}

/** What plays, else what comes, else what is being reviewed, else what was. */
function overviewOf(world: World, display: Display): OverviewDevice {
  const { id, name, uniqueCode, status, orientation, screenResolution } = displayOf(world, display)
  const store = world.state.stores.find((one) => one.id === display.storeId)
  const tasks = tasksOf(world, id)
  const current = tasks.find(({ startTime }) => startTime <= now(world))
  const upcoming = tasks
    .filter(({ startTime }) => startTime > now(world))
    .sort((a, b) => a.startTime - b.startTime)
  const reviews = world.state.publishReviews
    .filter(({ accountId, displayIds }) => accountId === display.accountId && displayIds.includes(id))
    .map((review) => ({ review, state: reviewOf(world, review).state }))
  const open = reviews.filter(({ state }) => !SETTLED.includes(state))
  const waiting = open.find(({ state }) => state !== 'rejected')?.review
  const turnedDown = reviews.filter(({ state }) => state === 'rejected' || state === 'deleted')

  const representative =
    (current && standsFor(world, display, current, 'current')) ??
    (upcoming[0] && standsFor(world, display, upcoming[0], 'upcoming')) ??
    (waiting && reviewStandsFor(world, waiting, 'reviewing')) ??
    historyOf(
      world,
      display,
      turnedDown.map(({ review }) => review),
    )
  const isOver = representative?.group === 'history'
  return {
    id,
    name,
    uniqueCode,
    status,
    orientation,
    screenResolution,
    storeId: store?.id ?? 0,
    storeName: store?.name ?? '',
    category: isOver ? 'history' : representative ? 'scheduled' : 'empty',
    representative,
    pendingCount: upcoming.length + open.length,
  }
}

export function scheduleOverviewRoutes(api: Hono<ServiceEnv>): void {
  api.get('/schedule-overview', (c) => {
    const world = c.get('world')
    readQuery(c, {})
    const displays = mine(c, world.state.displays)
    const overview: ScheduleOverview = {
      devices: displays.slice(0, MOST_LISTED).map((display) => overviewOf(world, display)),
      truncated: displays.length > MOST_LISTED,
      limit: MOST_LISTED,
      utcOffsetMinutes: TIMEZONE.utcOffsetMinutes,
    }
    return done(c, overview)
  })
}
