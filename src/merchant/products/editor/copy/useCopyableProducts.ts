import { ref, shallowRef, watch } from 'vue'
import type { Product } from '@/core/api/productRecord'
import { listProducts, listStoreProducts } from '@/core/api/products'
import { latestWins } from '@/core/async/latestWins'
import { useContextStore } from '@/core/stores/context'

const PAGE_SIZE = 20

/** The merchant's products, a page at a time. Store 0 stands for all of them. */
export function useCopyableProducts(storeId: () => number, keyword: () => string) {
  const context = useContextStore()
  const products = shallowRef<readonly Product[]>([])
  const hasMore = ref(false)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const begin = latestWins()
  let nextPage = 1

  async function load(fromStart = false): Promise<void> {
    if (isLoading.value && !fromStart) return
    const isCurrent = begin()
    if (fromStart) {
      nextPage = 1
      products.value = []
      hasMore.value = false
    }
    isLoading.value = true
    hasFailed.value = false
    const query = { page: nextPage, pageSize: PAGE_SIZE, keyword: keyword() }
    const store = storeId()
    try {
      const { data } = await (store
        ? listStoreProducts(store, query, { silent: true })
        : listProducts(query, { silent: true }))
      if (!isCurrent()) return
      const page = data.list ?? []
      const known = new Set(products.value.map(({ id }) => id))
      const ownStores = new Set(context.stores.map(({ id }) => id))
      const added = page.filter(
        (product) => ownStores.has(product.storeId) && !known.has(product.id) && known.add(product.id),
      )
      products.value = [...products.value, ...added]
      const isFull = page.length === PAGE_SIZE
      const { total } = data as { total?: number }
      hasMore.value = page.length > 0 && (total === undefined ? isFull : nextPage * PAGE_SIZE < total)
      nextPage++
    } catch {
      if (isCurrent()) hasFailed.value = true
    } finally {
      if (isCurrent()) isLoading.value = false
    }
  }

  watch([storeId, keyword], () => load(true), { immediate: true })

  return { products, hasMore, isLoading, hasFailed, load }
}
