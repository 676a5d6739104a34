import { within } from '@/core/async/within'
import { useContextStore } from '@/core/stores/context'

const LATE = 5000

/**
 * Tells whether the list has come. A late one holds nobody up whose store or display is known already; for anything else
 * there is no going on without it.
 */
export async function readStoresAgain(wanted: { storeId?: number; deviceId?: number }): Promise<boolean> {
  const context = useContextStore()
  const isKnown =
    context.stores.some(({ id }) => id === wanted.storeId) ||
    context.allDevices.some(({ id }) => id === wanted.deviceId)
  const list = context.loadStores(true, { silent: true })
  try {
    await (isKnown ? within(LATE, list) : list)
    return !context.storesError
  } catch {
    return false
  }
}
