/*
 * Works out the document that results from inserting products, and leaves it to the caller to
 * apply it and tell the merchant. Each product is first reduced to the texts and the picture that
 * a layer can show. Then either all of them go to the template's places in one call, or they are
 * added one by one, each to the document that the one before has left.
 */
import type { CanvasDoc, LayerRole } from '@/ads/canvas/canvasDoc'
import { productCover, productStoreAmount } from '@/creation/engine/draft/creationItem'
import { productPriceLabel } from '@/creation/template/picker/productPrice'
import { isPriceOnRequest, type Product } from '@/products/productRecord'
import { addProductLayers, fillProductPlaces, type SlotProduct } from '../ad/productSlots'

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
  // Without an amount and not on request, the price text stays empty instead of showing a label
  // for a price that nobody has set.
  const isPriceSet = productStoreAmount(product) !== null || isPriceOnRequest(product)
  return {
    name: product.name,
    description: product.description ?? '',
    priceText: isPriceSet ? productPriceLabel(product) : '',
    image: productCover(product).trim(),
  }
}

/** Products take the places that a template has for them; on any other canvas they get layers of their own. */
export function insertProducts(doc: CanvasDoc, products: readonly Product[], isTemplate: boolean): Insertion {
  const items = products.map(asSlotProduct)
  // Locked places don't count: a template with no others is treated like any other canvas.
  const hasSlots = doc.layers.some(
    ({ lockedForMerchant, role }) => !lockedForMerchant && PRODUCT_ROLES.includes(role),
  )
  if (isTemplate && hasSlots) {
    return {
      doc: fillProductPlaces(doc, items),
      newestId: null,
      result: 'canvasEd.slotsFilled',
      isFull: false,
    }
  }

  const insertion: Insertion = { doc, newestId: null, result: null, isFull: false }
  for (const item of items) {
    const added = addProductLayers(insertion.doc, item)
    // The first product without room ends the loop. Those before it stay in the returned document,
    // and those after it are not tried.
    if (!added) return { ...insertion, isFull: true }
    insertion.doc = added.doc
    insertion.newestId = added.addedIds.at(-1) ?? null
    // One picture decides the message for all: tea then soup goes from "productNoImage" to
    // "productAdded", and soup then tea stays at "productAdded".
    if (item.image || !insertion.result)
      insertion.result = item.image ? 'canvasEd.productAdded' : 'canvasEd.productNoImage'
  }
  return insertion
}
