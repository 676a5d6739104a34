import { createDialogueState } from '../dialogue/dialogueState'
import { rememberPicks } from '../dialogue/productChanges'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import { creationProblems } from './creationRules'

const isOverLimit = (draft: CreationDraft) => creationProblems(draft).includes('imageLimit')

const itemsWithoutPhotos = ({ items }: CreationDraft) => items.map((item) => ({ ...item, image: '' }))

/** The generator has no room for the products' own photos, and without them it has. */
export function canLeaveOutPhotos(draft: CreationDraft): boolean {
  return isOverLimit(draft) && !isOverLimit({ ...draft, items: itemsWithoutPhotos(draft) })
}

/** The ad keeps all its products. */
export function leaveOutPhotos(draft: CreationDraft): void {
  if (!draft.dialogue) {
    draft.dialogue = createDialogueState(draft)
    rememberPicks(draft.dialogue, [], draft.items)
  }
  const shown = draft.items.filter(({ image }) => image)
  const photos = Object.fromEntries(shown.map(({ key, image }) => [key, image]))
  draft.dialogue.leftOutPhotos = { ...draft.dialogue.leftOutPhotos, ...photos }
  draft.items = itemsWithoutPhotos(draft)
}

function itemsWithPhotos({ items, dialogue }: CreationDraft): CreationItem[] {
  return items.map((item) => ({ ...item, image: item.image || (dialogue?.leftOutPhotos?.[item.key] ?? '') }))
}

/** There is room for all the photos that were left out. */
export function canReturnPhotos(draft: CreationDraft): boolean {
  return Boolean(draft.dialogue?.leftOutPhotos) && !isOverLimit({ ...draft, items: itemsWithPhotos(draft) })
}

export function returnPhotos(draft: CreationDraft): void {
  draft.items = itemsWithPhotos(draft)
  delete draft.dialogue?.leftOutPhotos
}
