const segments = new Intl.Segmenter('zh', { granularity: 'word' })

const WIDTHS: readonly (readonly [RegExp, number])[] = [
  [/[\u2e80-\u9fff\uff00-\uffef]/, 1],
  [/\s/, 0.28],
  [/[A-Z$0-9]/, 0.68],
  [/\p{Script=Arabic}/u, 0.6],
]

/** About how wide a text gets, in heights of its letters; rather more than less. */
export const emsOf = (text: string) =>
  [...text].reduce((sum, letter) => sum + (WIDTHS.find(([kind]) => kind.test(letter))?.[1] ?? 0.6), 0)

/** Punctuation and blanks stay with the word before them. */
function wordsOf(text: string): string[] {
  const words: string[] = []
  for (const { segment, isWordLike } of segments.segment(text)) {
    if (isWordLike || words.length === 0) words.push(segment)
    else words[words.length - 1] += segment
  }
  return words
}

function broken(words: readonly string[], ems: number): string[] {
  const lines: string[] = []
  for (const word of words) {
    const line = lines.at(-1)
    if (line !== undefined && emsOf((line + word).trimEnd()) <= ems) lines[lines.length - 1] = line + word
    else lines.push(word)
  }
  return lines.map((line) => line.trimEnd())
}

/** A text in lines of about the same length, in letters so small that it takes no more lines than it may. */
export function setInLines(text: string, size: number, width: number, most: number) {
  const words = wordsOf(text)
  const isTooWide = (lines: readonly string[]) =>
    lines.length > most || lines.some((line) => emsOf(line) * size > width)
  while (isTooWide(broken(words, width / size)) && size > 18) size -= 2
  const { length } = broken(words, width / size)
  let ems = emsOf(text) / length
  while (broken(words, ems).length > length) ems += 0.25
  return { size, lines: broken(words, ems) }
}
