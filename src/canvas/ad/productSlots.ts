import {
  clampNumber,
  EDITOR_LAYER_LIMIT,
  type CanvasDoc,
  type CanvasImageLayer,
  type CanvasLayer,
  type CanvasTextLayer,
} from '@/ads/canvas/canvasDoc'
import { createImageLayer, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import { plainCopy } from '@/core/records'

export interface SlotProduct {
  name: string
  description: string
  /** As the merchant reads it where products are chosen; empty for one that isn't set. */
  priceText: string
  /** Empty for a product without a picture. */
  image: string
}

export interface SlotStore {
  name: string
  logo: string
}

/** How far a product stands from the one before, for five of them. */
const STEP = 28

/** Puts a product on top of everything else. Null when that would be too many layers. */
export function addProductLayers(
  doc: CanvasDoc,
  product: Pick<SlotProduct, 'name' | 'image'>,
  limit = EDITOR_LAYER_LIMIT,
): { doc: CanvasDoc; addedIds: string[] } | null {
  const offset = (doc.layers.length % 5) * STEP
  const [name, src] = [product.name.trim(), product.image.trim()]
  const added: CanvasLayer[] = []
  if (src) {
    const picture = createImageLayer(doc, src, 'productImage', name)
    added.push({
      ...picture,
      x: clampNumber(picture.x + offset, 24, Math.max(24, doc.width - picture.width - 24)),
      y: clampNumber(picture.y + offset, 24, Math.max(24, doc.height - picture.height - 24)),
    })
  }
  const text = createTextLayer(doc, 'decor', name)
  const top = Math.round(doc.height * 0.16) + offset
  const y = clampNumber(top, 40, Math.max(40, doc.height - text.height - 40))
  added.push({ ...text, ...(name && { name }), y, autoFit: true, maxLines: 2 })

  if (doc.layers.length + added.length > limit) return null
  const copy = plainCopy(doc)
  return { doc: { ...copy, layers: [...copy.layers, ...added] }, addedIds: added.map(({ id }) => id) }
}

const said = (texts: readonly string[]) => texts.map((text) => text.trim()).filter(Boolean)

type Place = CanvasImageLayer | CanvasTextLayer

const contentOf = (place: Place) => (place.type === 'image' ? place.src : place.text)

/** The merchant has put nothing of their own there. */
const isFree = (place: Place) => ['', place.filledWith].includes(contentOf(place))

/** What belongs into a place: empty for none, undefined where the place is for something else. */
type Filling = (place: Place) => string | undefined

function filled(doc: CanvasDoc, fillingOf: Filling): CanvasDoc {
  const copy = plainCopy(doc)
  const layers = copy.layers.map((layer): CanvasLayer => {
    if (layer.lockedForMerchant || layer.type === 'rect') return layer
    const filling = fillingOf(layer)
    if (filling === undefined || (!filling && !isFree(layer))) return layer
    const content = layer.type === 'image' ? { src: filling } : { text: filling }
    return { ...layer, ...content, filledWith: filling }
  })
  return { ...copy, layers }
}

/** A template's own texts and pictures, which make room for the merchant's. */
export const asSample = (doc: CanvasDoc): CanvasDoc => filled(doc, contentOf)

/** Fills a template's places for products. Where these have nothing to show, only what the merchant put there stays. */
export function fillProductPlaces(doc: CanvasDoc, products: readonly SlotProduct[]): CanvasDoc {
  const pictures = said(products.map(({ image }) => image))
  const [price = '', ...otherPrices] = new Set(products.map(({ priceText }) => priceText.trim()))
  // They stand in the first place of their kind.
  const texts = new Map<CanvasTextLayer['role'], string>([
    ['headline', said(products.map(({ name }) => name)).join(' · ')],
    ['sellingPoints', said(products.map(({ description }) => description)).join('；')],
    // One price beside several names reads as that of all together.
    ['price', otherPrices.length ? '' : price],
  ])
  return filled(doc, (place) => {
    const { type, role } = place
    if (type === 'image') return role === 'productImage' ? (pictures.shift() ?? '') : undefined
    // Another product's name or price would be wrong; what the merchant says of their offer is not.
    if (role === 'sellingPoints' && !isFree(place)) return undefined
    const text = texts.get(role)
    texts.delete(role)
    return text
  })
}

/** Fills a template's places for the store, of which there may be several. */
export function fillStorePlaces(
  doc: CanvasDoc,
  { name, logo }: SlotStore,
  { onlyFree = false } = {},
): CanvasDoc {
  return filled(doc, (place) => {
    const isImage = place.type === 'image'
    if (place.role !== (isImage ? 'logo' : 'storeName') || (onlyFree && !isFree(place))) return undefined
    return (isImage ? logo : name).trim()
  })
}
