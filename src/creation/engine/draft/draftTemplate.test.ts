import { expect, it } from 'vitest'
import type { Character } from '@/core/api/characters'
import { restoreTemplateCharacterSelection, selectTemplateCharacter } from './templateCharacter'
import { availableRatios, preferredTemplateRatio } from './templateRatios'

const character = (id: number): Character => ({
  source: 'official',
  id,
  name: '',
  url: '',
  available: true,
  isDefault: false,
})
const [chef, panda, own] = [character(1), character(2), character(3)] as const

it('brings a template’s character along and takes it away with the template', () => {
  const before = { characters: [own], state: { templateKey: '', automaticKey: null } }
  const steps: [string, Character?][] = [['menu--a', chef], ['menu--a', panda], ['menu--b', own], ['menu--c']]
  const chosen = []
  let now = before
  for (const [key, official] of steps) {
    now = selectTemplateCharacter(now.characters, now.state, key, official) as typeof before
    chosen.push(now.characters.map(({ id }) => id))
  }
  expect(chosen).toEqual([[3, 1], [3, 1], [3], [3]])
})

it('remembers whose character it was only while the template and the character are there', () => {
  const stored = { templateKey: 'menu--a', automaticKey: 'official:1' }
  const restored = (key: string, characters: Character[]) =>
    restoreTemplateCharacterSelection(stored, key, characters).automaticKey
  expect([restored('menu--a', [chef]), restored('menu--b', [chef]), restored('menu--a', [own])]).toEqual([
    'official:1',
    null,
    null,
  ])
})

it.each([
  ['1:1', undefined, ['9:16', '16:9', '1:1']],
  ['16:9', ['16:9', '9:16', '3:4'], ['9:16', '16:9']],
  ['9:16', ['3:4'], ['3:4', '9:16']],
] as const)('offers an ad in %s with a template for %j the ratios %j', (current, ratios, offered) => {
  expect(availableRatios(current, ratios && { ratios })).toEqual(offered)
})

it.each([
  ['16:9', ['9:16', '16:9'], '16:9'],
  ['1:1', ['1:1', '16:9'], '16:9'],
  ['9:16', ['3:4', '4:3'], '3:4'],
])('asked for %s of %j, it takes %s', (asked, ratios, taken) => {
  expect(preferredTemplateRatio({ ratios }, asked)).toBe(taken)
})
