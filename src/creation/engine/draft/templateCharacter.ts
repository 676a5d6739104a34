import type { Character } from '@/core/api/characters'
import { asRecord } from '@/core/records'
import { characterKey } from '@/characters/characterRefs'

/** Which of the chosen characters came with the template, so that it can go with it. */
export interface TemplateCharacterSelection {
  /** The template that this was settled for. */
  templateKey: string
  automaticKey: string | null
}

/** Another template brings its own character and takes the last one's away. What the merchant chose stays. */
export function selectTemplateCharacter(
  characters: readonly Character[],
  state: TemplateCharacterSelection,
  templateKey: string,
  official?: Character | null,
): { characters: Character[]; state: TemplateCharacterSelection } {
  if (state.templateKey === templateKey) return { characters: [...characters], state }
  const chosen = characters.filter((character) => characterKey(character) !== state.automaticKey)
  const key = official && characterKey(official)
  if (!key || chosen.some((character) => characterKey(character) === key)) {
    return { characters: chosen, state: { templateKey, automaticKey: null } }
  }
  return { characters: [...chosen, official], state: { templateKey, automaticKey: key } }
}

/** What a draft remembers of it, as far as it still holds. */
export function restoreTemplateCharacterSelection(
  stored: unknown,
  templateKey: string,
  characters: readonly Character[],
): TemplateCharacterSelection {
  const state = asRecord(stored)
  const automatic = characters.map(characterKey).find((key) => key === state.automaticKey)
  return { templateKey, automaticKey: (state.templateKey === templateKey && automatic) || null }
}
