import type { CanvasTextLayer } from '@/ads/canvas/canvasDoc'
import { containsArabic, fontFamilyOf } from './fonts'
import type { TextMeasureFn } from './measureText'
import { findPhoneNumbers } from './phoneNumbers'
import { wrapTextLines } from './wrapTextLines'

export interface TextLine {
  text: string
  /** Of its paragraph: an Arabic one stays so where a line begins with a Latin name. */
  direction: 'ltr' | 'rtl'
}

/** A pill keeps room at its ends. */
const lineWidth = ({ width, highlightColor }: CanvasTextLayer) => (highlightColor ? width - 24 : width)

function wrapped(
  layer: CanvasTextLayer,
  text: string,
  fontSize: number,
  width: number,
  measure: TextMeasureFn,
) {
  const family = fontFamilyOf(layer.fontPreset)
  return wrapTextLines(text, width, (part) => measure(part, fontSize, layer.fontWeight, family))
}

/** The largest size at which the text keeps to its box and its lines, or the smallest one allowed. */
export function fitTextFontSize(layer: CanvasTextLayer, measure: TextMeasureFn): number {
  const { text, minFontSize, maxLines, lineHeight, height } = layer
  const size = Math.round(layer.fontSize)
  if (!layer.autoFit || !text.trim()) return size

  const width = Math.max(24, Math.min(lineWidth(layer), layer.width - 8))
  const fits = (fontSize: number) => {
    const lines = wrapped(layer, text, fontSize, width, measure).length
    return (!maxLines || lines <= maxLines) && lines * fontSize * lineHeight <= Math.max(24, height) + 2
  }
  if (fits(size)) return size

  let best = Math.min(size, Math.max(14, Math.round(minFontSize)))
  let tooLarge = size
  while (tooLarge - best > 1) {
    const middle = Math.floor((best + tooLarge) / 2)
    if (fits(middle)) best = middle
    else tooLarge = middle
  }
  return best
}

function directionOf(paragraph: string): TextLine['direction'] {
  const [letter = ''] = /\p{L}/u.exec(paragraph) ?? []
  return containsArabic(letter) ? 'rtl' : 'ltr'
}

const markOf = (letter = '') => letter && (containsArabic(letter) ? '\u200F' : '\u200E')

/** Between Arabic words, the groups of a phone number would change places; those of Arabic digits do so anywhere. */
function withPhoneNumbers(paragraph: string, start: number, end: number): string {
  let text = ''
  let at = start
  for (const [from, to] of findPhoneNumbers(paragraph)) {
    if (from >= end || to <= start) continue
    const [first, last] = [Math.max(from, start), Math.min(to, end)]
    text += `${paragraph.slice(at, first)}\u2066\u202D${paragraph.slice(first, last)}\u202C\u2069`
    at = last
  }
  return text + paragraph.slice(at, end)
}

/**
 * Each line is drawn by itself, but a figure or a mark at its end stands on the side that the letters of the next line
 * give it: "iPhone" and below it "15 Pro", not "Pro 15".
 */
function linesOf(paragraph: string, lines: readonly string[]): TextLine[] {
  const direction = directionOf(paragraph)
  if (!containsArabic(paragraph)) return lines.map((text) => ({ text, direction }))
  let end = 0
  return lines.map((line) => {
    const start = paragraph.indexOf(line, end)
    end = start + line.length
    const before = /^\P{L}/u.test(line) ? paragraph.slice(0, start).match(/\p{L}/gu)?.at(-1) : ''
    const after = /\P{L}$/u.test(line) ? /\p{L}/u.exec(paragraph.slice(end))?.[0] : ''
    return { text: markOf(before) + withPhoneNumbers(paragraph, start, end) + markOf(after), direction }
  })
}

/** The size and the lines in which a text is drawn. */
export function layOutText(
  layer: CanvasTextLayer,
  measure: TextMeasureFn,
): { fontSize: number; lines: TextLine[] } {
  const fontSize = fitTextFontSize(layer, measure)
  const lines = layer.text.split(/\r?\n/).flatMap((paragraph) => {
    return linesOf(paragraph, wrapped(layer, paragraph, fontSize, lineWidth(layer), measure))
  })
  return { fontSize, lines }
}
