/*
 * Gives the price text of a product: its store amount in the currency, or else a message for why
 * there is none.
 */
import { getCurrency } from '@/core/format/money'
import { t } from '@/core/messages/catalog'
import { isPriceOnRequest, type Product } from '@/products/productRecord'
import { productStoreAmount } from '../../engine/draft/creationItem'
import { formatPriceAmount } from '../../engine/draft/itemPrices'

/** What a customer pays in the store. */
export function productPriceLabel(product: Product, currency = getCurrency()): string {
  // Only null counts as no amount, so 0 is still formatted as a price.
  const amount = productStoreAmount(product)
  if (amount !== null) return formatPriceAmount(amount, currency)
  return t(isPriceOnRequest(product) ? 'prod.priceOnRequest' : 'creatorFlow.priceNotSet')
}
