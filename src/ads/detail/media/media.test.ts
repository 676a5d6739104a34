import { expect, it } from 'vitest'
import type { Ad, AdAsset } from '@/core/api/adRecord'
import { adDetailMedia } from './adDetailMedia'
import { assetSource } from './assetSource'
import { productDisplayLines } from './productDisplayLines'
import { ratioName } from './ratioName'
import { usePinchZoom } from './usePinchZoom'

const work = (changes: Partial<Ad>): Ad => ({ id: 5, name: 'Lunch', ...changes })
const asset = (type: string, url: string): AdAsset => ({ id: 1, adId: 5, type, url })
const assets = [asset('image', 'a.png'), asset('video', 'a.mp4')]
const layout = { creation: { schemaVersion: 2, template: { kind: 'layout' } } }

it.each<[string, Partial<Ad>, string]>([
  [
    'what AI made',
    { contentData: { generated: { imageUrls: ['g.png'], videoUrls: ['g.mp4'] } } },
    'g.png g.mp4',
  ],
  ['the pictures of a layout', { adType: 'template_image', contentData: layout, assets }, 'a.png'],
  ['all assets of an older layout', { adType: 'template_image', assets }, 'a.png a.mp4'],
  ['nothing for empty results', { contentData: { generated: { imageUrls: [''] }, images: ['i.png'] } }, ''],
  [
    'its own material',
    { contentData: { images: ['', 'i.png'], refVideos: ['r.mp4'] }, assets },
    'i.png r.mp4',
  ],
  ['what its products gave', { contentData: { products: [{}] }, assets }, 'a.png a.mp4'],
  ['nothing where the service sends no lists', { assets: null, contentData: null } as unknown as Ad, ''],
  ['nothing else', { contentData: { library: { images: ['l.png'] } }, assets }, ''],
])('shows of a work %s', (_, changes, urls) => {
  const media = adDetailMedia(work(changes))
  expect(media.map(({ url }) => url).join(' ')).toBe(urls)
})

it.each<[string, Partial<Ad>]>([
  ['template', { adType: 'template_image', assets }],
  ['none', { adType: 'template_image', assets: [], contentData: { images: ['i.png'] } }],
  ['ai', { contentData: { generated: { videoUrls: ['g.mp4'] }, images: ['i.png'] } }],
  ['upload', { contentData: { generated: { imageUrls: [''] }, library: { videos: ['l.mp4'] } } }],
  ['product', { contentData: { products: [{}] } }],
  ['none', { contentData: '{"images":' }],
])('finds "%s" to play in %o', (source, changes) => {
  expect(assetSource(work(changes)).source).toBe(source)
})

it('says the ratio of an upload as people do', () => {
  const ratios = ['9:16', '1920:1080', '1088:1920', '4032:3024', '1179:2556', '1080:0', '']
  expect(ratios.map(ratioName)).toEqual(['9:16', '16:9', '9:16', '4:3', '5:11', '1080:0', ''])
})

it('fills the places of a layout with products and what is to stand on them', () => {
  const product = {
    id: 7,
    storeId: 1,
    name: 'Noodles',
    nameForeign: '麵',
    spicyLevel: 2,
    price: 30,
    discountPrice: 25,
    memberPrice: 20,
    images: '["a.png","b.png"]',
  }
  const slot = (showFields: string[], productId = 7) => ({ productId, imageIndex: 1, showFields })
  const places = productDisplayLines(
    [
      slot(['name', 'nameForeign', 'spicyLevel']),
      slot([], 8),
      slot(['price', 'memberPrice']),
      slot(['discountPrice', 'originalPrice']),
      slot(['memberPrice', 'originalPrice']),
    ],
    [product],
  )
  expect(places.map((place) => place?.displayLines)).toEqual([
    ['Noodles', '麵', '\u{1F336}\u{1F336}'],
    undefined,
    ['HK$25(Orig. HK$30)  Member HK$20'],
    ['~~HK$30~~  HK$25'],
    ['Member HK$20', 'Orig. HK$30'],
  ])
  expect(places[0]?.imageUrl).toBe('b.png')
})

it('enlarges with two fingers, snaps back from less than the whole, and goes to twice the size with two taps', () => {
  const { scale, gestures } = usePinchZoom()
  let timeStamp = 0
  const finger = (event: keyof typeof gestures, pointerId: number, clientX: number) =>
    gestures[event]({ pointerId, clientX, clientY: 0, timeStamp: (timeStamp += 20) })
  const pinch = (to: number) => {
    finger('pointerdown', 1, 0)
    finger('pointerdown', 2, 100)
    finger('pointermove', 2, to)
    const reached = scale.value
    finger('pointerup', 1, 0)
    finger('pointerup', 2, to)
    return reached
  }
  const tap = () => {
    finger('pointerdown', 1, 50)
    finger('pointerup', 1, 52)
    return scale.value
  }
  expect([pinch(90), scale.value]).toEqual([0.9, 1])
  expect([pinch(900), scale.value]).toEqual([5, 5])
  // The lifts of a pinch are no taps.
  expect([tap(), tap(), tap(), tap()]).toEqual([5, 1, 1, 2])
})
