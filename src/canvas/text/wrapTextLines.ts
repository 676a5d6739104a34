import { visibleCharacters } from '@/core/text/lengths'

/** Written without blanks: a line may end before and after each character. */
const STANDS_ALONE =
  /^[\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Bopo}\p{Emoji_Presentation}\u3000-\u303F\uFF01-\uFF60]/u
const MARK = /^[!?,.:;%…·،؛؟、。，．：；！？％ー々]/u
const OPENING = /^[\p{Ps}\p{Pi}]/u
const CLOSING = /^[\p{Pe}\p{Pf}]/u
const leansBack = (character: string) => character === ' ' || MARK.test(character) || CLOSING.test(character)

function mayBreak(before: string, after: string): boolean {
  if (MARK.test(after)) return false
  if (before === ' ') return true
  if (OPENING.test(before) || CLOSING.test(after)) return false
  return STANDS_ALONE.test(before) || STANDS_ALONE.test(after)
}

/** How much of a line stays on it when its last character is one too many. */
function lineEnd(line: readonly string[]): number {
  const last = line.length - 1
  if (line[last] === ' ') return line.length
  for (let end = last; end > 0; end -= 1) {
    if (mayBreak(line[end - 1] ?? '', line[end] ?? '')) return end
  }
  // A word wider than the box is cut, but leaves no mark alone.
  for (let end = last; end > 0; end -= 1) {
    if (!leansBack(line[end] ?? '')) return end
  }
  return last
}

function wrapParagraph(paragraph: string, width: number, measure: (text: string) => number): string[] {
  const lines: string[] = []
  let rest = visibleCharacters(paragraph)
  // The lines of a text hold about as much as each other: to begin with the last length spares most measuring.
  let length = 1
  while (rest.length) {
    const fits = (count: number) => measure(rest.slice(0, count).join('')) <= width
    length = Math.min(length, rest.length)
    while (length < rest.length && fits(length + 1)) length += 1
    while (length > 1 && !fits(length)) length -= 1

    const end = length < rest.length ? lineEnd(rest.slice(0, length + 1)) : length
    const line = rest.slice(0, end).join('').trimEnd()
    if (line) lines.push(line)
    const next = rest.findIndex((character, at) => at >= end && character !== ' ')
    rest = next < 0 ? [] : rest.slice(next)
  }
  return lines.length ? lines : ['']
}

/** Breaks a text into the lines that are drawn. Words stay whole where they can, and keep their marks. */
export function wrapTextLines(text: string, maxWidth: number, measure: (text: string) => number): string[] {
  const width = Math.max(20, maxWidth)
  return text.split(/\r?\n/).flatMap((paragraph) => wrapParagraph(paragraph, width, measure))
}
