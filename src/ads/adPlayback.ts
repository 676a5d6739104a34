import type { Ad } from '@/core/api/adRecord'
import { path } from '@/core/http/path'
import { isId, isRecord, readAsIs, readEach } from '@/core/records'
import { playsEarlierVersion, readDelivery, type Delivery } from '@/playback/delivery/delivery'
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
  if (!read) return null
  const primary = readDelivery(read.primary)
  const onScreen = read.onScreen && !playsEarlierVersion(primary)
  return { ...read, primary, onScreen, tasks: readEach(read.tasks, readTask) }
}

function readTask(value: unknown): AdPlaybackTask | null {
  const task = readAsIs<AdPlaybackTask>(value)
  if (!task) return null
  const delivery = readDelivery(task.delivery)
  return { ...task, delivery, onScreen: task.onScreen && !playsEarlierVersion(delivery) }
}

/** The tasks that play a work now or later, in the order of the service. */
export function currentTasks(work: Pick<Ad, 'playback'>): AdPlaybackTask[] {
  return (adPlayback(work)?.tasks ?? []).filter(({ delivery }) => !delivery?.ended)
}

/** Those that play an earlier version: there, the shop shows something else than the work. */
export function outdatedTasks(work: Pick<Ad, 'id' | 'playback'>): AdPlaybackTask[] {
  return currentTasks(work).filter((task) => playsOtherVersion(task, work.id))
}

export function playsOtherVersion({ adId }: AdPlaybackTask, versionId: number): boolean {
  return isId(adId) && adId !== versionId
}

/** Where a version takes the place of what a task plays. */
export const replacementRoute = ({ deviceId, scheduleId }: AdPlaybackTask, versionId: number) => ({
  path: path`/devices/${deviceId}/tasks/${scheduleId}/media`,
  query: { replace: '1', adId: String(versionId) },
})

/** Of works without a summary alone: where there is one, it is right. */
export function adSchedules({ playback, schedules }: Pick<Ad, 'playback' | 'schedules'>): AdScheduleEntry[] {
  return isRecord(playback) ? [] : readEach(schedules, readAsIs<AdScheduleEntry>)
}
