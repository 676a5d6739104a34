import { computed, ref, shallowRef } from 'vue'
import { showToast } from 'vant'
import type { Ad } from '@/core/api/adRecord'
import { getAd, listTrashedAds, restoreAd } from '@/core/api/ads'
import { latestWins } from '@/core/async/latestWins'
import { sameUser } from '@/core/async/sameUser'
import { isNonRetryableError, isRecordMissing } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'

const PAGE_SIZE = 20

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

  async function load(fromStart = true): Promise<void> {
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
      const known = new Set(fromStart ? [] : ads.value.map(({ id }) => id))
      const listed = (data.list ?? []).filter(({ id }) => !restored.has(id))
      const added = listed.filter(({ id }) => !known.has(id))
      if (!fromStart && !added.length) return void load()
      ads.value = fromStart ? listed : [...ads.value, ...added]
      total.value = data.total ?? ads.value.length
      hasFailed.value = false
    } catch {
      if (!isCurrent()) return
      hasFailed.value = true
    }
    isLoading.value = false
  }

  function takeOut(id: number): void {
    restored.add(id)
    ads.value = ads.value.filter((ad) => ad.id !== id)
    total.value = Math.max(0, total.value - 1)
    showToast(t('adDetail.trash.restored'))
    if (!ads.value.length && total.value) void load()
  }

  /** After an answer that was lost: what is back among the ads was restored. */
  const isBack = (id: number) =>
    getAd(id, { silent: true }).then(
      () => true,
      () => false,
    )

  async function restore(id: number): Promise<void> {
    if (restoringId.value) return
    const isSameUser = sameUser()
    restoringId.value = id
    const failure: unknown = await restoreAd(id).then(
      () => null,
      (error: unknown) => error,
    )
    const isRestored = failure === null || (!isNonRetryableError(failure) && (await isBack(id)))
    restoringId.value = 0
    if (!isSameUser()) return
    if (isRestored) return takeOut(id)
    if (!isRecordMissing(failure)) return void showToast(t('adDetail.trash.restoreFailed'))
    showToast(t('adDetail.trash.notInTrash'))
    void load()
  }

  return { ads, hasMore, isLoading, hasFailed, restoringId, load, restore }
}
