import { priceChangeReason } from '@/core/http/errors'
import { asRecord, isId, readEach } from '@/core/records'
import type { StoreAmounts } from '../prices/storePrices'

/** Why the service makes nothing with the products of a draft. */
export type PriceConflict =
  | { kind: 'changed'; amounts: StoreAmounts }
  /** The products that are gone. */
  | { kind: 'unavailable'; productIds: number[] }

const isAmount = (value: unknown): value is number => Number.isFinite(value) && Number(value) >= 0

function readAmount(value: unknown): [number, number | null] | null {
  const { productId, amount } = asRecord(value)
  return isId(productId) ? [productId, isAmount(amount) ? amount : null] : null
}

export function readPriceConflict(error: unknown): PriceConflict | null {
  const { products, productIds } = asRecord(asRecord(error).data)
  switch (priceChangeReason(error)) {
    case 'price_changed':
      return { kind: 'changed', amounts: new Map(readEach(products, readAmount)) }
    case 'product_unavailable':
      return { kind: 'unavailable', productIds: readEach(productIds, (id) => (isId(id) ? id : null)) }
    default:
      return null
  }
}
