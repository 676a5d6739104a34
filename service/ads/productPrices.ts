import { refuse, type Call } from '../core/answers'
import { fieldsOf, type Fields } from '../core/body'
import { mine } from '../core/owner'
import type { Product } from '../shop/records'
import type { Ad } from './records'

/** What an ad shows of one of the shop's products. */
interface ShownProduct {
  productId: number
  priceMode: unknown
  priceAmount: unknown
}

const shown = (product: Fields, price: Fields): ShownProduct => ({
  productId: Number(product.raw('productId')) || 0,
  priceMode: price.raw('priceMode'),
  priceAmount: price.raw('priceAmount'),
})

/** A brief names them itself; a layout has them in its places. */
export function shownProducts(ad: Ad, request: Fields): ShownProduct[] {
  const slots = fieldsOf(ad.templateData).records('slots')
  return [
    ...request.records('products').map((product) => shown(product, product)),
    ...slots.map((slot) => shown(slot, slot.record('snapshot'))),
  ].filter(({ productId }) => productId > 0)
}

/** What the store asks for it now; null on request. */
function priceOf({ price = null, priceOnRequest, discountPrice = 0 }: Product): number | null {
  if (priceOnRequest ?? !price) return null
  return discountPrice > 0 && discountPrice < (price ?? 0) ? discountPrice : price
}

/** Nothing is made with products that are gone or with prices that the store no longer asks. */
export function refuseOutdated(
  c: Call,
  products: readonly ShownProduct[],
  isProvoked: (reason: string) => boolean,
): void {
  const kept = new Map(mine(c, c.get('world').state.products).map((product) => [product.id, product]))
  const productIds = products
    .map(({ productId }) => productId)
    .filter((id) => !kept.has(id) || isProvoked('product_unavailable'))
  if (productIds.length > 0 || isProvoked('product_unavailable')) {
    refuse(409, 'productUnavailable', { reason: 'product_unavailable', productIds })
  }
  const changed = products.flatMap(({ productId, priceMode, priceAmount }) => {
    const product = kept.get(productId)
    const amount = product ? priceOf(product) : null
    const isOld = priceMode === 'store' && priceAmount !== amount
    return isOld || isProvoked('price_changed') ? { productId, amount } : []
  })
  if (changed.length > 0 || isProvoked('price_changed')) {
    refuse(409, 'priceChanged', { reason: 'price_changed', products: changed })
  }
}
