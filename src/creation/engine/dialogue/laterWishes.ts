import type { CreationDraft } from '../draft/creationDraft'
import type { DialogueState } from './dialogueState'
import { linesOf } from './textLines'

/** What was said last, as far as it still stands. */
export function laterWishes({ requirements, theme, facts, style, dialogue }: CreationDraft): string[] {
  const standing = [requirements, theme, facts, style].flatMap(linesOf)
  return dialogue?.laterWishes?.filter((line) => standing.includes(line)) ?? []
}

/** Of what is settled after wishes for the whole, the draft knows that it came later. */
export function noteLater(
  { laterWishes }: Pick<DialogueState, 'laterWishes'>,
  ...texts: (string | undefined)[]
): void {
  laterWishes?.push(...texts.flatMap(linesOf))
}
