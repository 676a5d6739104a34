import { computed, ref, shallowRef } from 'vue'
import { showToast } from 'vant'
import type { Ad } from '@/core/api/adRecord'
import { getAd, listTrashedAds, restoreAd } from '@/core/api/ads'
import { latestWins } from '@/core/async/latestWins'
import { sameUser } from '@/core/async/sameUser'
import { isNonRetryableError, isRecordMissing } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'

const PAGE_SIZE = 20

/** What became of an ad that was to be restored, and what the merchant hears of it. */
const OUTCOMES = {
  restored: 'adDetail.trash.restored',
  /** Another phone was faster. */
  gone: 'adDetail.trash.notInTrash',
  kept: 'adDetail.trash.restoreFailed',
  unknown: 'common.networkError',
} as const

async function tryToRestore(id: number): Promise<keyof typeof OUTCOMES> {
  try {
    await restoreAd(id)
    return 'restored'
  } catch (error) {
    if (isRecordMissing(error)) return 'gone'
    if (isNonRetryableError(error)) return 'kept'
  }
  // The answer was lost. Nobody can read an ad that lies in the bin.
  return getAd(id, { silent: true }).then(
    () => 'restored',
    (error: unknown) => (isRecordMissing(error) ? 'kept' : 'unknown'),
  )
}

/** The recycle bin of one store, or of all for 0, a page at a time. */
export function useAdTrash(storeId: () => number) {
  const begin = latestWins()
  const ads = shallowRef<readonly Ad[]>([])
  const total = ref(0)
  const isLoading = ref(false)
  const hasFailed = ref(false)
  /** The ad that is on its way back; 0 for none. */
  const restoringId = ref(0)
  const hasMore = computed(() => ads.value.length < total.value)
  /** Restored while a page was on its way, which may still show them. */
  let restored = new Set<number>()

  const load = () => loadPage(true)
  const loadMore = () => loadPage(false)

  async function loadPage(fromStart: boolean): Promise<void> {
    const isCurrent = begin()
    isLoading.value = true
    if (fromStart) hasFailed.value = false
    restored = new Set()
    // Restored ads have left their places to the ones after them.
    const page = fromStart ? 1 : Math.floor(ads.value.length / PAGE_SIZE) + 1
    try {
      const { data } = await listTrashedAds({
        page,
        pageSize: PAGE_SIZE,
        storeId: storeId() || undefined,
      })
      if (!isCurrent()) return
      const known = page === 1 ? [] : ads.value
      const added = (data.list ?? []).filter(
        ({ id }) => !restored.has(id) && !known.some((ad) => ad.id === id),
      )
      // What was to come next has moved up, unless this is the end.
      if (page > 1 && !added.length && known.length !== data.total) return await load()
      const shown = ads.value.length
      ads.value = [...known, ...added]
      total.value = data.total ?? ads.value.length
      hasFailed.value = false
      // After a few were restored, most of this page had been seen before: one press is to bring more than that.
      const grown = ads.value.length - shown
      if (!fromStart && grown > 0 && grown < PAGE_SIZE / 2 && hasMore.value) return await loadMore()
    } catch {
      if (!isCurrent()) return
      hasFailed.value = true
    }
    isLoading.value = false
  }

  async function restore(id: number): Promise<void> {
    if (restoringId.value) return
    const isSameUser = sameUser()
    const listed = ads.value
    restoringId.value = id
    const outcome = await tryToRestore(id)
    restoringId.value = 0
    if (!isSameUser()) return

    showToast(t(OUTCOMES[outcome]))
    if (outcome === 'gone') await load()
    if (outcome !== 'restored') return
    restored.add(id)
    // A page that came meanwhile has brought its own count.
    if (ads.value === listed) total.value--
    ads.value = ads.value.filter((ad) => ad.id !== id)
    if (!ads.value.length && total.value > 0) await load()
  }

  return { ads, hasMore, isLoading, hasFailed, restoringId, load, loadMore, restore }
}
