import { ref } from 'vue'
import { showToast } from 'vant'
import { getAd, listTrashedAds, restoreAd } from '@/core/api/ads'
import { applyChange } from '@/core/async/applyChange'
import { sameUser } from '@/core/async/sameUser'
import { usePagedList } from '@/core/async/usePagedList'
import { isRecordMissing } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { restoredAds } from './restoredAds'

/** The recycle bin of one store, or of all for 0, a page at a time. */
export function useAdTrash(storeId: () => number) {
  const list = usePagedList((page) => listTrashedAds({ ...page, storeId: storeId() || undefined }))
  /** The ad that is on its way back; 0 for none. */
  const restoringId = ref(0)

  async function restore(id: number): Promise<void> {
    if (restoringId.value) return
    const isSameUser = sameUser()
    restoringId.value = id
    let isGone = false
    const outcome = await applyChange({
      send: () =>
        restoreAd(id).catch((error: unknown) => {
          isGone = isRecordMissing(error)
          throw error
        }),
      // Nobody can read an ad that lies in the bin.
      isDone: () => getAd(id, { silent: true }).then(() => true),
      refused: t('adDetail.trash.restoreFailed'),
    })
    restoringId.value = 0
    if (!isSameUser()) return

    if (outcome === true) {
      showToast(t('adDetail.trash.restored'))
      list.drop(id)
      restoredAds.value++
    } else {
      showToast(isGone ? t('adDetail.trash.notInTrash') : outcome)
      if (isGone) await list.reload()
    }
  }

  return { list, restoringId, restore }
}
