import { characterCount } from '@/core/text/lengths'
import { trimmed } from '@/core/text/trimmed'

export const APPEAL_REASON_MAX = 2000

/** What is wrong with the note of an appeal, as a text's key; empty when it can be sent. */
export function appealProblem(note: string): '' | 'pr.appealRequired' | 'pr.appealTooLong' {
  const length = characterCount(trimmed(note))
  if (!length) return 'pr.appealRequired'
  return length > APPEAL_REASON_MAX ? 'pr.appealTooLong' : ''
}
