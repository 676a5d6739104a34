import { expect, it } from 'vitest'
import { createDialogueState, type DialogueState } from '@/creation/engine/dialogue/dialogueState'
import { createCreationDraft } from '@/creation/engine/draft/creationDraft'
import { namesOldPrice } from './requirements'

it.each<[line: string, answers: Partial<DialogueState>, isOld: boolean]>([
  ['牛腩麵每碗58元', { priceDecision: 'hidden' }, true],
  ['Larger letters, 3 bowls', { priceDecision: 'hidden' }, false],
  ['Noodles for HK$48', { priceDecision: 'custom', priceText: 'HK$35' }, true],
  ['Noodles for HK$1,048.', { priceDecision: 'custom', priceText: '1048' }, false],
  ['Noodles for HK$48', {}, false],
])('knows whether "%s" says a price that the ad does not show: %o', (line, answers, isOld) => {
  const draft = createCreationDraft()
  const dialogue = { ...createDialogueState(draft), ...answers }
  expect(namesOldPrice(line, { ...draft, dialogue })).toBe(isOld)
})
