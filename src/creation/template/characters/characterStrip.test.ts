import { expect, it } from 'vitest'
import type { Character } from '@/core/api/characters'
import { charactersInSight, usualCharacter } from './characterStrip'

const character = (source: Character['source'], id: number, available = true): Character => ({
  source,
  id,
  available,
  name: `${source} ${id}`,
  url: '',
  isDefault: false,
})
const official = [character('official', 1, false), character('official', 2)]
const personal = Array.from({ length: 15 }, (_, index) => character('personal', index + 1))

it('shows who was chosen from the end of a long list first', () => {
  const shown = charactersInSight(personal, [character('personal', 15), character('official', 12)])
  expect(shown.map(({ id }) => id)).toEqual([15, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10])
})

it.each([
  ['the default', character('personal', 3), 'personal 3'],
  ['an official one where the default cannot be used', character('official', 1), 'official 2'],
  ['an official one where there is no default', null, 'official 2'],
])('begins with %s', (_, usual, name) => {
  expect(usualCharacter({ official, personal, default: usual })?.name).toBe(name)
})
