import type { Ad } from '@/core/api/adRecord'
import type { Device } from '@/core/api/devices'
import { summarizeSchedules, type ScheduleSummary } from '@/playback/schedule/playing'
import type { Schedule } from '@/playback/schedule/schedule'
import type { DeviceScheduleState } from './deviceSchedules'

/** What the tab knows of a display at the end of its last refresh. */
export interface DisplayReading {
  device: Device
  schedule?: DeviceScheduleState
  /** The last read of the store or of its displays failed. */
  stale: boolean
  /** The phone has no network. */
  networkOffline?: boolean
  now: number
}

/** "network" and "unavailable" say why nobody knows; "unknown" is a status that this app has no word for. */
export type Connection = 'network' | 'unavailable' | 'online' | 'offline' | 'unknown'

export interface DisplayState {
  device: Device
  connection: Connection
  tasks: readonly Schedule[]
  /** How the last read of the tasks went. */
  tasksRead: 'loading' | 'done' | 'failed'
  summary: ScheduleSummary
  /** The task that the player reports on screen. */
  playing?: Schedule
  /** What plays, else what should, else what comes next. */
  ad?: Ad
  now: Date
}

export function readDisplay(reading: DisplayReading): DisplayState {
  const { device, schedule } = reading
  const now = new Date(reading.now)
  const tasks = schedule?.list ?? []
  const summary = summarizeSchedules(tasks, now)
  const playing = tasks.find(({ delivery }) => delivery?.playing && !delivery.ended)
  return {
    device,
    connection: connectionOf(reading),
    tasks,
    tasksRead: schedule?.failed ? 'failed' : schedule?.loaded ? 'done' : 'loading',
    summary,
    playing,
    ad: playing?.ad ?? summary.schedule?.ad ?? undefined,
    now,
  }
}

export function connectionOf({
  device,
  stale,
  networkOffline,
}: Pick<DisplayReading, 'device' | 'stale' | 'networkOffline'>): Connection {
  if (networkOffline) return 'network'
  if (stale) return 'unavailable'
  if (device.status === 'online') return 'online'
  return device.status === 'offline' ? 'offline' : 'unknown'
}

/** Nobody can say whether it is online. */
export function isUnverifiable({ connection }: DisplayState): boolean {
  return connection === 'network' || connection === 'unavailable'
}

/** What is known of its ads is from an earlier read. */
export function isLastRecord(state: DisplayState): boolean {
  return isUnverifiable(state) || state.tasksRead === 'failed'
}

/** Whether a display shows its ad now, should show it, or does not. */
export type PosterLight = 'on' | 'expected' | 'off'

export function posterLight(state: DisplayState): PosterLight {
  if (isSeenPlaying(state)) return 'on'
  const { connection, tasksRead, summary } = state
  return connection === 'online' && tasksRead === 'done' && summary.kind === 'current' ? 'expected' : 'off'
}

export function isSeenPlaying(state: DisplayState): boolean {
  return state.connection === 'online' && !!state.playing && !isLastRecord(state)
}
