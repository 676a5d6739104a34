import { onScopeDispose, ref } from 'vue'
import { showToast } from 'vant'
import { useI18n } from 'vue-i18n'
import type { ShownWork } from '@/ads/shownWork'
import type { Ad } from '@/core/api/adRecord'
import { getAd } from '@/core/api/ads'
import { errorCode } from '@/core/http/errors'

interface OpeningWork {
  /** Leads to the page on which the work goes on. */
  lead: (work: Ad) => Promise<void>
  /** The work is gone. */
  forget: (id: number) => void
}

/**
 * Opens one work at a time, where the merchant left it: an unfinished version comes before the finished one. The list
 * may be old, so the work itself is asked first.
 */
export function useOpenWork({ lead, forget }: OpeningWork) {
  const { t } = useI18n()
  const openingId = ref(0)
  let isGone = false
  onScopeDispose(() => (isGone = true))

  async function open(work: ShownWork): Promise<void> {
    if (openingId.value) return
    openingId.value = work.id
    try {
      const { data } = await getAd(work.draft?.id ?? work.id, { silent: true })
      if (!isGone) await lead(data)
    } catch (error) {
      if (isGone) return
      const isMissing = errorCode(error) === 404
      if (isMissing) forget(work.id)
      showToast(t(isMissing ? 'cg.workUnavailable' : 'cg.openFailed'))
    } finally {
      openingId.value = 0
    }
  }

  return { openingId, open }
}
