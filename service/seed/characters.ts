import type { FavoriteCharacter } from '../ads/records'
import { MEDIA } from '../core/answers'
import type { Figure } from '../media/artwork/characters'
import type { Medium } from '../media/records'
import { MEI } from './stores'

const base = { clothes: '#2b49e6', apron: '#fff6e6', hair: '#5a3a24', hat: 'chef', holds: 'bowl' } as const

/** Mei has made two characters; the newer one has no name yet. Their ids are those of official ones, too. */
const made: readonly { id: number; name: string; figure: Figure }[] = [
  { id: 2, name: '', figure: { ...base, kind: 'bear', ground: '#ffe3c2', clothes: '#e8743b' } },
  { id: 1, name: '麵麵', figure: { ...base, kind: 'cat', ground: '#ffe1cf', hat: 'band' } },
]

const fileOf = (id: number) => `characters/mei-${id}.png`

export const ownCharacters: readonly FavoriteCharacter[] = made.map(({ id, name }) => ({
  id,
  accountId: MEI,
  name,
  url: MEDIA + fileOf(id),
  description: '',
}))

export const ownCharacterMedia: Record<string, Medium> = Object.fromEntries(
  made.map(({ id, figure }) => [fileOf(id), { kind: 'character', figure }]),
)
