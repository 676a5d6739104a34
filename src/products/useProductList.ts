import { computed, ref } from 'vue'
import { usePagedList } from '@/core/async/usePagedList'
import type { PagedList } from '@/core/http/client'
import type { ProductQuery } from './api'
import type { Product } from './productRecord'

/** Products, a page at a time: what `request` finds by a search, without those that are not `isListed`. */
export function useProductList(
  request: (query: ProductQuery) => Promise<{ data: PagedList<Product> }>,
  isListed: (product: Product) => boolean,
) {
  const searchInput = ref('')
  /** What the list was narrowed by, while the merchant types the next one. */
  const keyword = ref('')
  const { rows, total, hasMore, state, isLoading, reload, loadMore, clear } = usePagedList((page) =>
    request({ ...page, keyword: keyword.value }),
  )

  function reset(): void {
    clear()
    searchInput.value = ''
    keyword.value = ''
  }

  /** Begins anew, with as many rows as the merchant had already seen. */
  function show(count = 0): Promise<void> {
    clear()
    return reload(count)
  }

  function search(): Promise<void> {
    keyword.value = searchInput.value.trim()
    return show()
  }

  return {
    products: computed(() => rows.value.filter(isListed)),
    total,
    hasMore,
    isLoading,
    hasFailed: computed(() => state.value === 'failed'),
    searchInput,
    keyword,
    reset,
    show,
    refresh: () => reload(),
    loadMore,
    search,
  }
}
