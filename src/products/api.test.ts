/*
 * Checks how product records are read and shown, and how failed saves are told apart. Media and
 * prices are tested through the text they lead to, errors through their code and reason together.
 */
import { expect, it } from 'vitest'
import { ApiError } from '@/core/http/errors'
import { conflictProductOf, isProductNotFound } from './api'
import { productPriceText } from './productPrice'
import { productMediaList, readProduct, type Product } from './productRecord'

const photo = { type: 'image', url: 'a.jpg' } as const

// An empty `media` list still wins over the older `images`, so removed photos do not come back.
// The older lists are used when `media` is absent, and they too may be kept as JSON text.
it.each<[string, Partial<Product>, string[]]>([
  ['its media, without what is none', { media: [photo, { type: 'image', url: '' }] }, ['image a.jpg']],
  ['media that are kept as text', { media: JSON.stringify([photo]) }, ['image a.jpg']],
  [
    'the older lists, films last',
    { images: '["b.jpg",""]', videos: ['c.mp4'] },
    ['image b.jpg', 'video c.mp4'],
  ],
  ['nothing once all media were removed', { media: [], images: ['b.jpg'] }, []],
  ['nothing of a text that is no list', { media: '{', images: 'b.jpg' }, []],
])('a product shows %s', (_, product, shown) => {
  expect(productMediaList(product).map(({ type, url }) => `${type} ${url}`)).toEqual(shown)
})

// A price of 0 reads as free only when `priceOnRequest` is explicitly false; without that field it
// is on request. Cents appear only when there are some: 45.5 becomes 45.50, 52 stays 52.
it.each<[Partial<Product>, string]>([
  [{ price: 52 }, 'HK$52'],
  [{ price: 52, discountPrice: 45.5 }, 'HK$45.50'],
  [{ price: 52, discountPrice: 52 }, 'HK$52'],
  [{ price: 0, priceOnRequest: false }, 'Free'],
  [{ price: null, priceOnRequest: true }, 'Price on request'],
  [{ price: 0 }, 'Price on request'],
])('a product with %o costs %s', (prices, text) => {
  expect(productPriceText({ id: 1, storeId: 1, name: 'Tea', ...prices })).toBe(text)
})

it('reads a product without a name as one with an empty name', () => {
  expect([{ id: 7, name: null }, { id: 7 }, null].map(readProduct)).toEqual([
    { id: 7, name: '' },
    { id: 7, name: '' },
    null,
  ])
})

it('knows why a product could not be saved', () => {
  const product = { id: 7, name: 'Tea' }
  const conflict = new ApiError('', { code: 409, data: { reason: 'product_conflict', product } })
  const gone = new ApiError('', { code: 404, data: { reason: 'product_not_found' } })
  expect([conflictProductOf(conflict), isProductNotFound(conflict)]).toEqual([product, false])
  expect([conflictProductOf(gone), isProductNotFound(gone)]).toEqual([null, true])
  // Code and reason match here, but there is no product to read, so the caller gets null just as
  // for another kind of failure.
  const halfTold = new ApiError('', { code: 409, data: { reason: 'product_conflict' } })
  expect(conflictProductOf(halfTold)).toBeNull()
})
