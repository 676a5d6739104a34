import { expect, it } from 'vitest'
import { createCreationDraft } from '@/creation/engine/draft/creationDraft'
import { buildGenerationRequest } from '@/creation/engine/request/generationRequest'
import { fieldsOf } from '../core/body'
import { postersOf, readGenerationBrief } from './briefs'
import type { Ad } from './records'

it.each([
  ['in blue', 'sky'],
  ['fresh', 'ember'],
])('draws an ad %s whose first words wished for red in %s', (style, palette) => {
  const words = { theme: 'Lemon tea', style, requirements: 'A red poster, lemon tea 15' }
  const request = buildGenerationRequest({ ...createCreationDraft(), ...words }, undefined)
  const ad = { aspectRatio: '9:16' } as Ad
  const [poster] = postersOf(readGenerationBrief(ad, fieldsOf(request)), ad, 0)
  expect(poster?.palette).toBe(palette)
})
