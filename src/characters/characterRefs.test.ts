import { expect, it } from 'vitest'
import type { Character } from '@/core/api/characters'
import { characterDisplayName, isOfficialCharacterAsset, resolveCharacterPicks } from './characterRefs'

const character = (source: Character['source'], id: number, more: Partial<Character> = {}): Character => ({
  source,
  id,
  name: '',
  url: `/media/${source}-${id}.png`,
  available: true,
  isDefault: false,
  ...more,
})
const library = {
  official: [character('official', 7, { name: 'Lucky' }), character('official', 5)],
  personal: [character('personal', 9), character('personal', 5), character('personal', 7)],
}

it.each([
  ['its name', character('official', 7, { name: 'Lucky' }), library, 'Lucky'],
  ['its place in its own list', character('personal', 7), library, 'Character 3'],
  ['the first number without a library', character('personal', 7), null, 'Character 1'],
  ['the first number when it is gone', character('personal', 8), library, 'Character 1'],
])('a character shows %s', (_, shown, from, name) => {
  expect(characterDisplayName(shown, from, (n) => `Character ${n}`)).toBe(name)
})

it.each([
  ['https://media.example/official-characters/ming.png', true],
  ['/media/official-character-assets/ming/front.png', true],
  ['/media/official-character/ming.png', false],
  ['/media/official-characters', false],
])('%s is an official picture: %s', (url, isOfficial) => {
  expect(isOfficialCharacterAsset(url)).toBe(isOfficial)
})

it('picks become what the library says of them now', () => {
  const withdrawn = character('official', 3, { available: false })
  const gone = character('personal', 3, { name: 'Old friend' })
  const picks = [gone, character('personal', 7, { name: 'Before' }), { ...withdrawn, available: true }]
  const now = { ...library, official: [withdrawn] }
  expect(resolveCharacterPicks(picks, now)).toEqual([
    { ...gone, available: false },
    library.personal[2],
    withdrawn,
  ])
})
