import { expect, it } from 'vitest'
import { createCreationDraft, type CreationDraft } from '../draft/creationDraft'
import { createCreationItem } from '../draft/creationItem'
import { createDialogueState, type DialogueState } from './dialogueState'
import { questionKeys } from './questions'
import { dialogueStepsFor, isStepAnswered, nextDialogueStep } from './steps'

const draftOf = (fields: Partial<CreationDraft>, dialogue: Partial<DialogueState> = {}): CreationDraft => {
  const draft = { ...createCreationDraft(), ...fields }
  return { ...draft, dialogue: { ...createDialogueState(draft), ...dialogue } }
}

it.each([
  [{ scene: 'notice' }, {}, 'scene theme content style assets'],
  [{ scene: 'menu' }, {}, 'scene theme content price style assets'],
  [{ scene: 'promotion' }, {}, 'scene theme content price timing style assets'],
  [{ scene: 'holiday' }, { holidayMode: 'blessing' }, 'scene theme holidayMode content style assets'],
  [
    { scene: 'holiday' },
    { holidayMode: 'promotion' },
    'scene theme holidayMode content price timing style assets',
  ],
] as const)('an ad with %j and %j needs %s', (fields, dialogue, steps) => {
  expect(dialogueStepsFor(draftOf(fields, dialogue)).join(' ')).toBe(steps)
})

const item = createCreationItem()
const hidden = { ...item, price: { ...item.price, mode: 'hidden' as const } }

it.each([
  ['price', { items: [item] }, { priceDecision: 'content' }, false],
  ['price', { items: [hidden] }, { priceDecision: 'content' }, true],
  ['timing', {}, { omitTiming: true }, true],
  ['assets', {}, { assetsChoice: 'provided' }, false],
  ['assets', { images: ['https://media.test/1.jpg'] }, { assetsChoice: 'provided' }, true],
  ['assets', {}, { assetsChoice: 'later' }, true],
] as const)('the question for %s is answered by %j and %j: %s', (step, fields, dialogue, isAnswered) => {
  const draft = draftOf(fields as Partial<CreationDraft>, dialogue)
  expect(isStepAnswered(draft, step)).toBe(isAnswered)
})

it('asks for what is missing, and for nothing once the brief is complete', () => {
  const draft = draftOf({ scene: 'notice', theme: 'Closed on Monday' })
  expect(nextDialogueStep(draft)).toBe('content')
  const dialogue = { assetsChoice: 'none' } as const
  expect(nextDialogueStep(draftOf({ ...draft, facts: 'Back on Tuesday', style: 'Calm' }, dialogue))).toBe('')
})

it.each([
  ['content', { scene: 'menu' }, {}, { title: 'q_content_menu', hint: 'h_content_menu' }],
  [
    'content',
    { scene: 'holiday' },
    { holidayMode: 'blessing' },
    { title: 'q_content_blessing', hint: 'h_content' },
  ],
  ['scene', {}, {}, { title: 'q_scene', hint: 'h_scene', params: { theme: 'Tea' }, variant: 'theme' }],
  ['style', {}, {}, { title: 'q_style', hint: 'h_style' }],
] as const)('asks for the %s of an ad with %j and %j', (step, fields, dialogue, keys) => {
  const { title, hint } = keys
  const named = { ...keys, title: `creatorFlow.${title}`, hint: `creatorFlow.${hint}` }
  expect(questionKeys(draftOf({ theme: ' Tea ', ...fields }, dialogue), step)).toEqual(named)
})
