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
  const list = usePagedList((page) => request({ ...page, keyword: keyword.value }))

  function reset(): void {
    list.clear()
    searchInput.value = ''
    keyword.value = ''
  }

  /** Begins anew, with as many rows as the merchant had already seen. */
  function show(count = 0): Promise<void> {
    list.clear()
    return list.reload(count)
  }

  function search(): Promise<void> {
    keyword.value = searchInput.value.trim()
    return show()
  }

  return {
    ...list,
    products: computed(() => list.rows.value.filter(isListed)),
    searchInput,
    keyword,
    reset,
    show,
    search,
  }
}
