import { ref, shallowRef, watch } from 'vue'
import type { Ad } from '@/core/api/adRecord'
import { listAds } from '@/core/api/ads'
import { latestWins } from '@/core/async/latestWins'
import { whenTypingRests } from '@/core/async/whenTypingRests'

const PAGE_SIZE = 24

interface WorksQuestion {
  /** Whose works; without one, those of every store. */
  storeId: () => number | null
  search: () => string
  /** The first page is asked for when somebody looks. */
  isSeen: () => boolean
}

/** The merchant's works, a page at a time. The list always follows its search and its store. */
export function useWorksList({ storeId, search, isSeen }: WorksQuestion) {
  const works = shallowRef<readonly Ad[]>([])
  const hasMore = ref(false)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  /** At least one page has arrived. */
  const isLoaded = ref(false)

  const begin = latestWins()
  let nextPage = 1

  async function load(fromStart = true): Promise<void> {
    if (isLoading.value && !fromStart) return
    const isCurrent = begin()
    if (fromStart) {
      nextPage = 1
      hasMore.value = false
    }
    isLoading.value = true
    hasFailed.value = false
    const store = storeId()
    try {
      const { data } = await listAds(
        {
          page: nextPage,
          pageSize: PAGE_SIZE,
          ...(store ? { storeId: store, unassigned: 1 } : {}),
          keyword: search().trim() || undefined,
        },
        { silent: true },
      )
      if (!isCurrent()) return
      const page = data?.list ?? []
      works.value = onceEach(nextPage === 1 ? page : [...works.value, ...page])
      hasMore.value = page.length > 0 && works.value.length < (data?.total ?? 0)
      nextPage++
      isLoaded.value = true
    } catch {
      if (isCurrent()) hasFailed.value = true
    }
    if (isCurrent()) isLoading.value = false
  }

  function remove(id: number): void {
    works.value = works.value.filter((work) => work.id !== id)
  }

  const isAskedFor = () => isLoaded.value || isLoading.value || hasFailed.value
  watch(search, whenTypingRests(() => isAskedFor() && load()).typed)
  watch(storeId, () => isAskedFor() && load())
  watch(isSeen, (seen) => seen && !isLoaded.value && !isLoading.value && load(), { immediate: true })

  return { works, hasMore, isLoading, hasFailed, isLoaded, load, remove }
}

/** A work may move to another page between two requests. */
function onceEach(works: readonly Ad[]): Ad[] {
  const known = new Set<number>()
  return works.filter(({ id }) => !known.has(id) && known.add(id))
}
