import { apiClient, type ApiRequestOptions } from '@/core/http/client'
import { path } from '@/core/http/path'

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

export interface CharacterLibrary {
  official: Character[]
  personal: Character[]
  default: Character | null
  /** "platform" while the merchant has chosen none. */
  defaultSource?: string
}

export function listCharacters(options?: ApiRequestOptions) {
  return apiClient.get<CharacterLibrary>('/characters', options)
}

export function updateDefaultCharacter({ source, id }: CharacterRef) {
  return apiClient.put('/characters/default', { source, id })
}

export interface CharacterCheck {
  unavailableRefs: CharacterRef[]
  unavailableUrls: string[]
}

/** Which of these characters and pictures can no longer be used. */
export function checkCharacters(refs: readonly CharacterRef[], urls: readonly string[]) {
  return apiClient.post<CharacterCheck>('/characters/check', { refs, urls })
}

export interface NewCharacter {
  url: string
  name?: string
  prompt?: string
}

export function createFavoriteCharacter(character: NewCharacter, options?: ApiRequestOptions) {
  return apiClient.post<Character>('/favorite-characters', character, options)
}

export function deleteFavoriteCharacter(id: number) {
  return apiClient.delete(path`/favorite-characters/${id}`)
}
