import { afterEach, expect, it, vi } from 'vitest'
import type { CanvasTextLayer } from '@/ads/canvas/canvasDoc'
import { createBlankCanvasDoc, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import { ensureCanvasFonts, followCanvasFonts, fontFamilyOf } from './fonts'
import { createTextMeasurer } from './measureText'
import { fitTextFontSize, layOutText } from './textLayout'
import { wrapTextLines } from './wrapTextLines'

const doc = createBlankCanvasDoc()
const text = (words: string, fields: Partial<CanvasTextLayer> = {}): CanvasTextLayer => ({
  ...createTextLayer(doc, 'headline', words),
  ...fields,
})

/** Every character as wide as the letters are high. */
const square = (words: string, fontSize: number) => [...words].length * fontSize

it.each([
  ['Only today', 7, ['Only', 'today']],
  ['Only today!', 10, ['Only', 'today!']],
  ['Crème brûlée', 9, ['Crème', 'brûlée']],
  ['Bonjour !', 8, ['Bonjou', 'r !']],
  ['Strawberries', 5, ['Straw', 'berri', 'es']],
  ['Today!', 5, ['Toda', 'y!']],
  ['今日特價優惠', 4, ['今日特價', '優惠']],
  ['今日特價！', 4, ['今日特', '價！']],
  ['全場「新品」', 3, ['全場', '「新', '品」']],
  ['特價$128起', 5, ['特價', '$128起']],
  ['عرض اليوم', 6, ['عرض', 'اليوم']],
  ['Tea  for two', 3, ['Tea', 'for', 'two']],
  ['a\r\n\nb', 9, ['a', '', 'b']],
  ['', 9, ['']],
])('breaks %j at %i characters', (words, most, lines) => {
  expect(wrapTextLines(words, most * 20, (part) => square(part, 20))).toEqual(lines)
})

it.each([
  ['as set, where it fits', text('Tea'), 86],
  ['rounded, where nothing is fitted', text('Tea'.repeat(99), { autoFit: false, fontSize: 48.6 }), 49],
  ['the largest that fits', text('Strawberries', { maxLines: 1 }), 74],
  [
    'smaller on a pill, which keeps room at its ends',
    text('Strawberries', { maxLines: 1, highlightColor: 'red' }),
    73,
  ],
  ['the smallest allowed, where none fits', text('Tea '.repeat(75)), 34],
  ['never below 14', text('Tea '.repeat(75), { minFontSize: 0 }), 14],
])('sizes letters %s', (_, layer, size) => {
  expect(fitTextFontSize(layer, square)).toBe(size)
})

it('writes each paragraph in its own direction', () => {
  const lines = layOutText(
    text('50% خصم WiFi مجاني\nOnly today!', { width: 320, autoFit: false, fontSize: 40 }),
    square,
  )
  expect(lines.lines).toEqual([
    { text: '50% خصم', direction: 'rtl' },
    { text: 'WiFi', direction: 'rtl' },
    { text: 'مجاني', direction: 'rtl' },
    { text: 'Only', direction: 'ltr' },
    { text: 'today!', direction: 'ltr' },
  ])
})

it('keeps figures and marks beside the letters that they follow, on the next line too', () => {
  const lines = layOutText(
    text('هاتف iPhone 15 Pro، الآن', { width: 460, autoFit: false, fontSize: 40 }),
    square,
  )
  expect(lines.lines.map((line) => line.text)).toEqual(['هاتف iPhone', '\u200E15 Pro،\u200F', 'الآن'])
})

it.each([
  ['اتصل +971 50 123 4567 الآن', 'اتصل [+971 50 123 4567] الآن'],
  ['(هاتف 04-123 4567)', '(هاتف [04-123 4567])'],
  ['هاتف: (04) 123-4567، 2345 6789', 'هاتف: [(04) 123-4567]، [2345 6789]'],
  ['واتساب ٠٥٠ ١٢٣ ٤٥٦٧', 'واتساب [٠٥٠ ١٢٣ ٤٥٦٧]'],
  ['من 10:00 - 22:00، 1500-2000 درهم، حتى 24-12-2026', 'من 10:00 - 22:00، 1500-2000 درهم، حتى 24-12-2026'],
])('keeps the groups of a phone number in their order: %s', (words, drawn) => {
  const { lines } = layOutText(text(words, { width: 4000, autoFit: false, fontSize: 40 }), square)
  expect(lines[0]?.text.replace(/\u2066\u202D/g, '[').replace(/\u202C\u2069/g, ']')).toBe(drawn)
})

it.each([
  ['AB', 116],
  ['عر', 112],
  ['特價', 200],
])('estimates the width of %s where nothing can be drawn', (words, width) => {
  expect(createTextMeasurer()(words, 100, 'bold', fontFamilyOf('sans'))).toBeCloseTo(width)
})

afterEach(() => vi.useRealTimers())

it('asks for the faces of a document, and waits for none that does not come', async () => {
  vi.useFakeTimers()
  const load = vi.fn((font: string) =>
    font.includes('Serif') ? Promise.reject(new Error()) : new Promise(() => {}),
  )
  Object.defineProperty(document, 'fonts', { value: { load }, configurable: true })
  await ensureCanvasFonts(doc)
  expect(load).not.toHaveBeenCalled()

  const layers = [text('Tea'), text('Tea', { fontPreset: 'serif', fontWeight: 'normal' }), text('شاي')]
  const ready = vi.fn()
  void ensureCanvasFonts({ ...doc, layers }).then(ready)
  expect(load.mock.calls).toEqual([
    ['bold 48px "Noto Sans HK"'],
    ['normal 48px "Noto Serif TC"'],
    ['bold 48px "IBM Plex Sans Arabic"', 'عربي'],
    ['normal 48px "IBM Plex Sans Arabic"', 'عربي'],
  ])
  await vi.advanceTimersByTimeAsync(2499)
  expect(ready).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(ready).toHaveBeenCalled()
  Reflect.deleteProperty(document, 'fonts')
})

it('tells when a face of the shown document has come, once', async () => {
  const load = vi.fn(() => Promise.resolve())
  Object.defineProperty(document, 'fonts', { value: { check: () => false, load }, configurable: true })
  const come = vi.fn()
  const show = followCanvasFonts(come)
  show({ ...doc, layers: [text('Tea')] })
  show({ ...doc, layers: [text('Tea for two')] })
  await Promise.resolve()
  expect([load.mock.calls.length, come.mock.calls.length]).toEqual([1, 1])
  Reflect.deleteProperty(document, 'fonts')
})
