import type { LocationQuery, LocationQueryRaw } from 'vue-router'
import { isSameQuery } from '@/core/navigation/isSameQuery'
import { isId } from '@/core/records'

export const ASSET_TABS = ['ads', 'products', 'stores'] as const
export type AssetTab = (typeof ASSET_TABS)[number]

export const AD_VIEWS = ['mine', 'favorites'] as const
export type AdView = (typeof AD_VIEWS)[number]

/**
 * Whose content is shown: that of all stores, of the store that the whole app is set to, or of one that the address
 * names, 0 when what it names can be no store.
 */
export type StoreChoice = 'all' | 'current' | number

export interface ProfileView {
  tab: AssetTab
  adView: AdView
  store: StoreChoice
}

const isAssetTab = (value: unknown): value is AssetTab => ASSET_TABS.some((tab) => tab === value)

/** What an address asks for. What it leaves open stays as it was, down to "all stores". */
export function applyProfileQuery(query: LocationQuery, before: ProfileView): ProfileView {
  const value = (key: string) => [query[key]].flat()[0] || undefined
  const tab = value('tab') === 'works' ? 'ads' : value('tab')
  const storeId = value('storeId')

  let store: StoreChoice = before.store === 'all' ? 'all' : 'current'
  if (storeId === 'all') store = 'all'
  else if (storeId) store = isId(Number(storeId)) ? Number(storeId) : 0

  let { adView } = before
  if (value('adView') === 'favorites') adView = 'favorites'
  else if (tab || storeId) adView = 'mine'

  return { tab: isAssetTab(tab) ? tab : before.tab, adView, store }
}

export interface ShownProfile extends Omit<ProfileView, 'store'> {
  /** Null for all stores, and undefined for one that does not exist: it stays in the address. */
  storeId: number | null | undefined
}

/**
 * The address of what is shown, or null when it stands there already. A plain "/profile" stays plain unless it is
 * `forced` to tell more.
 */
export function writeProfileQuery(
  query: LocationQuery,
  { tab, adView, storeId }: ShownProfile,
  forced = false,
): LocationQueryRaw | null {
  const { adView: _, ...others } = query
  if (!forced && !['tab', 'storeId', 'adView'].some((key) => key in query)) return null
  const written: LocationQueryRaw = { ...others, tab }
  if (storeId !== undefined) written.storeId = storeId === null ? 'all' : String(storeId)
  if (adView === 'favorites') written.adView = adView
  return isSameQuery(written, query) ? null : written
}
