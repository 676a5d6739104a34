import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'
import { readAnswer } from '@/core/http/readAnswer'
import { asRecord, asText, asTexts, hasId, isRecord, readEach } from '@/core/records'

/** How long the name of a merchant's own character may be. */
export const CHARACTER_NAME_MAX = 24

export interface Character {
  source: 'official' | 'personal'
  /** Unique within its source only. */
  id: number
  name: string
  url: string
  /** What a generation works from; `url` when absent. */
  referenceUrl?: string
  description?: string
  /** False when it can no longer be used. */
  available: boolean
  isDefault: boolean
}

export type CharacterRef = Pick<Character, 'source' | 'id'>

export function readCharacter(value: unknown): Character | null {
  return hasId(value) ? (value as Character) : null
}

export interface CharacterLibrary {
  official: Character[]
  personal: Character[]
  default: Character | null
  /** "platform" while the merchant has chosen none. */
  defaultSource?: string
}

function readLibrary(value: unknown): CharacterLibrary | null {
  if (!isRecord(value)) return null
  return {
    official: readEach(value.official, readCharacter),
    personal: readEach(value.personal, readCharacter),
    default: readCharacter(value.default),
    defaultSource: asText(value.defaultSource),
  }
}

export function listCharacters(options?: ApiRequestOptions) {
  return readAnswer(apiClient.get('/characters', options), readLibrary)
}

// These two are silent: an answer that was lost says nothing yet, and the page finds out.
export function updateDefaultCharacter({ source, id }: CharacterRef) {
  return apiClient.put('/characters/default', { source, id }, { silent: true })
}
export function deleteFavoriteCharacter(id: number) {
  return apiClient.delete(path`/favorite-characters/${id}`, { silent: true })
}

export interface CharacterCheck {
  unavailableRefs: CharacterRef[]
  unavailableUrls: string[]
}

/** Which of these characters and pictures can no longer be used. */
export function checkCharacters(refs: readonly CharacterRef[], urls: readonly string[]) {
  return readAnswer(apiClient.post('/characters/check', { refs, urls }), (value): CharacterCheck => {
    const { unavailableRefs, unavailableUrls } = asRecord(value)
    return {
      unavailableRefs: readEach(unavailableRefs, readCharacter),
      unavailableUrls: asTexts(unavailableUrls),
    }
  })
}

export interface NewCharacter {
  url: string
  name?: string
  prompt?: string
}

export function createFavoriteCharacter(character: NewCharacter) {
  const options = { quietIfUnclear: true }
  return readAnswer(apiClient.post('/favorite-characters', character, options), readCharacter)
}
