/** A label of a drawing: what of the text is written, and how large. */
export interface FittedText {
  text: string
  size: number
}

const NARROW = /[ il.,:;'|!]/
const WIDE = /[A-Z0-9mw+$%&@#]/
const ELLIPSIS = '…'

/** About how many ems a character takes; measuring hundreds of labels would hold the page up. */
function characterWidth(character: string): number {
  if ((character.codePointAt(0) ?? 0) >= 0x2e80) return 1
  if (NARROW.test(character)) return 0.3
  return WIDE.test(character) ? 0.66 : 0.55
}

function textWidth(text: string): number {
  return [...text].reduce((width, character) => width + characterWidth(character), 0)
}

function cutToWidth(text: string, room: number): string {
  let width = characterWidth(ELLIPSIS)
  let kept = ''
  for (const character of text) {
    width += characterWidth(character)
    if (width > room) break
    kept += character
  }
  return kept && kept + ELLIPSIS
}

/** One line that shrinks first, down to `smallest`, and only then loses its end. */
export function fitText(text: string, widest: number, largest: number, smallest = largest): FittedText {
  const ems = textWidth(text) || 1
  const size = Math.max(smallest, Math.min(largest, widest / ems))
  return { text: ems * size > widest ? cutToWidth(text, widest / size) : text, size }
}
