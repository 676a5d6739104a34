import type { Ad as ListedAd } from '@/core/api/adRecord'
import type { DeviceScheduleSummary } from '@/playback/api'
import type { Delivery } from '@/playback/delivery/delivery'
import type { Schedule } from '@/playback/schedule/schedule'
import { adOf } from '../ads/work'
import { DAY, HOUR, isoTime, MINUTE, SECOND } from '../core/time'
import { now, type World } from '../core/world'
import type { Display, PlaybackTask } from './records'

const PICTURE_SECONDS = 10
export const HEARTBEAT = 30 * SECOND
/** The app shows this end as "until stopped". */
const OPEN_END = '2099-12-31T00:00:00.000Z'
export const TIMEZONE = { serverTimezone: 'Asia/Hong_Kong', utcOffsetMinutes: 480 } as const

/** When a display lost its connection. Never more than a day ago: however old the world is, somebody looks after it. */
export function offlineSince(world: World, { offlineSince: since }: Display): number | null {
  return since === null ? null : since + Math.floor((now(world) - since) / DAY) * DAY
}

/** A daily task has the times of the first day on which it still plays after that moment, or of its last day. */
export function comingRound(task: PlaybackTask, time: number): PlaybackTask {
  const { isDaily, startTime, endTime, dailyUntil = Infinity } = task
  if (!isDaily || endTime === null) return task
  const coming = Math.ceil((time - endTime + 1) / DAY)
  const last = Math.ceil((dailyUntil - startTime) / DAY) - 1
  const later = Math.max(0, Math.min(coming, last)) * DAY
  return { ...task, startTime: startTime + later, endTime: Math.min(endTime + later, dailyUntil) }
}

/** With the times at which it plays now or next, or at which it played last. */
export function latestRound(world: World, task: PlaybackTask): PlaybackTask {
  const endedAt = endOf(world, task)
  return comingRound(task, endedAt === null ? now(world) : endedAt - 1)
}

/** The tasks of a display that run or will run after a moment. Of those that have begun, the first is on screen. */
export function tasksOf(world: World, displayId: number, after = now(world)): PlaybackTask[] {
  return world.state.playbackTasks
    .filter((task) => task.displayId === displayId && task.endedAt === undefined)
    .map((task) => comingRound(task, after))
    .filter(({ endTime }) => endTime === null || endTime > after)
    .sort(
      (a, b) =>
        // What a display could not take over is not on its screen.
        Number(a.failure !== undefined) - Number(b.failure !== undefined) ||
        Number(b.isTemporary ?? false) - Number(a.isTemporary ?? false) ||
        b.priority - a.priority ||
        a.startTime - b.startTime,
    )
}

function currentTask(world: World, displayId: number): PlaybackTask | undefined {
  return tasksOf(world, displayId).find(({ startTime }) => startTime <= now(world))
}

/** When a task was over, or null while it runs or will run. */
export function endOf(world: World, task: PlaybackTask): number | null {
  if (task.endedAt !== undefined) return task.endedAt
  const { endTime } = comingRound(task, now(world))
  return endTime !== null && endTime <= now(world) ? endTime : null
}

/** When a task will be over, or was, as far as that is known. */
export function finalEnd(task: PlaybackTask): number | null {
  const { endedAt, endTime, isDaily, dailyUntil } = task
  if (endedAt !== undefined) return endedAt
  if (!isDaily) return endTime
  return dailyUntil === undefined ? null : comingRound(task, dailyUntil).endTime
}

/** The work that a task plays, called like the task. */
export function workOf(world: World, { adId, name }: PlaybackTask): ListedAd | undefined {
  const work = world.state.ads.find(({ id }) => id === adId)
  const ad = work && adOf(world, work)
  return ad && { ...ad, name: name || ad.name }
}

/** What an account played on a display and is over, the newest first. */
export function endedTasksOf(world: World, { id, accountId }: Display): PlaybackTask[] {
  return world.state.playbackTasks
    .filter((task) => task.displayId === id && task.accountId === accountId)
    .flatMap((task) => {
      const endedAt = endOf(world, task)
      return endedAt === null ? [] : { task, endedAt }
    })
    .sort((a, b) => b.endedAt - a.endedAt)
    .map(({ task }) => latestRound(world, task))
}

export const endText = (endTime: number | null): string => (endTime === null ? OPEN_END : isoTime(endTime))

/** When a display with something to hear or to tell has a connection: at once, after its outage, or nobody knows when. */
function reachedAt(world: World, display: Display, time: number): number {
  const lostAt = offlineSince(world, display)
  if (lostAt !== null && time > lostAt) return Infinity
  return display.outages?.find(({ from, to }) => time > from && time < to)?.to ?? time
}

const attemptedAt = ({ acceptedAt, sentAgainAt = 0 }: PlaybackTask) => Math.max(acceptedAt, sentAgainAt)

/** What the display has reported about a task. Once it has the media it plays without a connection, and tells later. */
function stagesOf(world: World, display: Display, task: PlaybackTask, until: number) {
  const { startTime, failure } = task
  const reached = (time: number) => reachedAt(world, display, time)
  const dispatchedAt = Math.max(attemptedAt(task), startTime - HOUR)
  const received = reached(dispatchedAt + 2 * SECOND)
  const preparing = reached(received + 2 * SECOND)
  const verified = reached(preparing + 5 * SECOND)
  const applied = Math.max(verified + 2 * SECOND, startTime + SECOND)
  const outcome = failure
    ? [{ type: 'failed', at: verified, reason: failure }]
    : [
        { type: 'verified', at: verified },
        { type: 'applied', at: applied },
        { type: 'playing', at: applied + 3 * SECOND },
      ]
  const reports: { type: string; at: number; reason?: string }[] = [
    { type: 'received', at: received },
    { type: 'preparing', at: preparing },
    ...outcome,
  ]
  return {
    dispatchedAt,
    reports: reports
      .filter(({ at }) => at <= until)
      .map((one) => ({ ...one, recordedAt: reached(one.at) }))
      .filter(({ recordedAt }) => recordedAt <= now(world)),
  }
}

/** A film that stands several times in a row is one item, which plays that often. */
export function beginsItem(media: readonly { type: string; url: string }[], at: number): boolean {
  return media[at]?.type !== 'video' || media[at - 1]?.url !== media[at]?.url
}

/** What of a task was last on screen, and when. Its pictures and films take turns. */
function lastPlayingOf(
  { imageSeconds }: PlaybackTask,
  ad: ListedAd | undefined,
  startedAt: number,
  until: number,
) {
  const assets = ad?.assets ?? []
  const at = Math.max(startedAt, until - (until % HEARTBEAT))
  const ends: number[] = []
  for (const { duration } of assets) {
    ends.push((ends.at(-1) ?? 0) + (duration || imageSeconds || PICTURE_SECONDS) * SECOND)
  }
  const position = (at - startedAt) % (ends.at(-1) ?? 1)
  const index = Math.max(
    0,
    ends.findIndex((end) => position < end),
  )
  const itemIndex = assets.slice(0, index + 1).filter((_, place) => beginsItem(assets, place)).length
  return { at: isoTime(at), itemIndex, assetId: assets[index]?.id }
}

export function deliveryOf(
  world: World,
  display: Display,
  task: PlaybackTask,
  current = currentTask(world, display.id),
): Delivery {
  const time = now(world)
  const lostAt = offlineSince(world, display)
  const isOnline = lostAt === null
  const endedAt = endOf(world, task)
  const lastContact = Math.min(lostAt ?? time, endedAt ?? time)
  // A daily task was delivered before its first day.
  const firstRound = world.state.playbackTasks.find(({ id }) => id === task.id) ?? task
  const { dispatchedAt, reports } = stagesOf(world, display, firstRound, endedAt ?? time)
  const report = (type: string) => reports.find((one) => one.type === type)
  const applied = report('applied')
  const started = report('playing')
  const isOverdue = !isOnline && !started && endedAt === null && time > dispatchedAt + MINUTE
  const failure = endedAt === null ? report('failed')?.reason : undefined
  const isLate = isOverdue || failure !== undefined
  const waiting = time < dispatchedAt ? 'pending_dispatch' : 'dispatching'
  const isCurrent = task.id === current?.id
  const isBetweenDays = task.isDaily && task.startTime > time
  const lastRoundEnd = isBetweenDays && task.endTime !== null ? task.endTime - DAY : null
  // Another task gives way when the current one begins.
  const givesWayAt = lastRoundEnd ?? (!isCurrent && current ? current.startTime : time)
  const until = Math.min(lastContact, givesWayAt)
  const version = task.version ?? 1
  const versionPlaying = started && lastPlayingOf(task, workOf(world, task), started.at, until)
  // Until the display has taken over new content, it goes on with what it has.
  const playsEarlier = !started && version > 1 && isOnline && isCurrent && endedAt === null
  const lastPlaying = playsEarlier ? { at: isoTime(until - (until % HEARTBEAT)) } : versionPlaying
  // A display that was told to stop says so; without a connection it goes on with the task.
  const wasReceived = report('received') !== undefined || task.playedBefore !== undefined
  const stoppedAt =
    wasReceived && task.endedAt !== undefined && reachedAt(world, display, task.endedAt) + 3 * SECOND
  const isSuspended = !isCurrent && current?.isTemporary && task.startTime <= time && endedAt === null
  return {
    state: started ? 'played' : isLate ? 'recovering' : waiting,
    reason: failure ? 'device_failed' : isOverdue ? 'device_offline' : undefined,
    failureReason: failure,
    deviceStages: 'reported',
    stage: reports.at(-1)?.type,
    stages: reports.map(({ type, at, recordedAt, reason }) => ({
      type,
      at: isoTime(at),
      recordedAt: isoTime(recordedAt + 400),
      reason,
    })),
    playing: isOnline && isCurrent && lastPlaying !== undefined,
    lastPlaying,
    lastPlaybackAt:
      lastPlaying?.at ?? (task.playedBefore === undefined ? undefined : isoTime(task.playedBefore)),
    versionPlaybackAt: versionPlaying?.at,
    acceptedAt: isoTime(task.acceptedAt),
    listedAt: isoTime(dispatchedAt),
    dispatchedAt: time >= dispatchedAt ? isoTime(dispatchedAt) : undefined,
    dispatchRecorded: true,
    taskVersion: version,
    appliedVersion: applied ? version : version - 1,
    appliedAt: applied && isoTime(applied.at),
    lastEventAt: isoTime(reports.at(-1)?.at ?? attemptedAt(task)),
    ended: endedAt !== null,
    endReason: endedAt === null ? undefined : (task.endReason ?? 'expired'),
    endedAt: endedAt === null ? undefined : isoTime(endedAt),
    stopPending: stoppedAt !== false && stoppedAt > time,
    stopConfirmedAt:
      stoppedAt !== false && stoppedAt <= time && task.endReason === 'stopped'
        ? isoTime(stoppedAt)
        : undefined,
    suspendedById: isSuspended ? current.id : 0,
    retryable: isLate,
    attemptId: `${task.id}-${attemptedAt(task)}`,
    deviceOnline: isOnline,
  }
}

/** How many tasks a display without a connection has not been told to stop. */
export function owedStops(world: World, display: Display): number {
  if (display.offlineSince === null) return 0
  return endedTasksOf(world, display).filter((task) => deliveryOf(world, display, task).stopPending).length
}

/** A task as the app lists it. */
export function scheduleOf(
  world: World,
  display: Display,
  task: PlaybackTask,
  current = currentTask(world, display.id),
): Schedule {
  const ad = workOf(world, task)
  const hasBegun = task.startTime <= now(world)
  return {
    id: task.id,
    status: endOf(world, task) !== null ? 'ended' : hasBegun ? 'active' : 'pending',
    ad,
    adName: ad?.name ?? '',
    deviceId: display.id,
    device: { name: display.name },
    startTime: isoTime(task.startTime),
    endTime: endText(task.endTime),
    priority: task.priority,
    temporary: task.isTemporary ?? false,
    dailyStartTime: '',
    dailyEndTime: '',
    loopMode: 'loop',
    playCount: 0,
    maxPlayCount: 0,
    duration: task.imageSeconds ?? PICTURE_SECONDS,
    delivery: deliveryOf(world, display, task, current),
  }
}

/** What runs and will run on a display. The first that has begun is the one on screen. */
export function schedulesOf(world: World, display: Display): Schedule[] {
  const tasks = tasksOf(world, display.id)
  const current = currentTask(world, display.id)
  return tasks.map((task, index) => ({
    ...scheduleOf(world, display, task, current),
    playOrder: index + 1,
  }))
}

export function summaryOf(world: World, display: Display): DeviceScheduleSummary {
  const schedules = schedulesOf(world, display)
  const running = schedules.filter(({ status }) => status === 'active')
  const [next] = schedules
    .filter(({ status }) => status === 'pending')
    .sort((a, b) => a.startTime.localeCompare(b.startTime))
  const [current] = running
  return {
    kind: current ? 'current' : next ? 'next' : 'none',
    schedule: current ?? next ?? null,
    startsAt: current ? null : (next?.startTime ?? null),
    activeCount: running.length,
    ...TIMEZONE,
  }
}
