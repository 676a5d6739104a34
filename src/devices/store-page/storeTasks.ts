import type { Device } from '@/core/api/devices'
import { countUpcomingSchedules } from '@/playback/schedule/playing'
import type { DeviceSchedules } from '../deviceSchedules'
import { storeTaskViewFromOverview, storeTaskViewFromSchedules, type StoreTaskState } from './card/taskView'
import type { StoreOverviewState } from './useStoreScheduleOverview'

/** What the page knows of a store's displays and their tasks. */
export interface StoreReading {
  devices: readonly Device[]
  overview: StoreOverviewState
  /** Read only where the service has no overview. */
  schedules: DeviceSchedules
  /** Changes held for review, by display; null while nobody could count them. Needed without an overview only. */
  activeReviews: ReadonlyMap<number, number> | null
  /** Whether it can be said which displays are online. */
  verified: boolean
  /** Read too long ago to say what plays. */
  isOutdated?: boolean
  now: Date
}

export function storeTaskStates(reading: StoreReading): ReadonlyMap<number, StoreTaskState> {
  return new Map(reading.devices.map((device) => [device.id, taskState(reading, device)]))
}

function taskState(
  { overview, schedules, verified, isOutdated, now }: StoreReading,
  { id, status }: Device,
): StoreTaskState {
  // What a display reported before it went offline is not on its screen for certain.
  const live = !isOutdated && !(verified && status === 'offline')
  if (overview.unsupported) {
    const tasks = schedules.get(id)
    if (tasks?.failed) return { state: 'failed' }
    if (!tasks?.loaded) return { state: 'loading' }
    return { state: 'ready', view: storeTaskViewFromSchedules(tasks.list, now, { live }) }
  }
  if (overview.failed) return { state: 'failed' }
  if (!overview.loaded) return { state: 'loading' }
  const entry = overview.devices.get(id)
  if (!entry && overview.truncated) return { state: 'failed' }
  return { state: 'ready', view: storeTaskViewFromOverview(entry?.representative, { live }) }
}

/** How many tasks and reviews are still to come in the whole store; null when that cannot be said. */
export function pendingInStore(reading: StoreReading): number | null {
  const { devices, overview } = reading
  if (!overview.unsupported && (!overview.loaded || overview.failed || overview.truncated)) return null
  let sum = 0
  for (const { id } of devices) {
    const count = overview.unsupported
      ? pendingOnDisplay(reading, id)
      : overview.devices.get(id)?.pendingCount
    if (typeof count !== 'number') return null
    sum += count
  }
  return overview.unsupported && !reading.activeReviews ? null : sum
}

function pendingOnDisplay({ schedules, activeReviews, now }: StoreReading, id: number): number | null {
  const tasks = schedules.get(id)
  if (!tasks?.loaded || tasks.failed) return null
  return countUpcomingSchedules(tasks.list, now) + (activeReviews?.get(id) ?? 0)
}
