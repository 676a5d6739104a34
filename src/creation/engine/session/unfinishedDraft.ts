import { asText } from '@/core/records'
import type { CreationDraft } from '../draft/creationDraft'
import { isSame } from './catchUp'
import { keptDraftIds, sessionCopy } from './sessionCopy'
import { isNothing } from './unsavedWork'

interface Asked {
  method: CreationDraft['method']
  /** 0 where the address names no ad, or no store. */
  adId: number
  storeId: number
  /** Of the template that a form is for. */
  key: unknown
}

/**
 * What the merchant worked on last and that is nowhere saved: the changes to an ad, a new form from the same template, or a
 * new talk. The phone may have closed the app, and whoever opens the page again does not know the draft's name.
 */
export function unfinishedDraft(userId: number | undefined, { method, adId, storeId, key }: Asked) {
  const drafts = keptDraftIds(userId).flatMap((draftId) => {
    const copy = sessionCopy(userId, draftId).read()
    const { draft, baseline = null, keptAt = 0 } = copy ?? {}
    if (copy?.adId !== adId || draft?.method !== method || isSame(draft, baseline)) return []
    const isOtherForm = method === 'template' && draft.template?.key !== asText(key)
    const isOther = isOtherForm || (storeId > 0 && draft.storeId !== storeId)
    return !adId && (isOther || isNothing(draft, baseline)) ? [] : [{ draftId, keptAt }]
  })
  return drafts.sort((a, b) => b.keptAt - a.keptAt)[0]
}
