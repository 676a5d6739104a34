import { ref, toValue, watch, type MaybeRefOrGetter } from 'vue'
import { listAds } from '@/core/api/ads'
import { listStoreProducts } from '@/core/api/products'
import { inGroups } from '@/core/async/inGroups'
import { latestWins } from '@/core/async/latestWins'
import type { PagedList } from '@/core/http/client'
import type { ApiEnvelope } from '@/core/http/errors'
import { useContextStore } from '@/core/stores/context'
import { validCount } from '@/core/api/readPages'

const COUNT_ONLY = { page: 1, pageSize: 1 }

export const STORE_COUNTS = ['devices', 'products', 'ads'] as const
export type StoreCounts = Readonly<Record<(typeof STORE_COUNTS)[number], number | null>>

/** How much each store has; null stands for what could not be read. */
export function useStoreStats(isEnabled: MaybeRefOrGetter<boolean>) {
  const context = useContextStore()
  const stats = ref<ReadonlyMap<number, Omit<StoreCounts, 'devices'>>>(new Map())
  const begin = latestWins()

  const storeIds = () => context.stores.map(({ id }) => id)
  watch(
    () => toValue(isEnabled) && storeIds().join(),
    async (isWanted) => {
      const isCurrent = begin()
      if (!isWanted) return
      const ids = storeIds()
      const requests = ids.flatMap<() => Promise<ApiEnvelope<PagedList<unknown>>>>((storeId) => [
        () => listStoreProducts(storeId, COUNT_ONLY),
        () => listAds({ ...COUNT_ONLY, storeId }),
      ])
      const answers = await inGroups(requests, (request) => request())
      if (!isCurrent()) return
      const count = (index: number) => {
        const answer = answers[index]
        return answer?.status === 'fulfilled' ? validCount(answer.value.data?.total) : null
      }
      stats.value = new Map(
        ids.map((id, index) => [id, { products: count(index * 2), ads: count(index * 2 + 1) }]),
      )
    },
    { immediate: true },
  )

  return (storeId: number): StoreCounts => {
    const areDevicesKnown = context.devicesLoaded[storeId] && !context.devicesError[storeId]
    const devices = areDevicesKnown ? (context.devicesByStore[storeId]?.length ?? 0) : null
    return { devices, ...(stats.value.get(storeId) ?? { products: null, ads: null }) }
  }
}
