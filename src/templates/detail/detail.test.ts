/*
 * Checks the English texts that creationCost and templateFacts give for small hand-made templates.
 * Each row names only the fields that decide its case, and item() supplies the rest.
 */
import { expect, it } from 'vitest'
import type { TemplateCatalogItem } from '../catalog/item'
import { creationCost } from './creationCost'
import { templateFacts } from './templateFacts'

const prices = { image: 10, video720p: 1200, video1080p: 2000 }
/**
 * The given fields are spread last and so replace the defaults. An empty object stays an image
 * template in 9:16.
 */
const item = (given: object) =>
  ({ kind: 'image', media: 'image', ratios: ['9:16'], ...given }) as unknown as TemplateCatalogItem

// The menu row keeps the default media 'image', which is why it is priced like an image.
it.each([
  [{ kind: 'canvas' }, prices, 'Free · 0 credits'],
  [{ kind: 'menu' }, prices, '10 credits per generation'],
  [{ kind: 'video', media: 'video' }, prices, '720p: 1,200 credits/s · 1080p: 2,000 credits/s'],
  [{ kind: 'video', media: 'video' }, null, 'Uses plan video seconds based on video length'],
  [{}, null, '1 image credit per generation'],
])('%j costs with prices %j: %s', (given, known, value) => {
  expect(creationCost(item(given), known).value).toBe(value)
})

it('gives an example for videos, which are charged by the second', () => {
  expect(creationCost(item({ media: 'video' }), prices).note).toBe(
    'e.g. 5 s at 720p uses 6,000 credits · Members are charged the same',
  )
})

it.each([
  [{ kind: 'layout', layout: { productCount: 1 } }, 'Select 1 product'],
  [{ kind: 'layout', layout: { productCount: 4 } }, 'Select 4 products (with photo or name)'],
  [{ kind: 'canvas', productSlotCount: 0 }, 'Replace text and images directly on the canvas'],
  [{ capabilities: { multipleProducts: false } }, 'Best with 1 featured product and concise selling points'],
])('%j needs: %s', (given, need) => {
  // The single ratio 9:16 yields one orientation, hence 'Portrait' in each row. The last row keeps
  // the kind 'image' and so reaches the check of capabilities.
  expect(templateFacts(item(given)).map(({ value }) => value)).toEqual(['Portrait', need])
})
