import { userKey } from '@/core/storage/storedRecord'
import { workStorage } from '@/core/storage/workStorage'
import { sameCharacterJob } from '@/generation/characterJob'
import { hasContent, readCharacterDraft, type CharacterBrief, type CharacterDraft } from './characterDraft'

const BLOCKED = 'blocked'
const keyOf = (userId: number | undefined) => userKey('tarvo-character-creator-v1', userId)

/**
 * The draft that a merchant has left. Unlike other stored records, one that does not read is no missing one: it stays
 * until the merchant gives it up.
 */
export function readStoredDraft(
  userId: number | undefined,
): CharacterDraft | 'none' | 'blocked' | 'unreadable' {
  const stored = workStorage().read(keyOf(userId), BLOCKED)
  if (stored === BLOCKED) return 'blocked'
  try {
    const value: unknown = JSON.parse(stored ?? 'null')
    return value ? (readCharacterDraft(value) ?? 'unreadable') : 'none'
  } catch {
    return 'unreadable'
  }
}

/** False when the phone refuses to keep it. */
export function storeDraft(userId: number | undefined, draft: CharacterDraft): boolean {
  if (!hasContent(draft) && draft.step === 1) return workStorage().remove(keyOf(userId))
  const { step, photos, official, style, prompt } = draft
  return workStorage().write(keyOf(userId), JSON.stringify({ step, photos, official, style, prompt }))
}

/** Its character is being made, and the job holds all of it. */
export function forgetStoredDraft(userId: number | undefined, made: CharacterBrief): void {
  const stored = readStoredDraft(userId)
  if (typeof stored === 'object' && sameCharacterJob(stored, made)) workStorage().remove(keyOf(userId))
}
