import type { CanvasDoc, LayerRole } from '@/ads/canvas/canvasDoc'
import { formatMoney } from '@/core/format/money'
import { productStoreAmount } from '@/creation/engine/draft/creationItem'
import { productMediaList, type Product } from '@/products/productRecord'
import { addProductLayers, fillTemplateSlots, type SlotProduct, type SlotStore } from '../ad/productSlots'

const PRODUCT_ROLES: readonly LayerRole[] = ['productImage', 'headline', 'sellingPoints', 'price']

interface Insertion {
  doc: CanvasDoc
  /** The newest layer, to go on with. */
  newestId: string | null
  result: 'canvasEd.slotsFilled' | 'canvasEd.productAdded' | 'canvasEd.productNoImage' | null
  /** Not all of them found room. */
  isFull: boolean
}

function asSlotProduct(product: Product): SlotProduct {
  const amount = productStoreAmount(product) ?? 0
  const cover = productMediaList(product).find(({ type }) => type === 'image')
  return {
    name: product.name,
    description: product.description ?? '',
    ...(amount > 0 && { priceText: formatMoney(amount) }),
    image: cover?.url.trim() ?? '',
  }
}

/** Products take the places that a template has for them; on any other canvas they get layers of their own. */
export function insertProducts(
  doc: CanvasDoc,
  products: readonly Product[],
  { isTemplate, store }: { isTemplate: boolean; store?: SlotStore },
): Insertion {
  const items = products.map(asSlotProduct)
  const hasSlots = doc.layers.some(
    ({ lockedForMerchant, role }) => !lockedForMerchant && PRODUCT_ROLES.includes(role),
  )
  if (isTemplate && hasSlots) {
    const filled = fillTemplateSlots(doc, items, store)
    return { doc: filled, newestId: null, result: 'canvasEd.slotsFilled', isFull: false }
  }

  const insertion: Insertion = { doc, newestId: null, result: null, isFull: false }
  for (const item of items) {
    const added = addProductLayers(insertion.doc, item)
    if (!added) return { ...insertion, isFull: true }
    insertion.doc = added.doc
    insertion.newestId = added.addedIds.at(-1) ?? null
    if (item.image || !insertion.result)
      insertion.result = item.image ? 'canvasEd.productAdded' : 'canvasEd.productNoImage'
  }
  return insertion
}
