import { nextTick, watch } from 'vue'
import { useRoute } from 'vue-router'
import { onVisit } from '@/core/async/onVisit'
import { usePageQuery } from '@/core/navigation/usePageQuery'
import { useContextStore } from '@/core/stores/context'
import {
  readDevicesQuery,
  writeDevicesQuery,
  type DevicesQueryAction,
  type DevicesView,
} from './devicesQuery'

interface Tab {
  view: () => DevicesView
  /** NaN for an address that names no store at all. */
  showStore: (storeId: number) => void
  search: (text: string) => void
  filter: (filter: DevicesView['filter']) => void
  act: (action: DevicesQueryAction) => void
}

/**
 * Reads the tab's address once per visit, as soon as the stores are known, and writes it from then on. The result
 * writes it now: await it before leading on from something that changed the tab, so that the way back finds it.
 */
export function useDevicesQuery(tab: Tab): () => Promise<boolean> {
  const route = useRoute()
  const writeQuery = usePageQuery()
  const context = useContextStore()
  let visit: 'away' | 'arriving' | 'applying' | 'settled' = 'away'

  async function applyDevicesQuery(): Promise<void> {
    if (visit !== 'arriving' || !context.storesLoaded) return
    visit = 'applying'
    const { storeId, search, filter, action } = readDevicesQuery(route.query)
    if (storeId) tab.showStore(Number(storeId))
    // A change of store empties the search and the filter: they are set after that has happened.
    await nextTick()
    if (search !== undefined) tab.search(search)
    if (filter) tab.filter(filter)
    await nextTick()
    // Whoever left meanwhile has not seen any of it: the next visit reads the address again.
    if (visit !== 'applying') return
    visit = 'settled'
    // The action may lead to another page.
    if ((await syncDevicesQuery()) && action) tab.act(action)
  }

  async function syncDevicesQuery(): Promise<boolean> {
    return visit === 'settled' && writeQuery((query) => writeDevicesQuery(query, tab.view()))
  }

  onVisit(
    () => {
      visit = 'arriving'
      void applyDevicesQuery()
    },
    () => (visit = 'away'),
  )
  watch(() => context.storesLoaded, applyDevicesQuery)
  watch(() => {
    const { storeId, search, filter } = tab.view()
    return [storeId, search, filter]
  }, syncDevicesQuery)

  return syncDevicesQuery
}
