import type { Product } from '@/products/productRecord'
import type { CreationDraft } from '../draft/creationDraft'
import { productCover, productStoreAmount, type CreationItem } from '../draft/creationItem'
import { itemPriceAmount } from '../draft/itemPrices'
import { productLines } from '../draft/pickedProducts'
import type { DialogueState, ProductLook } from './dialogueState'

/** Of an item that was just picked: it looks as in the shop. Whatever differs later is the merchant's own word. */
export function rememberPicks(
  dialogue: DialogueState,
  before: readonly CreationItem[],
  now: readonly CreationItem[],
): void {
  const picked = now.filter((item) => item.productId && !before.some(({ key }) => key === item.key))
  if (picked.length === 0) return
  const looks = picked.map(({ key, name, image }) => [key, { name, image }])
  dialogue.pickedLooks = { ...dialogue.pickedLooks, ...Object.fromEntries(looks) }
}

/** What the shop has changed since, as far as the merchant left it as it was. */
function newLook(
  { dialogue }: Pick<CreationDraft, 'dialogue'>,
  item: CreationItem,
  product: Product,
): Partial<ProductLook> {
  // Without a talk, nobody could give a product another name.
  const picked = dialogue ? dialogue.pickedLooks?.[item.key] : item
  const { name } = product
  const image = productCover(product)
  return {
    ...(name !== item.name && picked?.name === item.name && { name }),
    ...(image !== item.image && picked?.image === item.image && { image }),
  }
}

const byId = (products: readonly Product[]) => new Map(products.map((product) => [product.id, product]))

/** The products that are gone, cost something else or look otherwise than the draft remembers. */
export function itemsOfChangedProducts(
  draft: Pick<CreationDraft, 'dialogue'>,
  items: readonly CreationItem[],
  products: readonly Product[],
): CreationItem[] {
  const known = byId(products)
  return items.filter((item) => {
    if (!item.productId) return false
    const product = known.get(item.productId)
    if (!product) return true
    const amount = productStoreAmount(product)
    // The merchant may have said the new price already.
    if (amount !== item.price.storeAmount && amount !== itemPriceAmount(item)) return true
    return Object.keys(newLook(draft, item, product)).length > 0
  })
}

/** Takes new names and photos over, and gives the names of what now has them. */
export function syncProductLooks(draft: CreationDraft, products: readonly Product[]): string[] {
  const known = byId(products)
  const changed = productLines(draft).filter((item) => {
    const product = known.get(item.productId ?? 0)
    const look = product ? newLook(draft, item, product) : {}
    Object.assign(item, look)
    Object.assign(draft.dialogue?.pickedLooks?.[item.key] ?? {}, look)
    return Object.keys(look).length > 0
  })
  return changed.map(({ name }) => name)
}
