import { expect, it } from 'vitest'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { isStepAnswered } from '@/creation/engine/dialogue/steps'
import { createCreationDraft } from '@/creation/engine/draft/creationDraft'
import { createCreationItem } from '@/creation/engine/draft/creationItem'
import { takeAnswer } from './answers'

it('takes one price for everything as the price of those items, too, that have none', () => {
  const priced = createCreationItem()
  priced.price = { mode: 'custom', amount: 20, storeAmount: null }
  const draft = { ...createCreationDraft(1), items: [priced, createCreationItem(), createCreationItem()] }
  const dialogue = (draft.dialogue = createDialogueState(draft))
  takeAnswer(draft, dialogue, 'price', 'Any two for HK$38')
  expect(isStepAnswered(draft, 'price')).toBe(true)
  expect(draft.items.map(({ price }) => price.mode)).toEqual(['custom', 'hidden', 'hidden'])
})
