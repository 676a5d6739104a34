import type { LocationQuery, LocationQueryRaw } from 'vue-router'
import { isSameQuery } from '@/core/navigation/isSameQuery'
import type { DeviceFilter } from '../list/useDeviceFilters'

export const STORE_TABS = ['info', 'devices'] as const
export type StoreTab = (typeof STORE_TABS)[number]

export interface StorePageView {
  tab: StoreTab
  filter: DeviceFilter
  search: string
}

export function readManageQuery(query: LocationQuery): StorePageView {
  const value = (key: string) => [query[key]].flat()[0] ?? ''
  const filter = value('filter')
  return {
    tab: value('tab') === 'info' ? 'info' : 'devices',
    filter: filter === 'online' || filter === 'offline' ? filter : 'all',
    search: value('q'),
  }
}

/** The address of what the page shows, or null when it stands there already. */
export function writeManageQuery(query: LocationQuery, view: StorePageView): LocationQueryRaw | null {
  const { tab: _, filter: __, q: ___, ...written } = query as LocationQueryRaw
  if (view.tab === 'info') written.tab = view.tab
  if (view.filter !== 'all') written.filter = view.filter
  if (view.search.trim()) written.q = view.search
  return isSameQuery(written, query) ? null : written
}
