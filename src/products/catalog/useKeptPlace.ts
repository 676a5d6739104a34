import { watch } from 'vue'
import { readPageState, writePageState } from '@/core/navigation/pageState'
import { useUserStore } from '@/core/stores/user'

const KEY = 'productList'

interface Place {
  /** 0 while none is shown. */
  storeId: number
  categoryId: number
  keyword: string
  /** How many products were loaded. */
  rows: number
}

/**
 * Whoever opens a product and steps back finds the list as it was left. It is kept with the entry of the history, so
 * that a new visit begins with all products.
 */
export function useKeptPlace(place: () => Place) {
  const user = useUserStore()
  const owner = () => user.userInfo?.id ?? 0
  watch(place, (now) => now.storeId && writePageState(KEY, owner(), now))

  return {
    /** Of the store that is shown now. */
    read(): Place | null {
      const kept = readPageState<Place>(KEY, owner())
      return kept?.storeId === place().storeId ? kept : null
    },
  }
}
