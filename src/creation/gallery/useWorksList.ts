import { computed, ref, watch } from 'vue'
import { listShownWorks } from '@/ads/shownWork'
import { usePagedList } from '@/core/async/usePagedList'
import { whenTypingRests } from '@/core/async/whenTypingRests'
import { readPageState, writePageState } from '@/core/navigation/pageState'
import { useUserStore } from '@/core/stores/user'
import { followOutcomes } from '@/generation/followOutcomes'

const PAGE_SIZE = 24
const KEY = 'galleryWorks'

interface WorksQuestion {
  /** Whose works; without one, those of every store. */
  storeId: () => number | null
  search: () => string
  /** The first page is asked for when somebody looks. */
  isShown: () => boolean
  /** Nobody is deep in the list. */
  isAtTop: () => boolean
}

/** The merchant's works, a page at a time. The list always follows its search and its store. */
export function useWorksList({ storeId, search, isShown, isAtTop }: WorksQuestion) {
  const list = usePagedList((page) => {
    const store = storeId()
    const ofStore = store ? { storeId: store, unassigned: 1 as const } : {}
    return listShownWorks({ ...page, ...ofStore, keyword: search().trim() || undefined }, { silent: true })
  }, PAGE_SIZE)
  const { rows, state, isLoading } = list
  // Whoever comes back finds the list as long as it was, and their place in it.
  const owner = useUserStore().userInfo?.id ?? 0
  const left = readPageState<{ length: number }>(KEY, owner)
  const isOutdated = ref(false)
  watch(rows, ({ length }) => {
    isOutdated.value = false
    writePageState(KEY, owner, { length })
  })

  function beginAnew(): void {
    if (state.value === 'loading' && !isLoading.value) return
    isOutdated.value = true
    void list.reload(0)
  }
  watch(search, whenTypingRests(beginAnew).typed)
  watch(storeId, beginAnew)
  followOutcomes(() => (state.value === 'loading' ? list.open(left?.length) : list.renew()), {
    isShown,
    isAtTop: () => !rows.value.length || isAtTop(),
  })

  return {
    list,
    /** What stands there belongs to an earlier search or another store, and gives way to what is on its way. */
    isReplaced: computed(() => isOutdated.value && isLoading.value && rows.value.length > 0),
  }
}
