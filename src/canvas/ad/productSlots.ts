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
  /** With its currency. */
  priceText?: string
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

type Texts = Partial<Record<CanvasTextLayer['role'], string>>

const said = (texts: readonly string[]) => texts.map((text) => text.trim()).filter(Boolean)

/** Fills a template's places for products and the store. What has nothing to show there stays as it is. */
export function fillTemplateSlots(
  doc: CanvasDoc,
  products: readonly SlotProduct[],
  store: SlotStore = { name: '', logo: '' },
): CanvasDoc {
  const pictures = said(products.map(({ image }) => image))
  const texts: Texts = {
    headline: said(products.map(({ name }) => name)).join(' · '),
    sellingPoints: said(products.map(({ description }) => description)).join('；'),
    price: products[0]?.priceText?.trim(),
    storeName: store.name.trim(),
  }
  const pictureFor = ({ role }: CanvasImageLayer) => {
    if (role === 'logo') return store.logo.trim()
    return role === 'productImage' ? pictures.shift() : ''
  }
  const textFor = ({ role }: CanvasTextLayer) => {
    const text = texts[role]
    // The store may be named in several places; the products stand in the first one.
    if (role !== 'storeName') texts[role] = ''
    return text
  }
  const copy = plainCopy(doc)
  const layers = copy.layers.map((layer): CanvasLayer => {
    if (layer.lockedForMerchant || layer.type === 'rect') return layer
    return layer.type === 'image'
      ? { ...layer, src: pictureFor(layer) || layer.src }
      : { ...layer, text: textFor(layer) || layer.text }
  })
  return { ...copy, layers }
}
