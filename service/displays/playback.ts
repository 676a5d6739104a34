import { adOf } from '../ads/ads'
import type { Display, PlaybackTask } from './records'
import { now, type World } from '../core/world'

const SECOND = 1000
const HOUR = 3600 * SECOND
const DAY = 24 * HOUR
export const HEARTBEAT = 30 * SECOND
/** The app shows this end as "until stopped". */
const OPEN_END = '2099-12-31T00:00:00.000Z'
const TIMEZONE = { serverTimezone: 'Asia/Hong_Kong', utcOffsetMinutes: 480 } as const

const isoTime = (time: number) => new Date(time).toISOString()

/** The tasks of a display that run or will run, with the times that hold now. */
export function tasksOf(world: World, display: Display): PlaybackTask[] {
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

function deliveryOf(world: World, display: Display, task: PlaybackTask, isCurrent: boolean) {
  const time = now(world)
  const isOnline = display.offlineSince === null
  const lastContact = display.offlineSince ?? time
  const { dispatchedAt, reports } = stagesOf(task, lastContact)
  const report = (type: string) => reports.find((one) => one.type === type)
  const started = report('playing')
  const isOverdue = !isOnline && !started && time > dispatchedAt + 60 * SECOND
  const state = started
    ? 'played'
    : isOverdue
      ? 'recovering'
      : time < dispatchedAt
        ? 'pending_dispatch'
        : 'dispatching'
  const lastPlaybackAt = started && isoTime(Math.max(started.at, lastContact - (lastContact % HEARTBEAT)))
  const ad = world.state.ads.find(({ id }) => id === task.adId)
  return {
    state,
    reason: isOverdue ? 'device_offline' : undefined,
    deviceStages: 'reported',
    stage: reports.at(-1)?.type,
    stages: reports.map(({ type, at }) => ({ type, at: isoTime(at), recordedAt: isoTime(at + 400) })),
    playing: isOnline && isCurrent && started !== undefined,
    lastPlaying: lastPlaybackAt && {
      at: lastPlaybackAt,
      itemIndex: 1,
      assetId: ad && adOf(world, ad).assets[0]?.id,
    },
    lastPlaybackAt,
    versionPlaybackAt: lastPlaybackAt,
    acceptedAt: isoTime(task.acceptedAt),
    listedAt: isoTime(dispatchedAt),
    dispatchedAt: time >= dispatchedAt ? isoTime(dispatchedAt) : undefined,
    dispatchRecorded: true,
    taskVersion: 1,
    appliedVersion: report('applied') ? 1 : 0,
    appliedAt: report('applied') && isoTime(report('applied')?.at ?? 0),
    lastEventAt: isoTime(reports.at(-1)?.at ?? task.acceptedAt),
    ended: false,
    stopPending: false,
    deviceOnline: isOnline,
  }
}

/** The tasks as the app lists them. The first that has begun is the one on screen. */
export function schedulesOf(world: World, display: Display) {
  const time = now(world)
  const tasks = tasksOf(world, display)
  const current = tasks.find(({ startTime }) => startTime <= time)
  return tasks.map((task, index) => {
    const ad = world.state.ads.find(({ id }) => id === task.adId)
    return {
      id: task.id,
      status: task.startTime <= time ? 'active' : 'pending',
      ad: ad && adOf(world, ad),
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
      duration: 10,
      delivery: deliveryOf(world, display, task, task === current),
    }
  })
}

export function summaryOf(world: World, display: Display) {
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
