import { asText } from '@/core/records'
import { isSame } from './catchUp'
import { keptDraftIds, sessionCopy } from './sessionCopy'
import { isNothing } from './unsavedWork'

interface Asked {
  /** 0 where the address names no ad, or no store. */
  adId: number
  storeId: number
  /** Of the template. */
  key: unknown
}

/**
 * The template form that the merchant filled in last and that is nowhere saved: the changes to an ad, or a new one from the
 * same template. The phone may have closed the app, and whoever opens the page again does not know the draft's name.
 */
export function unfinishedForm(userId: number | undefined, { adId, storeId, key }: Asked) {
  const forms = keptDraftIds(userId).flatMap((draftId) => {
    const copy = sessionCopy(userId, draftId).read()
    const { draft, baseline = null, keptAt = 0 } = copy ?? {}
    if (copy?.adId !== adId || draft?.method !== 'template' || isSame(draft, baseline)) return []
    const isOther = draft.template?.key !== asText(key) || (storeId > 0 && draft.storeId !== storeId)
    return !adId && (isOther || isNothing(draft, baseline)) ? [] : [{ draftId, keptAt }]
  })
  return forms.sort((a, b) => b.keptAt - a.keptAt)[0]
}
