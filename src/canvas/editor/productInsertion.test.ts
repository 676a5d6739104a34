/*
 * Covers both ways in which products get onto a canvas: into the places of a template, and as
 * layers of their own. The two products differ on purpose: soup has a photo and a discount, tea
 * has only a video and a price of 0.
 */
import { expect, it } from 'vitest'
import { createBlankCanvasDoc, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import type { Product } from '@/products/productRecord'
import { insertProducts } from './productInsertion'

const photo = { type: 'image' as const, url: 'https://media.example/soup.jpg' }
const soup: Product = { id: 1, storeId: 5, name: 'Soup', price: 40, discountPrice: 32, media: [photo] }
const tea: Product = {
  id: 2,
  storeId: 5,
  name: 'Tea',
  price: 0,
  media: [{ type: 'video', url: 'https://a/1.mp4' }],
}

const blank = createBlankCanvasDoc()
const withLayers = (count: number) => ({
  ...blank,
  layers: Array.from({ length: count }, () => createTextLayer(blank, 'decor', 'x')),
})
const template = { ...blank, layers: [createTextLayer(blank, 'price'), createTextLayer(blank, 'headline')] }

// A price of 0 reads as free only where `priceOnRequest` is explicitly false; tea as it stands,
// without that field, is on request.
it.each([
  ['that customers pay', soup, 'HK$32'],
  ['of what is free', { ...tea, priceOnRequest: false }, 'Free'],
  ['on request', tea, 'Price on request'],
  ['that isn’t set', { ...tea, price: null, priceOnRequest: false }, ''],
])('fills the places of a template, with the price %s', (_, product, price) => {
  const { doc, result } = insertProducts(template, [product], true)
  expect(doc.layers).toMatchObject([{ text: price }, { text: product.name }])
  expect(result).toBe('canvasEd.slotsFilled')
})

// The numbers are the layers before and after. From 23, tea's name makes 24 and soup finds no
// room, so the result still speaks of a product without a picture.
it.each([
  ['a picture and a name each', 0, [tea, soup], 3, 'canvasEd.productAdded', false],
  ['only names', 0, [tea], 1, 'canvasEd.productNoImage', false],
  ['as many as there is room for', 23, [tea, soup], 24, 'canvasEd.productNoImage', true],
  ['none on a full canvas', 24, [soup], 24, null, true],
])('adds layers elsewhere: %s', (_, before, products, after, result, isFull) => {
  const insertion = insertProducts(withLayers(before), products, false)
  expect(insertion).toMatchObject({ result, isFull })
  expect(insertion.doc.layers).toHaveLength(after)
  // With a null result the expression is null itself, so a full canvas must name no newest layer.
  expect(insertion.newestId).toBe(result && insertion.doc.layers.at(-1)?.id)
})
