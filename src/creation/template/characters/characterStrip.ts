import { characterKey } from '@/characters/characterRefs'
import type { Character, CharacterLibrary } from '@/core/api/characters'

const SHOWN = 10

export function isChosen(character: Character, chosen: readonly Character[]): boolean {
  return chosen.some((one) => characterKey(one) === characterKey(character))
}

/** The first few of a long list. Who was chosen from further back comes before them. */
export function charactersInSight(list: readonly Character[], chosen: readonly Character[]): Character[] {
  const behind = list.slice(SHOWN).filter((character) => isChosen(character, chosen))
  return [...behind, ...list.slice(0, SHOWN)]
}

/** Who plays in an ad when the merchant has said no more than that somebody should. */
export function usualCharacter({
  official,
  personal,
  default: usual,
}: CharacterLibrary): Character | undefined {
  const listed = usual && [...official, ...personal].find((one) => isChosen(one, [usual]))
  return listed?.available ? listed : official.find(({ available }) => available)
}
