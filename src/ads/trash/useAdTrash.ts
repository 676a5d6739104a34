import { ref } from 'vue'
import { showToast } from 'vant'
import { getAd, listTrashedAds, restoreAd } from '@/core/api/ads'
import { sameUser } from '@/core/async/sameUser'
import { usePagedList } from '@/core/async/usePagedList'
import { isNonRetryableError, isRecordMissing } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'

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
  const list = usePagedList((page) => listTrashedAds({ ...page, storeId: storeId() || undefined }))
  /** The ad that is on its way back; 0 for none. */
  const restoringId = ref(0)

  async function restore(id: number): Promise<void> {
    if (restoringId.value) return
    const isSameUser = sameUser()
    restoringId.value = id
    const outcome = await tryToRestore(id)
    restoringId.value = 0
    if (!isSameUser()) return

    showToast(t(OUTCOMES[outcome]))
    if (outcome === 'restored') list.drop(id)
    if (outcome === 'gone') await list.reload()
  }

  return { list, restoringId, restore }
}
