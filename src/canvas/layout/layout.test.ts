/*
 * Pins the geometry of turning a vertical page to horizontal, and of catching guide lines while a
 * layer is dragged. The first tests pass layers through relayoutForOrientation and compare the
 * resulting boxes and font sizes. The last one runs a table of moving boxes against the canvas and
 * a single other box.
 */
import { expect, it } from 'vitest'
import type { CanvasDoc, CanvasLayer } from '@/ads/canvas/canvasDoc'
import { createArtworkDoc, createBlankCanvasDoc, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import { relayoutForOrientation } from './relayout'
import { snapToGuides } from './snapToGuides'

const artwork = createArtworkDoc({ src: 'https://a/b.png' })
const headline = createTextLayer(artwork, 'headline', 'Tea')
const price = createTextLayer(artwork, 'price', '$3')
const page = (...layers: CanvasLayer[]): CanvasDoc => ({ ...artwork, layers: [...artwork.layers, ...layers] })
/**
 * The artwork's own picture comes first in the result, so added layers start at index 1.
 */
const lying = (...layers: CanvasLayer[]) => relayoutForOrientation(page(...layers), 'horizontal').layers

it('stretches the picture behind and puts the rest into the middle', () => {
  const [picture, text] = lying(headline)
  expect(picture).toMatchObject({ x: 0, y: 0, width: 1920, height: 1080 })
  // A lone headline hits the largest scale, 1.35, before it fills 92% of either side.
  expect(text).toMatchObject({ x: 347.8, y: 384.8, fontSize: 116, minFontSize: 46 })
})

it('keeps layers together as one block', () => {
  const [, text, amount] = lying(headline, price)
  // Here the height decides: the block takes 0.92 * 1080 = 993.6, which leaves 43.2 above and
  // below.
  expect(text).toMatchObject({ x: 653.3, y: 43.2, width: 613.5, height: 155.6, fontSize: 58 })
  expect(amount).toMatchObject({ x: 799.4, y: 952.3, width: 321.3, height: 84.5, fontSize: 41 })
})

it('keeps the margin of a panel, unless it is turned', () => {
  const panel = { ...headline, role: 'decor', x: 40, y: 40, width: 1000, height: 1840 } as const
  expect(lying(panel)[1]).toMatchObject({ x: 40, y: 40, width: 1840, height: 1000 })
  // Turned by 5 degrees it counts as content: 0.92 * 1080 / 1840 = 0.54 scales its height to
  // 993.6.
  expect(lying({ ...panel, rotation: 5 })[1]?.height).toBeLessThan(1000)
})

it('leaves layers where they are when none of them can be seen', () => {
  const layers = [
    { ...headline, visible: false },
    { ...price, text: ' ' },
  ]
  expect(lying(...layers).slice(1)).toEqual(layers)
})

it('leaves a document alone that lies so already', () => {
  expect(relayoutForOrientation(page(headline), 'vertical')).toEqual(page(headline))
})

const canvas = createBlankCanvasDoc()
/**
 * At 20 wide, a box offers its start, start + 10 and start + 20 to be caught.
 */
const box = (x: number, y: number) => ({ x, y, width: 20, height: 20 })

it.each([
  ['the edge', box(5, 300), { x: 0, y: 300, guides: [{ axis: 'x', pos: 0 }] }],
  ['the middle', box(530, 300), { x: 530, y: 300, guides: [{ axis: 'x', pos: 540 }] }],
  ['an edge 12 pixels away', box(12, 300), { x: 0, guides: [{ axis: 'x' }] }],
  ['nothing 13 pixels away', box(13, 300), { x: 13, y: 300, guides: [] }],
  ['lines both ways', box(5, 7), { x: 0, y: 0, guides: [{ axis: 'x' }, { axis: 'y' }] }],
  ['the nearest of several', box(196, 300), { x: 200, guides: [{ axis: 'x', pos: 200 }] }],
])('catches %s', (_, moving, snapped) => {
  // The other box has lines at 200, 250.5 and 301 on the x axis. From 196, the left edge is 4 away
  // from 200 and the middle 6, so the edge wins. Matching also compares the length of the guides
  // array, so an extra guide fails.
  expect(snapToGuides(moving, [{ x: 200, y: 900, width: 101, height: 101 }], canvas)).toMatchObject(snapped)
})
