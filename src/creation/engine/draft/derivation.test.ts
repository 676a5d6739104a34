import { expect, it } from 'vitest'
import { createCreationDraft, type CreationDraft } from './creationDraft'
import { derivationKind, deriveDraft, forkDraft, needsFork, ratioSuffixedName } from './derivation'

it.each([
  ['Lunch', 'Lunch · 16:9'],
  [' Lunch · 9:16 ', 'Lunch · 16:9'],
  ['x'.repeat(120), `${'x'.repeat(93)} · 16:9`],
  [`${'x'.repeat(92)}👩‍🍳`, `${'x'.repeat(92)} · 16:9`],
])('calls "%s" "%s" in another shape', (name, renamed) => {
  expect(ratioSuffixedName(name, '16:9')).toBe(renamed)
})

const earlier = { id: 7, revision: 1, ratio: '9:16', outputType: 'image' } as const
const revised = (fields: Partial<CreationDraft>): CreationDraft => ({
  ...createCreationDraft(),
  name: 'Lunch',
  parentAdId: 7,
  revision: 2,
  ancestors: [earlier],
  ...fields,
})

it('begins a work of its own in another shape, and remembers where it came from', () => {
  const draft = deriveDraft(revised({ creativeId: 3 }), { id: 8, name: 'Lunch' }, '16:9')
  expect(draft).toMatchObject({
    creativeId: 3,
    derivedFrom: { id: 8, ratio: '9:16', outputType: 'image' },
    name: 'Lunch · 16:9',
    ratio: '16:9',
    videoDuration: 5,
    parentAdId: 0,
    revision: 1,
    ancestors: [],
    messages: [{ role: 'assistant', key: 'creatorFlow.derivedMessage' }],
  })
  expect(derivationKind(draft)).toBe('size')
})

it.each([
  [{}, false, null],
  [{ ratio: '16:9' }, true, 'size'],
  [{ outputType: 'video' }, true, 'media'],
  [{ outputType: 'video', parentAdId: 6 }, false, null],
] as const)('a version with %j becomes a work of its own: %s', (fields, isFork, kind) => {
  const draft = revised(fields)
  expect([needsFork(draft), derivationKind(draft)]).toEqual([isFork, kind])
})

it('turns a version in another shape into a work of its own', () => {
  expect(forkDraft(revised({ ratio: '16:9' }))).toMatchObject({
    creativeId: 7,
    derivedFrom: { id: 7, ratio: '9:16', outputType: 'image' },
    name: 'Lunch · 16:9',
    parentAdId: 0,
    revision: 1,
    ancestors: [],
  })
  expect(forkDraft(revised({ outputType: 'video' })).name).toBe('Lunch')
})
