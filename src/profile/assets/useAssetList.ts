import { computed, effectScope, ref, shallowReactive, watch, type Ref } from 'vue'
import type { ListPage } from '@/core/api/readPages'
import { usePagedList, type PagedList } from '@/core/async/usePagedList'

/** Which rows a list holds. */
export interface AssetScope {
  /** 0 for all stores. */
  storeId: number
  keyword: string
  /** 0 for all categories. */
  categoryId: number
}

/**
 * The merchant's things, page by page. Every scope has a list of its own, which shows its rows again at once while they
 * are read anew. `scope` is null while there is nothing to read.
 */
export function useAssetList<Row extends { id: number }>(
  scope: () => AssetScope | null,
  isActive: Readonly<Ref<boolean>>,
  request: (scope: AssetScope, page: { page: number; pageSize: number }) => Promise<{ data: ListPage<Row> }>,
) {
  const lists = shallowReactive(new Map<string, PagedList<Row>>())
  const home = effectScope()
  const subject = computed(() => JSON.stringify(scope()))
  const list = computed(() => lists.get(subject.value))
  const reloads = ref(0)

  // Whatever changes in one go makes one request.
  watch([subject, reloads], () => {
    const asked = scope()
    if (!isActive.value || !asked) return
    const shown = list.value ?? home.run(() => usePagedList<Row>((page) => request(asked, page)))
    if (!shown) return
    lists.set(subject.value, shown)
    void shown.reload()
  })

  return {
    /** Changes whenever other rows are asked for. */
    subject,
    rows: computed(() => list.value?.rows.value ?? []),
    total: computed(() => list.value?.total.value ?? null),
    hasMore: computed(() => list.value?.hasMore.value ?? false),
    state: computed(() => list.value?.state.value ?? 'loading'),
    isLoading: computed(() => list.value?.isLoading.value ?? false),
    reload: () => void reloads.value++,
    loadMore: async () => list.value?.loadMore(),
    /** A row that has been deleted leaves every list that it stood in. */
    drop(id: number): void {
      for (const known of lists.values()) known.drop(id)
    },
  }
}

export type AssetList<Row extends { id: number }> = ReturnType<typeof useAssetList<Row>>
