import { ref, shallowRef } from 'vue'
import type { Product } from '@/core/api/productRecord'
import { listStoreProducts } from '@/core/api/products'
import { latestWins } from '@/core/async/latestWins'

export const PRODUCT_PAGE_SIZE = 20

/** A store's products, a page at a time: all of them, or what a category and a search leave over. */
export function useProductList(storeId: () => number, categoryId: () => number) {
  const products = shallowRef<readonly Product[]>([])
  /** Null while the service has not told. */
  const total = ref<number | null>(null)
  const hasMore = ref(false)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const searchInput = ref('')
  /** What the list was narrowed by, while the merchant types the next one. */
  const keyword = ref('')

  const begin = latestWins()
  let lastPage = 0

  function empty(): void {
    products.value = []
    total.value = null
    hasMore.value = false
    lastPage = 0
  }

  /** Forgets everything; what is still on its way comes to nothing. */
  function reset(): void {
    begin()
    empty()
    isLoading.value = false
    hasFailed.value = false
    searchInput.value = ''
    keyword.value = ''
  }

  async function loadProducts(fromStart = false): Promise<void> {
    const store = storeId()
    if (!store || (isLoading.value && !fromStart)) return
    const isCurrent = begin()
    if (fromStart) empty()
    const page = lastPage + 1
    isLoading.value = true
    hasFailed.value = false
    try {
      const { data } = await listStoreProducts(store, {
        page,
        pageSize: PRODUCT_PAGE_SIZE,
        keyword: keyword.value,
        categoryId: categoryId(),
      })
      if (isCurrent()) showPage(page, data?.list ?? [], data?.total)
    } catch {
      if (isCurrent()) hasFailed.value = true
    }
    if (isCurrent()) isLoading.value = false
  }

  function showPage(page: number, list: readonly Product[], count: unknown): void {
    const known = new Set(products.value.map(({ id }) => id))
    const added = list.filter((product) => product.storeId === storeId() && !known.has(product.id))
    products.value = [...products.value, ...added]
    total.value = typeof count === 'number' ? count : null
    lastPage = page
    const isMoreLeft =
      total.value === null ? list.length === PRODUCT_PAGE_SIZE : products.value.length < total.value
    hasMore.value = list.length > 0 && isMoreLeft
  }

  function search(): Promise<void> {
    keyword.value = searchInput.value.trim()
    return loadProducts(true)
  }

  return { products, total, hasMore, isLoading, hasFailed, searchInput, keyword, reset, loadProducts, search }
}
