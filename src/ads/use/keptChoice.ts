import { onBeforeUnmount } from 'vue'
import { clearPageState, readPageState, writePageState } from '@/core/navigation/pageState'
import { isRecord } from '@/core/records'
import { useUserStore } from '@/core/stores/user'
import { DEVICE_FILTERS, type DeviceFilter } from '@/devices/list/useDeviceFilters'

export type UseIntent = 'new' | 'existing'

/** How far a merchant has come in choosing a display. */
export interface KeptChoice {
  adId: number
  /** 0 for all stores. */
  storeId: number
  /** 0 for none. */
  deviceId: number
  filter: DeviceFilter
  intent: UseIntent
}

const KEY = 'creatorUseWork'

const entryPosition = (): unknown => (isRecord(history.state) ? history.state.position : undefined)

/**
 * Keeps the choice with the entry of the history on which it is made, so that coming back there goes on with it. Once
 * the choice is over it is removed, if need be when the merchant steps back to that entry.
 */
export function useKeptChoice(isChoosing: () => boolean) {
  const user = useUserStore()
  const owner = () => user.userInfo?.id ?? 0
  let position: unknown

  function read(adId: number): KeptChoice | null {
    const kept = readPageState<KeptChoice>(KEY, owner())
    if (!adId || kept?.adId !== adId) return null
    const filter = DEVICE_FILTERS.find((known) => known === kept.filter) ?? 'all'
    return { ...kept, filter, intent: kept.intent === 'existing' ? 'existing' : 'new' }
  }

  /** Belongs to the entry in front from now on. */
  function begin(adId: number): KeptChoice | null {
    position = entryPosition()
    return read(adId)
  }

  const write = (choice: KeptChoice) => writePageState(KEY, owner(), choice)

  function forget(): void {
    window.removeEventListener('popstate', forget)
    if (isChoosing() || position === undefined) return
    if (entryPosition() === position) clearPageState(KEY)
    else window.addEventListener('popstate', forget)
  }
  onBeforeUnmount(() => window.removeEventListener('popstate', forget))

  return { read, begin, write, forget }
}
