import type { Product } from '@/products/productRecord'
import type { CreationDraft } from './creationDraft'
import { createCreationItem, type CreationItem } from './creationItem'
import { storePrice } from './itemPrices'

/** The products of a draft, those picked and not yet sent among them. */
export function productLines({ items, dialogue }: CreationDraft): CreationItem[] {
  return [...items, ...(dialogue?.pending?.items ?? [])].filter(({ productId }) => productId)
}

interface PickOptions {
  /** New lines show the store's price at once, instead of waiting for the merchant's decision. */
  withPrice?: boolean
  keepStore?: boolean
}

/** The items after the merchant ticked products: known lines stay as they are, new ones come last. */
export function mergePickedProducts(
  items: readonly CreationItem[],
  picked: readonly Product[],
  { withPrice = false, keepStore = false }: PickOptions = {},
): CreationItem[] {
  const kept = items.filter(({ productId }) => !productId || picked.some(({ id }) => id === productId))
  const added = picked
    .filter(({ id }) => !kept.some(({ productId }) => productId === id))
    .map((product) => createCreationItem(product, { keepStore }))
    .map((item) => (withPrice ? { ...item, price: storePrice(item.price.storeAmount) } : item))
  return [...kept, ...added]
}

/** The draft's products as rows of the picker, for those that its list does not bring. */
export function itemsAsProducts(items: readonly CreationItem[], storeId: number): Product[] {
  return items.flatMap(({ productId, categoryId, storeId: ownStoreId, name, price, image }) => {
    if (!productId) return []
    const { storeAmount } = price
    return {
      id: productId,
      storeId: ownStoreId ?? storeId,
      categoryId,
      name,
      priceOnRequest: storeAmount === null,
      ...(storeAmount !== null && { price: storeAmount }),
      images: image ? [image] : [],
    }
  })
}
