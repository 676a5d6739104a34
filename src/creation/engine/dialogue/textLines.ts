export const linesOf = (text = '') =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)

/** Of a text that is mostly known, the lines that aren't. */
export function otherLines(text: string, known: string): string {
  const lines = linesOf(known)
  return linesOf(text)
    .filter((line) => !lines.includes(line))
    .join('\n')
}
