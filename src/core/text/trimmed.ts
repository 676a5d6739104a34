const unseen = /^[\s\p{Default_Ignorable_Code_Point}\p{Cc}\u2800]*$/u

/** What was typed without the blanks around it. Empty when nothing of it can be seen, as of a pasted direction mark. */
export function trimmed(text: string): string {
  return unseen.test(text) ? '' : text.trim()
}
