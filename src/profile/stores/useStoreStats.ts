/*
 * Asks for the product and ad totals of each store and gives back a function that reads them,
 * along with the device count that the context already holds. Counting starts anew when it is
 * switched on, when the store ids change, or on a comeback while a total is null.
 */
import { ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { listAds } from '@/core/api/ads'
import { COUNT_ONLY, readTotal } from '@/core/api/readPages'
import { comebacks } from '@/core/async/comebacks'
import { inGroups } from '@/core/async/inGroups'
import { latestWins } from '@/core/async/latestWins'
import { useContextStore } from '@/core/stores/context'
import { listStoreProducts } from '@/products/api'

export const STORE_COUNTS = ['devices', 'products', 'ads'] as const
export type StoreCounts = Readonly<Record<(typeof STORE_COUNTS)[number], number | null>>

/** How much each store has; null stands for what is not known. */
export function useStoreStats(isEnabled: MaybeRefOrGetter<boolean>) {
  const context = useContextStore()
  const products = ref<Record<number, number | null>>({})
  const ads = ref<Record<number, number | null>>({})
  const begin = latestWins()

  const storeIds = () => context.stores.map(({ id }) => id)
  function count(): void {
    // Comes before the check, so that switching off also ends a count under way.
    const isCurrent = begin()
    if (!toValue(isEnabled)) return
    const counts = storeIds().flatMap((id) => [
      { id, totals: products, ask: () => listStoreProducts(id, COUNT_ONLY) },
      { id, totals: ads, ask: () => listAds({ ...COUNT_ONLY, storeId: id }) },
    ])
    void inGroups(counts, async ({ id, totals, ask }) => {
      // Checked before asking, to spare requests of an outdated count, and again afterwards, to
      // drop its late answers.
      if (!isCurrent()) return
      const total = await readTotal(ask())
      if (isCurrent()) totals.value[id] = total
    })
  }
  // Ids joined to a text such as "1,2" compare by value: stores read again with the same ids start
  // no new count.
  watch(() => toValue(isEnabled) && storeIds().join(), count, { immediate: true })
  watch(comebacks, () => {
    const hasFailed = [products, ads].some(({ value }) => Object.values(value).includes(null))
    if (hasFailed) count()
  })

  return (storeId: number): StoreCounts => {
    // A store whose devices were read but have no entry has 0; unread or failed ones give null.
    const areDevicesKnown = context.devicesLoaded[storeId] && !context.devicesError[storeId]
    return {
      devices: areDevicesKnown ? (context.devicesByStore[storeId]?.length ?? 0) : null,
      products: products.value[storeId] ?? null,
      ads: ads.value[storeId] ?? null,
    }
  }
}
