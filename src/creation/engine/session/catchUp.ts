import { isRecord, plainCopy } from '@/core/records'
import { stableStringify } from '@/core/stableStringify'
import type { CreationDraft } from '../draft/creationDraft'

type Fields = Record<string, unknown>

export const isSame = (a: unknown, b: unknown) => stableStringify(a) === stableStringify(b)

/** Brings a draft up to what stands elsewhere. What was changed in it since `base` stays as it is. */
export function catchUp(draft: CreationDraft, base: CreationDraft, elsewhere: CreationDraft): void {
  takeUnchanged(draft as unknown as Fields, base as unknown as Fields, { ...plainCopy(elsewhere) })
}

function takeUnchanged(mine: Fields, base: Fields, theirs: Fields): void {
  for (const field of new Set([...Object.keys(mine), ...Object.keys(theirs)])) {
    const [own, known, other] = [mine[field], base[field], theirs[field]]
    if (isSame(own, other)) continue
    if (!isSame(own, known)) {
      // What was typed in the chat and not sent says nothing about its other answers.
      if (field === 'dialogue' && isRecord(own) && isRecord(known) && isRecord(other))
        takeUnchanged(own, known, other)
    } else mine[field] = other
  }
}
