import { computed, ref, shallowRef } from 'vue'
import {
  NO_PAGES,
  PAGE_SIZE,
  reloadRequest,
  withAnswer,
  type PagesRequest,
  type ReadPages,
} from '@/core/api/readPages'
import { latestWins } from '@/core/async/latestWins'
import type { PagedList } from '@/core/http/client'
import type { ApiEnvelope } from '@/core/http/errors'
import type { ProductQuery } from './api'
import type { Product } from './productRecord'

/** Products, a page at a time: what `request` finds by a search, without those that are not `isListed`. */
export function useProductList(
  request: (query: ProductQuery) => Promise<ApiEnvelope<PagedList<Product>>>,
  isListed: (product: Product) => boolean,
) {
  const pages = shallowRef<ReadPages<Product>>(NO_PAGES)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const searchInput = ref('')
  /** What the list was narrowed by, while the merchant types the next one. */
  const keyword = ref('')
  const begin = latestWins()

  async function load(before: ReadPages<Product>, { numbers, pageSize }: PagesRequest): Promise<void> {
    const isCurrent = begin()
    isLoading.value = true
    hasFailed.value = false
    try {
      const answers = await Promise.all(
        numbers.map((page) => request({ page, pageSize, keyword: keyword.value })),
      )
      if (!isCurrent()) return
      pages.value = answers.reduce((read, { data }) => withAnswer(read, data, pageSize), before)
    } catch {
      if (!isCurrent()) return
      pages.value = before
      hasFailed.value = true
    }
    isLoading.value = false
  }

  /** Forgets everything; what is still on its way comes to nothing. */
  function reset(): void {
    begin()
    pages.value = NO_PAGES
    isLoading.value = false
    hasFailed.value = false
    searchInput.value = ''
    keyword.value = ''
  }

  /** Begins anew, with as many rows as the merchant had already seen. */
  function show(rows = 0): Promise<void> {
    pages.value = NO_PAGES
    return load(NO_PAGES, reloadRequest(rows))
  }

  /** Reads again what is shown, which stands until the answer has come. */
  const refresh = () => load(NO_PAGES, reloadRequest(pages.value.rows.length))

  /** The next page, or what did not come. */
  async function loadMore(): Promise<void> {
    if (isLoading.value) return
    await load(pages.value, { numbers: [pages.value.nextPage], pageSize: PAGE_SIZE })
  }

  function search(): Promise<void> {
    keyword.value = searchInput.value.trim()
    return show()
  }

  return {
    products: computed(() => pages.value.rows.filter(isListed)),
    /** Null while the service has not told. */
    total: computed(() => pages.value.total),
    hasMore: computed(() => pages.value.more),
    isLoading,
    hasFailed,
    searchInput,
    keyword,
    reset,
    show,
    refresh,
    loadMore,
    search,
  }
}
