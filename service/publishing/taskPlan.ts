/*
 * Turns a wished start and duration into a span of time and works out how that span fits among the
 * tasks a display already has. The request's timing goes through spanOf first; planOf then gathers
 * the tasks in the way, asks queuedSpan for the first free time and builds the modes that can be
 * chosen. The plan carries a token made from the display's store and tasks, which a later
 * submission has to match. The functions share no state of their own: what they know comes from
 * the world and the span handed to them, so a plan can be worked out again at any time.
 */
import { createHash } from 'node:crypto'
import type { Hono } from 'hono'
import type { TimingBody } from '@/tasks/form/timing'
import type { OfferedMode, TaskPlan } from '@/tasks/impact/plans'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { own } from '../core/owner'
import { DAY, isoTime, MINUTE, momentIn } from '../core/time'
import { now, type World } from '../core/world'
import { endText, tasksOf, workOf } from '../displays/playback'
import type { Display, PlaybackTask } from '../displays/records'
import { needsReview } from '../reviews/reviews'
import { timing } from './taskChecks'

/** When a task plays. Without an end it plays until somebody stops it. */
export interface Span {
  start: number
  /**
   * The end itself is not part of the span: a task that starts at this very moment does not
   * collide.
   */
  end: number | null
}

/**
 * Limits three things: how far ahead a start may lie, how long a task may last, and how far a
 * queue may push it.
 */
const YEAR = 365 * DAY

const refuseStart = () => refuse(400, 'invalidRequest', { field: 'startTime', errorCode: 'start_invalid' })

/** A start is a text of the phone's own clock. */
export function spanOf(c: Call, { startTime, durationMinutes }: TimingBody): Span {
  const time = now(c.get('world'))
  const zone = c.req.header('X-Timezone') ?? refuse(400, 'invalidRequest', { field: 'X-Timezone' })
  const start = startTime === undefined ? time : momentIn(zone, startTime)
  // Written as a negation so that a start that is NaN is refused too; start > limit would be false
  // for it and let it pass.
  if (!(start <= time + YEAR + DAY)) refuseStart()
  if (durationMinutes === undefined) return { start, end: null }
  // Both bounds are allowed: 1 minute and 525600 minutes (365 days of 1440) pass, 0 and 525601 do
  // not.
  if (durationMinutes < 1 || durationMinutes * MINUTE > YEAR) {
    refuse(400, 'invalidRequest', { field: 'durationMinutes', errorCode: 'duration_invalid' })
  }
  const end = start + durationMinutes * MINUTE
  // A start in the past is accepted while some of the task is left. One that began 10 minutes ago
  // and lasts 30 still has 20 to go; if it lasts 10, its end is now and it is refused.
  if (end <= time) refuseStart()
  return { start, end }
}

/** The earliest first. */
export function tasksInTheWay(world: World, display: Display, { start, end }: Span): PlaybackTask[] {
  // A span that began in the past is looked at from now on. For a span from 10:00 to 11:00 a task
  // that starts at 10:59 is in the way and one that starts at 11:00 is not; without an end, no
  // later start is filtered out.
  return tasksOf(world, display.id, Math.max(start, now(world)))
    .filter(({ startTime }) => end === null || startTime < end)
    .sort((a, b) => a.startTime - b.startTime)
}

/** The first time at which a task would have the display to itself, or why there is none. */
export function queuedSpan(
  world: World,
  display: Display,
  wanted: Span,
): Span | 'queue_open_ended' | 'queue_too_late' {
  const latest = now(world) + YEAR
  // Each round moves the span behind the latest end it ran into and looks again, as the new place
  // may be taken too. Wanted 10:00 to 11:00, with tasks at 10:30 to 11:30 and 11:45 to 12:15: the
  // first round gives 11:30 to 12:30, the second 12:15 to 13:15, which is free.
  let span = wanted
  while (span.start <= latest) {
    // A task without an end counts as endless, so a single one in the way rules the queue out.
    const ends = tasksInTheWay(world, display, span).map(({ endTime }) => endTime ?? Infinity)
    if (!ends.length) return span
    const start = Math.max(...ends)
    if (start === Infinity) return 'queue_open_ended'
    span = { start, end: wanted.end === null ? null : start + wanted.end - wanted.start }
  }
  return 'queue_too_late'
}

/** Another token means that the display or its tasks are others than planned. Time that passes changes nothing. */
export function tokenOf({ state }: World, display: Display): string {
  // The tasks stay in the order of the state, and that order is part of the token. A change to a
  // field that is not listed, such as acceptedAt, leaves the token as it is.
  const tasks = state.playbackTasks
    .filter(({ displayId }) => displayId === display.id)
    .map((task) => [
      ...[task.id, task.adId, task.startTime, task.endTime, task.dailyUntil, task.endedAt, task.isTemporary],
    ])
  // JSON writes undefined inside an array as null, so a missing dailyUntil and a null one give the
  // same token.
  return createHash('sha256')
    .update(JSON.stringify([display.storeId, tasks]))
    .digest('hex')
    .slice(0, 32)
}

export function planOf(world: World, display: Display, span: Span): TaskPlan {
  const { start, end } = span
  const inTheWay = tasksInTheWay(world, display, span)
  const queued = queuedSpan(world, display, span)
  const nameOf = (task: PlaybackTask) => workOf(world, task)?.name ?? ''
  // A reason switches the mode off and is shown with it; false leaves it on.
  const mode = (value: string, reason: string | false): OfferedMode =>
    reason ? { value, enabled: false, reason } : { value, enabled: true }
  const overlapsInsert = inTheWay.some(({ isTemporary }) => isTemporary) && 'temporary_overlap'
  // The task that covers the moment at which this one ends. One that starts exactly then counts
  // here, although it is no conflict. An open-ended span has nothing to resume.
  const next =
    end === null ? undefined : tasksOf(world, display.id, end).find((task) => task.startTime <= end)
  const token = tokenOf(world, display)
  // Modes are offered only when something is in the way, and replace is then open whatever the
  // conflicts are. When no queue time exists, both queue times are empty texts and the reason
  // stands at the queue mode.
  return {
    token,
    previewVersion: token.slice(0, 8),
    deviceId: display.id,
    conflicts: inTheWay.map((task) => ({
      scheduleId: task.id,
      adName: nameOf(task),
      startTime: isoTime(task.startTime),
      endTime: endText(task.endTime),
      running: task.startTime <= now(world),
      temporary: task.isTemporary ?? false,
    })),
    startAt: isoTime(start),
    endAt: endText(end),
    queueStartAt: typeof queued === 'string' ? '' : isoTime(queued.start),
    queueEndAt: typeof queued === 'string' ? '' : endText(queued.end),
    unaffectedCount: tasksOf(world, display.id).length - inTheWay.length,
    resume: next ? { adName: nameOf(next) } : null,
    modes: inTheWay.length
      ? [
          mode('temporary', end === null ? 'temporary_needs_end' : overlapsInsert),
          mode('queue', typeof queued === 'string' && queued),
          mode('replace', false),
        ]
      : [],
    review: { required: needsReview(world) },
  }
}

export function taskPlanRoutes(api: Hono<ServiceEnv>): void {
  api.post('/devices/:id{[0-9]+}/task-plan', async (c) => {
    const world = c.get('world')
    const body = (await readBody(c)).as<TimingBody>(timing)
    const display = own(c, world.state.displays, c.req.param('id'))
    return done(c, planOf(world, display, spanOf(c, body)))
  })
}
