/*
 * Pins down how stored canvas documents are repaired, how a ratio becomes an orientation and where
 * new layers are placed. Most cases send raw values through `normalizeCanvasDoc`, with `layersOf`
 * and `layer` wrapping them in a minimal document of version 1. Documents from the creating
 * functions are read back as well, which ties the defaults of those functions to the bounds of the
 * reader.
 */
import { expect, it } from 'vitest'
import { orientationFromRatio } from './canvasDoc'
import { createArtworkDoc, createBlankCanvasDoc, createImageLayer, createTextLayer } from './newCanvasDoc'
import { normalizeCanvasDoc } from './readCanvasDoc'

const layersOf = (...layers: unknown[]) => normalizeCanvasDoc({ version: 1, layers })?.layers
/**
 * Text is the default type; a `type` among the fields replaces it because they are spread later.
 */
const layer = (fields: object) => layersOf({ type: 'text', ...fields })?.[0]

it.each([null, [], 'text', {}, { version: 2 }, { version: '1' }])('reads %j as no document', (value) => {
  expect(normalizeCanvasDoc(value)).toBeNull()
})

it('gives a document the size of its orientation', () => {
  // `landscape` is a word for ratios, not a stored orientation, so this document falls back to
  // vertical. The stored width of 500 is ignored in both cases.
  expect(normalizeCanvasDoc({ version: 1, width: 500, orientation: 'landscape' })).toEqual({
    ...createBlankCanvasDoc('vertical'),
  })
  expect(normalizeCanvasDoc({ version: 1, width: 500, orientation: 'horizontal' })).toMatchObject({
    width: 1920,
    height: 1080,
  })
})

it('leaves a document alone that is as it should be', () => {
  const doc = createArtworkDoc({ src: 'https://a/b.png', ratio: '16:9' })
  doc.layers.push(createTextLayer(doc, 'headline', 'Tea'), createTextLayer(doc, 'price', '$3'))
  doc.layers.push(createImageLayer(doc, 'https://a/c.png', 'logo', 'Our logo'))
  // This fails as soon as a creating function uses a value that the reader would clamp, round or
  // drop.
  expect(normalizeCanvasDoc(doc)).toEqual(doc)
})

it('keeps forty layers, not counting what is none', () => {
  // Every sixth entry from the first is a `film`, which leaves 50 texts for 40 places. Fallback
  // ids count places in the stored list, so the first text, at index 1, is `layer-2`.
  const layers = Array.from({ length: 60 }, (_, at) => ({ type: at % 6 ? 'text' : 'film' }))
  const kept = layersOf(...layers)
  expect(kept).toHaveLength(40)
  expect(kept?.[0]?.id).toBe('layer-2')
})

it('gives each layer an id of its own', () => {
  // Both ids are `a` once trimmed. The first layer keeps it and the second gets a new one that
  // begins with its type.
  const [first, second] = layersOf({ type: 'rect', id: 'a ' }, { type: 'rect', id: ' a' }) ?? []
  expect(first?.id).toBe('a')
  expect(second?.id).toMatch(/^rect-./)
})

// Each row names just the fields it is about. A width of 0 counts as absent and gives 200, but a
// height of 10 is there and is raised to 16. Half of font size 20 would be 10, so the minimum
// becomes 18; at font size 16 that 18 is lowered to 16.
it.each([
  [{}, { opacity: 1, width: 200, height: 120, role: 'decor', fontSize: 48, minFontSize: 24, autoFit: false }],
  [
    { opacity: 'clear', width: 0, height: 10, rotation: 270 },
    { opacity: 0, width: 200, height: 16, rotation: 180 },
  ],
  [
    { opacity: 1.5, x: '12.25', y: {} },
    { opacity: 1, x: 12.3, y: 0 },
  ],
  [{ fontSize: 20 }, { minFontSize: 18 }],
  [{ fontSize: 16 }, { minFontSize: 16 }],
  [
    { strokeWidth: 99, lockedForMerchant: 1, visible: 0 },
    { strokeWidth: 30, lockedForMerchant: true, visible: true },
  ],
  [{ type: 'rect', strokeWidth: 99 }, { strokeWidth: 40 }],
  [
    { type: 'image', fit: 'stretch', panX: 'left' },
    { fit: 'cover', panX: 0, panY: 50, zoom: 1, src: '' },
  ],
])('reads a layer with %j', (stored, read) => {
  expect(layer(stored)).toMatchObject(read)
})

it('leaves out options that are empty', () => {
  const read = layer({ name: ' ', stroke: ' ', strokeWidth: 0, shadowBlur: -1, highlightColor: null })
  for (const option of ['name', 'stroke', 'strokeWidth', 'shadowBlur', 'highlightColor']) {
    expect(read).not.toHaveProperty(option)
  }
})

it('cuts texts and names between characters', () => {
  // The bowl takes two UTF-16 units. After 59 letters, a plain cut at 60 units would leave half of
  // it, so it has to go as a whole.
  expect(layer({ text: '🍜'.repeat(301) })).toHaveProperty('text', '🍜'.repeat(300))
  expect(layer({ name: `${'a'.repeat(59)}🍜` })).toHaveProperty('name', 'a'.repeat(59))
})

it('keeps how the picture behind everything is fitted', () => {
  const backgroundImage = { src: ' https://a/b.png ', fit: 'stretch' }
  expect(normalizeCanvasDoc({ version: 1, backgroundImage })?.backgroundImage).toEqual({
    src: 'https://a/b.png',
    fit: 'stretch',
    opacity: 1,
  })
  expect(normalizeCanvasDoc({ version: 1, backgroundImage: { src: ' ' } })).not.toHaveProperty(
    'backgroundImage',
  )
})

it.each([
  ['horizontal', ['4:3', '3 : 2', ' LANDSCAPE', '1920:1080']],
  ['vertical', ['1:1', '5:0', '0:5', '9:16', '', null, 'wide']],
] as const)('takes for %s: %j', (orientation, ratios) => {
  // Squares, unreadable ratios and those with a zero side count as vertical.
  expect(ratios.map((ratio) => orientationFromRatio(ratio))).toEqual(ratios.map(() => orientation))
})

it('puts new layers where they belong on either canvas', () => {
  const [upright, lying] = [createBlankCanvasDoc(), createBlankCanvasDoc('horizontal')]
  // The price is 0.44 of 1080 wide, rounded to 475; half of the remaining 605 is 302.5, which
  // rounds to 303.
  expect(createTextLayer(upright, 'price')).toMatchObject({ x: 303, y: 1536, width: 475, height: 125 })
  expect(createTextLayer(lying, 'headline')).toMatchObject({ x: 365, y: 151, width: 1190, height: 194 })
  // Texts have no preset for `logo`, so the layer gets the look of free text and the role `decor`.
  expect(createTextLayer(lying, 'logo')).toMatchObject({ role: 'decor', y: 475, height: 151, autoFit: false })
  expect(createImageLayer(upright, '')).toMatchObject({ x: 238, y: 658, width: 605, height: 605 })
  expect(createImageLayer(lying, '', 'logo')).toMatchObject({ width: 194, fit: 'contain', radius: 0 })
})
