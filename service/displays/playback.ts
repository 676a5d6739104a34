import type { Ad as ListedAd } from '@/core/api/adRecord'
import type { DeviceScheduleSummary } from '@/tasks/api'
import type { Delivery } from '@/tasks/delivery/delivery'
import type { Schedule } from '@/tasks/schedule/schedule'
import { adOf } from '../ads/ads'
import { DAY, HOUR, isoTime, MINUTE, SECOND } from '../core/time'
import { now, type World } from '../core/world'
import type { Display, PlaybackTask } from './records'

const PICTURE_SECONDS = 10
export const HEARTBEAT = 30 * SECOND
/** The app shows this end as "until stopped". */
const OPEN_END = '2099-12-31T00:00:00.000Z'
const TIMEZONE = { serverTimezone: 'Asia/Hong_Kong', utcOffsetMinutes: 480 } as const

/** When a display lost its connection. Never more than a day ago: however old the world is, somebody looks after it. */
export function offlineSince(world: World, { offlineSince: since }: Display): number | null {
  return since === null ? null : since + Math.floor((now(world) - since) / DAY) * DAY
}

/** The tasks of a display that run or will run, with the times that hold now. */
function tasksOf(world: World, display: Display): PlaybackTask[] {
  const time = now(world)
  return world.state.playbackTasks
    .filter(({ displayId }) => displayId === display.id)
    .map((task) => {
      if (!task.isDaily || task.endTime === null || task.endTime > time) return task
      const later = Math.ceil((time - task.endTime + 1) / DAY) * DAY
      return { ...task, startTime: task.startTime + later, endTime: task.endTime + later }
    })
    .filter(({ endTime }) => endTime === null || endTime > time)
    .sort((a, b) => b.priority - a.priority || a.startTime - b.startTime)
}

/** What the display reported about a task until it last had a connection. */
function stagesOf({ acceptedAt, startTime }: PlaybackTask, until: number) {
  const dispatchedAt = Math.max(acceptedAt, startTime - HOUR)
  const verified = dispatchedAt + 9 * SECOND
  const applied = Math.max(verified + 2 * SECOND, startTime + SECOND)
  const reports = [
    { type: 'received', at: dispatchedAt + 2 * SECOND },
    { type: 'preparing', at: dispatchedAt + 4 * SECOND },
    { type: 'verified', at: verified },
    { type: 'applied', at: applied },
    { type: 'playing', at: applied + 3 * SECOND },
  ] as const
  return { dispatchedAt, reports: reports.filter(({ at }) => at <= until) }
}

/** What of a task was last on screen, and when. A work's pictures take turns. */
function lastPlayingOf(ad: ListedAd | undefined, startedAt: number, until: number) {
  const assets = ad?.assets ?? []
  const at = Math.max(startedAt, until - (until % HEARTBEAT))
  const index = Math.floor((at - startedAt) / (PICTURE_SECONDS * SECOND)) % Math.max(1, assets.length)
  return { at: isoTime(at), itemIndex: index + 1, assetId: assets[index]?.id }
}

function deliveryOf(
  world: World,
  display: Display,
  task: PlaybackTask,
  ad: ListedAd | undefined,
  current: PlaybackTask | undefined,
): Delivery {
  const time = now(world)
  const lostAt = offlineSince(world, display)
  const isOnline = lostAt === null
  const lastContact = lostAt ?? time
  const { dispatchedAt, reports } = stagesOf(task, lastContact)
  const report = (type: string) => reports.find((one) => one.type === type)
  const applied = report('applied')
  const started = report('playing')
  const isOverdue = !isOnline && !started && time > dispatchedAt + MINUTE
  const waiting = time < dispatchedAt ? 'pending_dispatch' : 'dispatching'
  // Another task gives way when the current one begins.
  const until = current && current !== task ? Math.min(lastContact, current.startTime) : lastContact
  const lastPlaying = started && lastPlayingOf(ad, started.at, until)
  return {
    state: started ? 'played' : isOverdue ? 'recovering' : waiting,
    reason: isOverdue ? 'device_offline' : undefined,
    deviceStages: 'reported',
    stage: reports.at(-1)?.type,
    stages: reports.map(({ type, at }) => ({ type, at: isoTime(at), recordedAt: isoTime(at + 400) })),
    playing: isOnline && task === current && started !== undefined,
    lastPlaying,
    lastPlaybackAt: lastPlaying?.at,
    versionPlaybackAt: lastPlaying?.at,
    acceptedAt: isoTime(task.acceptedAt),
    listedAt: isoTime(dispatchedAt),
    dispatchedAt: time >= dispatchedAt ? isoTime(dispatchedAt) : undefined,
    dispatchRecorded: true,
    taskVersion: 1,
    appliedVersion: applied ? 1 : 0,
    appliedAt: applied && isoTime(applied.at),
    lastEventAt: isoTime(reports.at(-1)?.at ?? task.acceptedAt),
    ended: false,
    stopPending: false,
    deviceOnline: isOnline,
  }
}

/** The tasks as the app lists them. The first that has begun is the one on screen. */
export function schedulesOf(world: World, display: Display): Schedule[] {
  const time = now(world)
  const tasks = tasksOf(world, display)
  const current = tasks.find(({ startTime }) => startTime <= time)
  return tasks.map((task, index) => {
    const work = world.state.ads.find(({ id }) => id === task.adId)
    const ad = work && adOf(world, work)
    return {
      id: task.id,
      status: task.startTime <= time ? 'active' : 'pending',
      ad,
      adName: ad?.name ?? '',
      deviceId: display.id,
      device: { name: display.name },
      startTime: isoTime(task.startTime),
      endTime: task.endTime === null ? OPEN_END : isoTime(task.endTime),
      priority: task.priority,
      temporary: false,
      dailyStartTime: '',
      dailyEndTime: '',
      loopMode: 'loop',
      playCount: 0,
      maxPlayCount: 0,
      playOrder: index + 1,
      duration: PICTURE_SECONDS,
      delivery: deliveryOf(world, display, task, ad, current),
    }
  })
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
