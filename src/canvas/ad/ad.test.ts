import { expect, it } from 'vitest'
import type { CanvasDoc, CanvasLayer, LayerRole } from '@/ads/canvas/canvasDoc'
import { createBlankCanvasDoc, createImageLayer, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import { normalizeCanvasDoc } from '@/ads/canvas/readCanvasDoc'
import type { Ad } from '@/core/api/adRecord'
import { buildCanvasAdPayload, listLocalImageSources, resolveSaveLineage } from './canvasAdPayload'
import { buildCanvasWorkSource } from './canvasWorkSource'
import { addProductLayers, asSample, fillProductPlaces, fillStorePlaces } from './productSlots'

const doc = createBlankCanvasDoc()
const made = { creation: { schemaVersion: 2, method: 'template', ratio: '16:9' } }
const pictures = { ...made, generated: { imageUrls: ['a', 'b', 'c'] } }
const work = (contentData: unknown, more: Partial<Ad> = {}): Ad => ({
  id: 5,
  name: ' Lunch ',
  contentData,
  ...more,
})

it.each([
  ['a newer version of its work', ['a'], { src: 'a' }, { parentAdId: 5, revision: 2 }],
  [
    'a work of its own, where it is one of several',
    ['a', 'b', 'c'],
    { src: 'c' },
    { parentAdId: 0, revision: 1 },
  ],
])('opens the picture that was asked for, as %s', (_, imageUrls, picture, lineage) => {
  const source = buildCanvasWorkSource(work({ ...made, generated: { imageUrls } }, { storeId: 3 }), 7)
  expect(source).toMatchObject({
    doc: { orientation: 'horizontal', layers: [picture] },
    sourceKind: 'ai',
    sourceAdId: 5,
    regeneratePath: '/create/template?adId=5',
    ...lineage,
    workName: 'Lunch',
    storeId: 3,
  })
})

it('opens a picture in its shape, and nothing without one', () => {
  expect(buildCanvasWorkSource(work(pictures, { aspectRatio: '9:16' }))?.doc.orientation).toBe('vertical')
  expect(buildCanvasWorkSource(work({}))).toBeNull()
})

it('saves a work so that it opens as it was', () => {
  const origin = { sourceKind: 'canvas_template', sourceTemplateId: 12, templateRevision: 3 } as const
  const lying = createBlankCanvasDoc('horizontal')
  const saved = { ...origin, name: ' Tea ', storeId: 3, renderedUrl: 'p.png', doc: lying }
  const payload = buildCanvasAdPayload({ ...saved, parentAdId: 0, revision: 1, requestId: 'r' })
  expect(payload).toEqual({
    name: 'Tea',
    storeId: 3,
    adType: 'upload',
    aspectRatio: '16:9',
    coverUrl: 'p.png',
    requestId: 'r',
    templateKey: 'canvas--12',
    templateRevision: 3,
    contentData: {
      images: ['p.png'],
      creationUpload: {
        version: 2,
        media: { kind: 'image', url: 'p.png', width: 1920, height: 1080 },
        parentAdId: 0,
        revision: 1,
      },
      canvasEditor: { version: 1, ...origin, templateKey: 'canvas--12', doc: lying },
    },
  })
  expect(buildCanvasWorkSource({ id: 9, ...payload })).toEqual({
    ...origin,
    templateKey: 'canvas--12',
    sourceAdId: 9,
    doc: lying,
    parentAdId: 9,
    revision: 2,
    workName: 'Tea',
    storeId: 3,
  })
})

it.each([
  ['goes on in its store', 5, 5, 'vertical', [40, 3]],
  ['goes on from no store', 0, 6, 'vertical', [40, 3]],
  ['begins anew in another one', 5, 6, 'vertical', [0, 1]],
  ['begins anew when it is turned', 5, 5, 'horizontal', [0, 1]],
] as const)('%s', (_, storeId, chosenId, orientation, [parentAdId, revision]) => {
  const before = { parentAdId: 40, revision: 3, storeId, orientation: 'vertical' } as const
  expect(resolveSaveLineage(before, chosenId, orientation).lineage).toEqual({ parentAdId, revision })
})

it('finds pictures that only this phone has', () => {
  const layers = ['https://a/b.png', ' BLOB:x', 'data:y'].map((src) => createImageLayer(doc, src))
  const backgroundImage = { src: 'blob:z', fit: 'cover', opacity: 1 } as const
  expect(listLocalImageSources({ ...doc, backgroundImage, layers })).toEqual(['blob:z', 'BLOB:x', 'data:y'])
})

const page = (...layers: CanvasLayer[]): CanvasDoc => ({ ...doc, layers })

it('puts a product on top, each a step from the one before', () => {
  const first = addProductLayers(doc, { name: ' Tea ', image: 'tea.png' })
  expect(first?.doc.layers).toMatchObject([
    { role: 'productImage', name: 'Tea', x: 238, y: 658 },
    { role: 'decor', name: 'Tea', text: 'Tea', y: 307, autoFit: true, maxLines: 2 },
  ])
  expect(first?.addedIds).toEqual(first?.doc.layers.map(({ id }) => id))
  const second = first && addProductLayers(first.doc, { name: 'Bun', image: 'bun.png' })
  expect(second?.doc.layers[2]).toMatchObject({ x: 294, y: 714 })
})

it('adds no product where its layers find no room', () => {
  const full = page(...Array.from({ length: 24 }, () => createTextLayer(doc)))
  expect(addProductLayers(full, { name: 'Tea', image: 'tea.png' })).toBeNull()
  expect(addProductLayers(full, { name: 'Tea', image: '' })?.addedIds).toHaveLength(1)
})

const text = (role: LayerRole, fields: Partial<CanvasLayer> = {}) =>
  ({ ...createTextLayer(doc, 'headline', 'old'), role, ...fields }) as CanvasLayer
const shown = ({ layers }: CanvasDoc) =>
  layers.map((layer) => (layer.type === 'image' ? layer.src : layer.type === 'text' && layer.text))

const template = asSample(
  page(
    text('headline', { lockedForMerchant: true }),
    ...(['headline', 'headline', 'sellingPoints', 'price', 'storeName', 'storeName', 'decor'] as const).map(
      (role) => text(role),
    ),
    ...(['productImage', 'productImage', 'logo'] as const).map((role) =>
      createImageLayer(doc, 'old.png', role),
    ),
  ),
)
const tea = { name: 'Tea ', description: ' ', priceText: 'HK$22', image: ' ' }
const bun = { name: 'Bun', description: 'Warm', priceText: '', image: 'bun.png' }

it.each([
  ['several', [tea, bun], ['Tea · Bun', 'old', 'Warm', ''], ['bun.png', '']],
  ['several at one price', [tea, { ...tea, name: 'Milk' }], ['Tea · Milk', 'old', '', 'HK$22'], ['', '']],
  ['one without a price', [bun], ['Bun', 'old', 'Warm', ''], ['bun.png', '']],
  ['one without a picture', [tea], ['Tea', 'old', '', 'HK$22'], ['', '']],
])(
  'fills the first places for products with %s, and nothing of another one stays',
  (_, products, texts, pictures) => {
    const left = ['old', 'old', 'old']
    expect(shown(fillProductPlaces(template, products))).toEqual([
      'old',
      ...texts,
      ...left,
      ...pictures,
      'old.png',
    ])
  },
)

it.each([
  ['', ''],
  ['Cold', 'HK$22'],
])('keeps what the merchant has written when products with “%s” and “%s” come', (description, priceText) => {
  const filled = fillProductPlaces(template, [{ ...bun, priceText: 'HK$9' }])
  const layers = filled.layers.map((layer) => {
    if (layer.role === 'sellingPoints') return { ...layer, text: 'Call 2345 6789' }
    return layer.role === 'logo' ? { ...layer, src: 'own.png' } : layer
  })
  // As an ad that is opened again.
  const opened = normalizeCanvasDoc({ ...filled, layers }) ?? doc
  const next = fillProductPlaces(opened, [{ ...tea, description, priceText }])
  expect(shown(fillStorePlaces(next, { name: 'Mei', logo: '' }))).toEqual([
    ...['old', 'Tea', 'old', 'Call 2345 6789', priceText, 'Mei', 'Mei', 'old'],
    ...['', '', 'own.png'],
  ])
})

it('fills each place for the store, and no other one’s logo stays', () => {
  const before = shown(template)
  expect(shown(fillStorePlaces(template, { name: "Mei's ", logo: '' }))).toEqual([
    ...before.slice(0, 5),
    ...["Mei's", "Mei's", 'old', 'old.png', 'old.png', ''],
  ])
})
