import { formatMoney } from '@/core/format/money'
import { t } from '@/core/messages/catalog'
import { isPriceOnRequest, type Product } from './productRecord'

/** What a customer pays: the discount price where there is one, else the regular one. */
export function productPriceText(product: Product): string {
  if (isPriceOnRequest(product)) return t('prod.priceOnRequest')
  const price = Number(product.price ?? 0)
  const discount = Number(product.discountPrice ?? 0)
  if (discount > 0 && discount < price) return formatMoney(discount)
  return price > 0 ? formatMoney(price) : t('prod.priceFree')
}
