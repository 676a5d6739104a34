import { loadProductsByIds } from '@/products/allProducts'
import type { Product } from '@/products/productRecord'
import { itemsOfChangedProducts } from '../dialogue/productChanges'
import type { CreationDraft } from '../draft/creationDraft'
import type { CreationItem } from '../draft/creationItem'
import { productLines } from '../draft/pickedProducts'

/** The shop's products as they are now, and the items of a draft whose products have changed since they were picked. */
export async function findChangedProducts(
  draft: CreationDraft,
): Promise<{ products: Product[]; changed: CreationItem[] }> {
  const items = productLines(draft)
  if (!draft.storeId || items.length === 0) return { products: [], changed: [] }
  const ids = items.flatMap(({ productId }) => productId ?? [])
  const { products, judged } = await loadProductsByIds(draft.storeId, ids, { silent: true })
  const known = items.filter(({ productId }) => productId && judged.has(productId))
  return { products, changed: itemsOfChangedProducts(draft, known, products) }
}
