const segmenter = new Intl.Segmenter(undefined, { granularity: 'grapheme' })

/** The text's first characters, at most `units` UTF-16 code units long; never half an emoji or a lone accent. */
export function cutText(text: string, units: number): string {
  if (text.length <= units) return text
  let end = 0
  for (const { index, segment } of segmenter.segment(text)) {
    if (index + segment.length > units) break
    end = index + segment.length
  }
  return text.slice(0, end)
}

/** The characters as a reader sees them: an accent belongs to its letter, an emoji is one. */
export function visibleCharacters(text: string): string[] {
  return Array.from(segmenter.segment(text), ({ segment }) => segment)
}

/** As the service counts: an emoji is one or a few, and not twice as many. */
export function characterCount(text: string): number {
  return [...text].length
}

/** Of what somebody types: the blanks around it are not sent. */
export const typedLength = (text: string) => characterCount(text.trim())
