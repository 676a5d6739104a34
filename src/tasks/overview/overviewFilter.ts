import type { LocationQuery } from 'vue-router'
import { isId } from '@/core/records'
import type { OverviewDevice } from '@/playback/schedule/scheduleOverview'

export const STATUSES = ['all', 'scheduled', 'history', 'empty'] as const
export type ScheduleStatus = (typeof STATUSES)[number]

/** Which displays are listed. An id of 0 stands for all. */
export interface OverviewFilter {
  storeId: number
  deviceId: number
  status: ScheduleStatus
}

export function readFilter(query: LocationQuery): OverviewFilter {
  const idIn = (value: unknown) => (isId(Number(value)) ? Number(value) : 0)
  return {
    storeId: idIn(query.storeId),
    deviceId: idIn(query.deviceId),
    status: STATUSES.find((status) => status === query.status) ?? 'all',
  }
}

/** The same for the address, which says nothing of what is not narrowed. */
export function filterQuery({ storeId, deviceId, status }: OverviewFilter) {
  return {
    storeId: storeId || undefined,
    deviceId: deviceId || undefined,
    status: status === 'all' ? undefined : status,
  }
}

export const isOfStatus = ({ category }: OverviewDevice, status: ScheduleStatus) =>
  status === 'all' || category === status

/** The displays of the chosen store, those of them that are listed, and how many have each status. */
export function narrow(devices: readonly OverviewDevice[], { storeId, deviceId, status }: OverviewFilter) {
  const placed = devices.filter(
    (device) => (!storeId || device.storeId === storeId) && (!deviceId || device.id === deviceId),
  )
  const listed = placed.filter((device) => isOfStatus(device, status))
  const counts = STATUSES.map((one) => ({
    status: one,
    count: placed.filter((device) => isOfStatus(device, one)).length,
  }))
  return { placed, listed, counts }
}
