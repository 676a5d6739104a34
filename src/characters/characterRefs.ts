import type { Character, CharacterLibrary, CharacterRef } from '@/core/api/characters'

type Lists = Pick<CharacterLibrary, 'official' | 'personal'>

/** Names a character among both sources, whose ids overlap: "personal:12". */
export function characterKey({ source, id }: CharacterRef): string {
  return `${source}:${id}`
}

export const allCharacters = ({ official, personal }: Lists): Character[] => [...official, ...personal]

/** Whoever stars while the merchant has chosen nobody: the default, or the first that can be used. */
export function firstStar(library: CharacterLibrary): Character | null {
  const usable = allCharacters(library).filter(({ available }) => available)
  const key = library.default && characterKey(library.default)
  return usable.find((character) => characterKey(character) === key) ?? usable[0] ?? null
}

/** Its name, or a numbered one by its place in its own list. */
export function characterDisplayName(
  { source, id, name }: Pick<Character, 'source' | 'id' | 'name'>,
  library: Partial<Lists> | null | undefined,
  numbered: (n: number) => string,
): string {
  if (name) return name
  const list = source === 'personal' ? library?.personal : library?.official
  const index = list?.findIndex((character) => character.id === id) ?? -1
  return numbered(Math.max(0, index) + 1)
}

/** Whether a picture is one of the official characters', which the platform may withdraw. */
export function isOfficialCharacterAsset(url: string): boolean {
  return /\/official-character(s|-assets)\//.test(url)
}

/** The library's present records of the picked characters. One that it no longer lists is not available. */
export function resolveCharacterPicks(picks: readonly Character[], library: Lists): Character[] {
  const known = new Map(allCharacters(library).map((character) => [characterKey(character), character]))
  return picks.map((pick) => known.get(characterKey(pick)) ?? { ...pick, available: false })
}
