import type { Ad } from '@/core/api/adRecord'
import { isRecord, readAsIs, readEach } from '@/core/records'
import type { Delivery } from '@/playback/delivery/delivery'
import type { Schedule } from '@/playback/schedule/schedule'

/** Where a work plays, as the service sums it up. */
export interface AdPlayback {
  /** "ended": the primary task is the one that ended last. */
  state: 'none' | 'active' | 'ended' | 'multiple'
  activeTasks: number
  deviceCount: number
  /** The primary task is. */
  onScreen: boolean
  primary?: Delivery | null
  /** Also those of earlier versions of the work. */
  tasks?: readonly AdPlaybackTask[]
}

export interface AdPlaybackTask {
  scheduleId: number
  deviceId: number
  deviceName: string
  storeName: string
  placement: string
  taskName: string
  /** It was published from the work; otherwise it is a task of the display that plays other works too. */
  direct: boolean
  /** It can be stopped, but no longer withdrawn. */
  started: boolean
  /** The version that it plays. */
  adId: number
  startTime: string
  endTime: string
  onScreen: boolean
  delivery?: Delivery | null
}

/** A task that uses a work, from a service that does not sum up. */
export type AdScheduleEntry = Omit<Schedule, 'device'> & {
  device?: { name: string; status: 'online' | (string & {}) } | null
}

export function adPlayback({ playback }: Pick<Ad, 'playback'>): AdPlayback | null {
  const read = readAsIs<AdPlayback>(playback)
  return read && { ...read, tasks: readEach(read.tasks, readAsIs<AdPlaybackTask>) }
}

/** Of works without a summary alone: where there is one, it is right. */
export function adSchedules({ playback, schedules }: Pick<Ad, 'playback' | 'schedules'>): AdScheduleEntry[] {
  return isRecord(playback) ? [] : readEach(schedules, readAsIs<AdScheduleEntry>)
}
