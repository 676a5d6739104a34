import { hasUnsentInput } from '../dialogue/steps'
import type { CreationDraft, DraftMessage } from '../draft/creationDraft'
import { generationInputKey } from '../request/generationInputKey'

/** The merchant has said nothing with it. */
export const isBlankMessage = ({ role, text, images, materials }: DraftMessage) =>
  role === 'assistant' || !(text.trim() || images?.length || materials?.length)

/** A new draft that holds nothing of the merchant's. */
export function isBlank(draft: CreationDraft): boolean {
  const { theme, facts, requirements, timing, style, reference, logo, dialogue } = draft
  const { items, images, characters, products, refVideos, refAudios } = draft
  const texts = [theme, facts, requirements, timing, style, reference, logo]
  return (
    !(draft.parentAdId || draft.derivedFrom || draft.template || hasUnsentInput(draft)) &&
    draft.messages.every(isBlankMessage) &&
    [...texts, dialogue?.referenceLink, dialogue?.referenceNotes].every((text) => !text?.trim()) &&
    [items, images, characters, products, refVideos, refAudios].every((list) => list.length === 0)
  )
}

/** Nothing was added since a draft was begun: at most, a question was looked at. */
function isUntouched(draft: CreationDraft, begun: CreationDraft): boolean {
  const workKey = (one: CreationDraft) =>
    JSON.stringify([generationInputKey(one), one.name, one.messages.length])
  return workKey(draft) === workKey(begun) && !hasUnsentInput(draft)
}

/** Of a draft without an ad: nobody would miss it. */
export const isNothing = (draft: CreationDraft, begun: CreationDraft | null) =>
  isBlank(draft) || (begun !== null && isUntouched(draft, begun))
