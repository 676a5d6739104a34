import { expect, it } from 'vitest'
import { createDialogueState } from '../engine/dialogue/dialogueState'
import { createCreationDraft, type CreationDraft } from '../engine/draft/creationDraft'
import { createCreationItem } from '../engine/draft/creationItem'
import { aiBrief } from './aiBrief'
import { templateBrief } from './templateBrief'

const draftOf = (fields: Partial<CreationDraft>) => ({ ...createCreationDraft(), ...fields })
const talk = (state: Partial<CreationDraft['dialogue']>) => ({
  dialogue: { ...createDialogueState(createCreationDraft()), ...state },
})
const named = (name: string, productId?: number) => ({ ...createCreationItem(), name, productId })

const film = {
  outputType: 'video',
  videoDuration: 10,
  videoResolution: '1080p',
  generateAudio: true,
} as const

it.each<[string, Partial<CreationDraft>, string | undefined]>([
  ['Output', { ratio: '1:1' }, 'Image ad · 1:1'],
  ['Output', film, 'Video ad · 10 seconds · 1080p (1080 × 1920) · Portrait 9:16 · Generate audio'],
  ['Output', { ...film, ratio: '4:3' }, 'Video ad · 10 seconds · 1080p · Landscape 4:3 · Generate audio'],
  ['Pricing and offers', talk({ priceDecision: 'hidden' }), 'Hide prices'],
  ['Pricing and offers', talk({ priceDecision: 'hidden', priceText: ' 2 for 1 ' }), 'Hide prices; 2 for 1'],
  ['Pricing and offers', talk({ priceDecision: 'custom' }), undefined],
  ['Market and language', { market: 'hk', language: 'en-US' }, 'Hong Kong, China · English'],
  ['Output language', { language: 'en-US' }, 'English'],
  ['Safe area', { safeInset: 0 }, '0% · Portrait 9:16'],
  [
    'Materials',
    {
      items: [named('Rice', 7), named('Tea'), named('')],
      images: ['/a', '/b'],
      imageRoles: { '/b': 'logo' },
    },
    'Rice · Store product\nTea\nImage 1 · Image\nImage 2 · Brand logo',
  ],
])('sums up a talk: %s', (label, fields, value) => {
  expect(aiBrief(draftOf(fields)).find((fact) => fact.label === label)?.value).toBe(value)
})

it('sums up what a template was filled with, and what a talk left in it', () => {
  const draft = draftOf({
    ...film,
    ratio: '16:9',
    market: 'mena',
    language: 'en-US',
    facts: 'Fresh',
    timing: 'July',
    method: 'template',
    items: [named(' Rice ', 7), named('Tea')],
    ...talk({ referenceNotes: 'Calm' }),
  })
  const facts = templateBrief(draft, { name: '', logo: '/logo.png' })
  expect(facts.map(({ label, value }) => [label, value])).toEqual([
    ['Products', 'Rice, Tea'],
    [
      'Generation settings',
      'Landscape · 16:9 · Middle East & North Africa · English\n10 seconds · 16:9 · 1080p (1920 × 1080) · With audio',
    ],
    ['Headline', 'Rice, Tea'],
    ['Selling points', 'Fresh'],
    ['Scene', 'Template scene'],
    ['Brand identity', ''],
    ['Other requirements', 'Campaign dates: July\nReference notes: Calm'],
  ])
})
