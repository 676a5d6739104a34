import { createDialogueState } from '../dialogue/dialogueState'
import { rememberPicks } from '../dialogue/productChanges'
import type { CreationDraft } from '../draft/creationDraft'
import { creationProblems } from './creationRules'

const isOverLimit = (draft: CreationDraft) => creationProblems(draft).includes('imageLimit')

/** The generator has no room for the products' own photos, and without them it has. */
export function canLeaveOutPhotos(draft: CreationDraft): boolean {
  const items = draft.items.map((item) => ({ ...item, image: '' }))
  return isOverLimit(draft) && !isOverLimit({ ...draft, items })
}

/** The ad keeps all its products. That their photos are missing is the merchant's own wish from now on. */
export function leaveOutPhotos(draft: CreationDraft): void {
  if (!draft.dialogue) {
    draft.dialogue = createDialogueState(draft)
    rememberPicks(draft.dialogue, [], draft.items)
  }
  for (const item of draft.items) item.image = ''
}
