import { newRequestId } from '@/core/requestId'
import { isPriceOnRequest, productMediaList, type Product } from '@/products/productRecord'

export interface ItemPrice {
  /** "unknown" until the merchant has decided; nothing is generated before. */
  mode: 'unknown' | 'store' | 'hidden' | 'custom'
  /** The merchant's own for this ad. Prices are in the main unit of the draft's currency. */
  amount: number | null
  /** What the store asked when somebody last looked; null on request and for what is no product. */
  storeAmount: number | null
}

/** One thing that an ad offers: a product of the store, or a line that the merchant wrote. */
export interface CreationItem {
  key: string
  /** Absent for a line that the merchant wrote. */
  productId?: number
  categoryId?: number
  storeId?: number
  name: string
  specification: string
  category: string
  image: string
  description: string
  showDescription: boolean
  price: ItemPrice
}

/** What a customer pays in the store; null on request. A free product costs 0. */
export function productStoreAmount(product: Product | null | undefined): number | null {
  if (!product || isPriceOnRequest(product)) return null
  const { price, discountPrice = 0 } = product
  return discountPrice > 0 && discountPrice < (price ?? 0) ? discountPrice : (price ?? null)
}

/** The photo that an ad shows of it; empty without one. */
export function productCover(product: Product): string {
  return productMediaList(product).find(({ type }) => type === 'image')?.url ?? ''
}

/** A new line, empty or for a product. With `keepStore` it remembers which store sells it. */
export function createCreationItem(product?: Product | null, { keepStore = false } = {}): CreationItem {
  return {
    key: newRequestId(),
    ...(product && { productId: product.id }),
    ...(product?.categoryId && { categoryId: product.categoryId }),
    ...(keepStore && product?.storeId && { storeId: product.storeId }),
    name: product?.name ?? '',
    specification: '',
    category: product?.category?.name ?? '',
    image: product ? productCover(product) : '',
    description: product?.description ?? '',
    showDescription: false,
    price: { mode: 'unknown', amount: null, storeAmount: productStoreAmount(product) },
  }
}
