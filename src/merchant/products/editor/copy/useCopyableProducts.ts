import { computed, ref, shallowRef, watch } from 'vue'
import type { Product } from '@/core/api/productRecord'
import { listProducts, listStoreProducts } from '@/core/api/products'
import { NO_PAGES, PAGE_SIZE, withAnswer, type ReadPages } from '@/core/api/readPages'
import { latestWins } from '@/core/async/latestWins'
import { useContextStore } from '@/core/stores/context'

/** The merchant's products, a page at a time. Store 0 stands for all of them. */
export function useCopyableProducts(storeId: () => number, keyword: () => string) {
  const context = useContextStore()
  const pages = shallowRef<ReadPages<Product>>(NO_PAGES)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const begin = latestWins()

  async function load(fromStart = false): Promise<void> {
    if (isLoading.value && !fromStart) return
    const isCurrent = begin()
    if (fromStart) pages.value = NO_PAGES
    isLoading.value = true
    hasFailed.value = false
    const query = { page: pages.value.nextPage, pageSize: PAGE_SIZE, keyword: keyword() }
    const store = storeId()
    try {
      const { data } = await (store
        ? listStoreProducts(store, query, { silent: true })
        : listProducts(query, { silent: true }))
      if (!isCurrent()) return
      pages.value = withAnswer(pages.value, { ...data, list: data.list ?? [] }, PAGE_SIZE)
    } catch {
      if (isCurrent()) hasFailed.value = true
    } finally {
      if (isCurrent()) isLoading.value = false
    }
  }

  watch([storeId, keyword], () => load(true), { immediate: true })

  const isOwn = ({ storeId: id }: Product) => context.stores.some((store) => store.id === id)
  return {
    products: computed(() => pages.value.rows.filter(isOwn)),
    hasMore: computed(() => pages.value.more),
    isLoading,
    hasFailed,
    load,
  }
}
