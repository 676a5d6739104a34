import { asText } from '@/core/records'
import type { CreationDraft } from '../draft/creationDraft'
import { originIdOf } from '../draft/derivation'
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
 * What the merchant worked on last and that is nowhere saved: the changes to an ad or its next version, a new form from the
 * same template, or a new talk. The phone may have closed the app, and whoever opens the page again does not know the
 * draft's name.
 */
export function unfinishedDraft(userId: number | undefined, { method, adId, storeId, key }: Asked) {
  const drafts = keptDraftIds(userId).flatMap((draftId) => {
    const copy = sessionCopy(userId, draftId).read()
    const { draft, baseline = null, adId: ownId = 0, lacksAd, keptAt = 0 } = copy ?? {}
    if (draft?.method !== method || (ownId || originIdOf(draft)) !== adId) return []
    const isUnchanged = isSame(draft, baseline) || (!ownId && isNothing(draft, baseline))
    if (isUnchanged && !lacksAd) return []
    const isOtherForm = method === 'template' && draft.template?.key !== asText(key)
    const isOther = isOtherForm || (storeId > 0 && draft.storeId !== storeId)
    return !adId && isOther ? [] : [{ draftId, adId: ownId, keptAt }]
  })
  return drafts.sort((a, b) => b.keptAt - a.keptAt)[0]
}
