import type { LocationQuery, LocationQueryRaw } from 'vue-router'
import { isSameQuery } from '@/core/navigation/isSameQuery'
import type { DeviceFilter } from './useDeviceFilters'

/** Things that an address asks for once; they leave it as soon as they are read. */
export const DEVICES_QUERY_ACTIONS = ['add', 'chooseStore', 'editStore', 'newStore'] as const
export type DevicesQueryAction = (typeof DEVICES_QUERY_ACTIONS)[number]

/** When an address asks for several, the first of these happens. */
const PRECEDENCE: readonly DevicesQueryAction[] = ['newStore', 'chooseStore', 'add', 'editStore']
const STATE_KEYS = ['store', 'storeId', 'q', 'filter']

export interface DevicesQuery {
  /** As written; it may name no store of this merchant. */
  storeId?: string
  search?: string
  filter?: Exclude<DeviceFilter, 'all'>
  action?: DevicesQueryAction
}

export function readDevicesQuery(query: LocationQuery): DevicesQuery {
  const value = (key: string) => [query[key]].flat()[0] ?? undefined
  const filter = value('filter')
  return {
    // Older links say "store".
    storeId: (value('storeId') ?? value('store')) || undefined,
    search: value('q'),
    filter: filter === 'online' || filter === 'offline' ? filter : undefined,
    action: PRECEDENCE.find((action) => value(action) === '1'),
  }
}

export interface DevicesView {
  storeId: number | null
  search: string
  filter: DeviceFilter
}

/** The address of what the tab shows, or null when it stands there already. */
export function writeDevicesQuery(query: LocationQuery, view: DevicesView): LocationQueryRaw | null {
  const ours: readonly string[] = [...DEVICES_QUERY_ACTIONS, ...STATE_KEYS]
  const written: LocationQueryRaw = Object.fromEntries(
    Object.entries(query).filter(([key]) => !ours.includes(key)),
  )
  // A store that was asked for and does not exist stays in the address.
  const storeId = view.storeId === null ? readDevicesQuery(query).storeId : String(view.storeId)
  if (storeId) written.storeId = storeId
  if (view.search.trim()) written.q = view.search
  if (view.filter !== 'all') written.filter = view.filter
  return isSameQuery(written, query) ? null : written
}
