import { readCharacter, type Character } from '@/core/api/characters'
import { asText, isRecord } from '@/core/records'
import { typedLength, cutText } from '@/core/text/lengths'
import type { CharacterJob } from '@/generation/characterJob'

export const CHARACTER_STYLES = ['cartoon', 'anime', 'realistic', 'chibi', 'guochao', '3d'] as const
/** Empty when the AI is to choose. */
export type CharacterStyle = '' | (typeof CHARACTER_STYLES)[number]

export const CHARACTER_REFS_MAX = 6
export const CHARACTER_PROMPT_MAX = 500

/** What a character is to be made of. */
export type CharacterBrief = Pick<CharacterJob, 'photos' | 'official' | 'style' | 'prompt'>

/** The brief that a merchant is writing. */
export interface CharacterDraft extends CharacterBrief {
  step: 1 | 2
  photos: string[]
  /** A character of the platform's that the new one is to take after. */
  official: Character | null
  style: CharacterStyle
  prompt: string
}

export const emptyDraft = (): CharacterDraft => ({
  step: 1,
  photos: [],
  official: null,
  style: '',
  prompt: '',
})

export const asStyle = (value: unknown): CharacterStyle =>
  CHARACTER_STYLES.find((style) => style === value) ?? ''

/** A draft out of whatever was stored, field by field. */
export function readCharacterDraft(value: unknown): CharacterDraft | null {
  if (!isRecord(value)) return null
  const { step, photos, official, style, prompt } = value
  const texts = Array.isArray(photos) ? photos.filter((photo) => typeof photo === 'string') : []
  return {
    step: step === 2 ? 2 : 1,
    photos: texts.slice(0, CHARACTER_REFS_MAX),
    official: readCharacter(official),
    style: asStyle(style),
    prompt: cutText(asText(prompt), CHARACTER_PROMPT_MAX),
  }
}

/** What was sent, to be written on. */
export function draftOf({ photos, official, style, prompt }: CharacterBrief): CharacterDraft {
  return { step: 2, photos: [...photos], official, style: asStyle(style), prompt }
}

export function hasContent({ photos, official, style, prompt }: CharacterBrief): boolean {
  return photos.length > 0 || official !== null || style !== '' || prompt.trim() !== ''
}

/** The pictures that are shown as references, the official character's first. */
export function referencesOf({ official, photos }: CharacterBrief): string[] {
  return official ? [official.url, ...photos] : [...photos]
}

export function removeReference(draft: CharacterDraft, index: number): void {
  if (draft.official && index === 0) draft.official = null
  else draft.photos.splice(draft.official ? index - 1 : index, 1)
  if (referencesOf(draft).length === 0) draft.step = 1
}

export function isPromptFine(prompt: string): boolean {
  const length = typedLength(prompt)
  return length > 0 && length <= CHARACTER_PROMPT_MAX
}
