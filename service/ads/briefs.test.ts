import { expect, it } from 'vitest'
import { createDialogueState } from '@/creation/engine/dialogue/dialogueState'
import { createCreationDraft } from '@/creation/engine/draft/creationDraft'
import { buildGenerationRequest } from '@/creation/engine/request/generationRequest'
import { fieldsOf } from '../core/body'
import { postersOf, readGenerationBrief } from './briefs'
import type { Ad } from './records'

it.each([
  ['what was settled', 'in blue', [], 'sky'],
  ['the first words', 'fresh', [], 'ember'],
  ['what was asked for last', 'in blue', ['in green'], 'jade'],
  ['what was settled after that', 'in blue', ['in green', 'in blue'], 'sky'],
])('draws an ad in the colour of %s', (_, style, laterWishes, palette) => {
  const draft = createCreationDraft()
  const requirements = ['A red poster, lemon tea 15', ...laterWishes].join('\n')
  const dialogue = { ...createDialogueState(draft), laterWishes }
  const words = { theme: 'Lemon tea', style, requirements, dialogue }
  const request = buildGenerationRequest({ ...draft, ...words }, undefined)
  const ad = { aspectRatio: '9:16' } as Ad
  const [poster] = postersOf(readGenerationBrief(ad, fieldsOf(request)), ad, 0)
  expect(poster?.palette).toBe(palette)
})
