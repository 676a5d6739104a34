import { computed, onDeactivated, ref, shallowRef, watch, type ComputedRef, type Ref } from 'vue'
import {
  NO_PAGES,
  nextRequest,
  reloadRequest,
  withAnswers,
  withoutRow,
  type PagesRequest,
  type ReadPages,
} from '@/core/api/readPages'
import { latestWins } from '@/core/async/latestWins'
import type { PagedList } from '@/core/http/client'

/** Which rows a list holds. */
export interface AssetScope {
  /** 0 for all stores. */
  storeId: number
  keyword: string
  /** 0 for all categories. */
  categoryId: number
}

export interface AssetList<Row> {
  /** Changes whenever other rows are asked for. */
  subject: ComputedRef<string>
  rows: ComputedRef<readonly Row[]>
  /** The first page has been read. */
  known: ComputedRef<boolean>
  /** Of the rows that there are; null while unknown. */
  total: ComputedRef<number | null>
  more: ComputedRef<boolean>
  loading: Readonly<Ref<boolean>>
  failed: Readonly<Ref<boolean>>
  reload: () => void
  loadMore: () => Promise<void>
  /** Asks again for what failed. */
  retry: () => void
  /** A row that has been deleted leaves every list that it stood in. */
  drop: (id: number) => void
}

/**
 * The merchant's things, page by page. Every scope that was seen shows its rows again at once while they are read
 * anew. `scope` is null while there is nothing to read.
 */
export function useAssetList<Row extends { id: number }>(
  scope: () => AssetScope | null,
  isActive: Readonly<Ref<boolean>>,
  request: (scope: AssetScope, page: { page: number; pageSize: number }) => Promise<{ data: PagedList<Row> }>,
): AssetList<Row> {
  const pages = shallowRef<ReadPages<Row>>(NO_PAGES)
  const seen = new Map<string, ReadPages<Row>>()
  const loading = ref(false)
  const failed = ref(false)
  const reloads = ref(0)
  const begin = latestWins()
  let failedLoad: () => unknown = reload

  function stop(): void {
    begin()
    loading.value = false
    failed.value = false
  }

  async function load(asked: AssetScope, before: ReadPages<Row>, pagesAsked: PagesRequest): Promise<void> {
    const isCurrent = begin()
    loading.value = true
    failed.value = false
    try {
      const { numbers, pageSize } = pagesAsked
      const answers = await Promise.all(numbers.map((page) => request(asked, { page, pageSize })))
      if (!isCurrent()) return
      const read = answers.map(({ data }) => data)
      pages.value = withAnswers(before, read, pagesAsked)
      seen.set(keyOf(asked), pages.value)
    } catch {
      if (!isCurrent()) return
      failed.value = true
    }
    loading.value = false
  }

  function reload(): void {
    reloads.value++
  }
  const subject = computed(() => keyOf(scope()))
  // Whatever changes in one go makes one request.
  watch([subject, reloads], () => {
    if (!isActive.value) return
    const asked = scope()
    pages.value = (asked && seen.get(keyOf(asked))) ?? NO_PAGES
    if (!asked) return stop()
    failedLoad = reload
    void load(asked, NO_PAGES, reloadRequest(pages.value.rows.length))
  })
  onDeactivated(stop)

  async function loadMore(): Promise<void> {
    const asked = scope()
    if (!asked || !isActive.value || loading.value) return
    failedLoad = loadMore
    await load(asked, pages.value, nextRequest(pages.value))
  }

  return {
    subject,
    rows: computed(() => pages.value.rows),
    known: computed(() => pages.value !== NO_PAGES),
    total: computed(() => pages.value.total),
    more: computed(() => pages.value.more),
    loading,
    failed,
    reload,
    loadMore,
    retry: () => failedLoad(),
    drop(id) {
      pages.value = withoutRow(pages.value, id)
      for (const [key, known] of seen) seen.set(key, withoutRow(known, id))
    },
  }
}

const keyOf = (scope: AssetScope | null) => JSON.stringify(scope)
