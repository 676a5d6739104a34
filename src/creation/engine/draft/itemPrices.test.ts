import { expect, it } from 'vitest'
import type { Product } from '@/products/productRecord'
import { createCreationItem, productStoreAmount, type ItemPrice } from './creationItem'
import { isItemPriceMissing, itemDisplayLines, itemPriceLabel } from './itemPrices'

const product = (fields: Partial<Product>): Product => ({ id: 1, storeId: 2, name: 'Latte', ...fields })

it.each([
  [{ price: 100, discountPrice: 80 }, 80],
  [{ price: 100, discountPrice: 120 }, 100],
  [{ price: 100, priceOnRequest: true }, null],
  [{ price: 0 }, null],
  [{ price: 0, priceOnRequest: false }, 0],
])('a store asks for %j: %s', (fields, amount) => {
  expect(productStoreAmount(product(fields))).toBe(amount)
})

const priced = (price: Partial<ItemPrice>) => {
  const item = createCreationItem(product({ price: 28 }))
  return { ...item, price: { ...item.price, ...price } }
}

it.each([
  [{ mode: 'unknown' }, true],
  [{ mode: 'hidden' }, false],
  [{ mode: 'store' }, false],
  [{ mode: 'store', storeAmount: null }, true],
  [{ mode: 'custom' }, true],
  [{ mode: 'custom', amount: -1 }, true],
  [{ mode: 'custom', amount: 0 }, false],
] as const)('the price %j is missing: %s', (price, isMissing) => {
  expect(isItemPriceMissing(priced(price))).toBe(isMissing)
})

it('tells what the store asks, for products and for what the merchant wrote', () => {
  const labels = [priced({}), priced({ storeAmount: 0 }), priced({ storeAmount: null }), createCreationItem()]
  expect(labels.map((item) => itemPriceLabel(item, 'HKD'))).toEqual([
    'HK$28',
    'Free',
    'Price on request',
    'Not set',
  ])
})

it.each([
  [{ mode: 'store' }, 'EUR', 'en-US', ['Latte', 'EUR28']],
  [{ mode: 'custom', amount: 12.5 }, 'HKD', 'en-US', ['Latte', 'HK$12.5']],
  [{ mode: 'hidden' }, 'HKD', 'en-US', ['Latte']],
  [{ mode: 'custom', amount: 0 }, 'HKD', 'zh-HK', ['Latte', '免費']],
  [{ mode: 'custom', amount: 0 }, 'HKD', 'ar', ['Latte', 'مجانًا']],
] as const)('prints the price %j in %s on an ad in %s as %j', (price, currency, language, lines) => {
  expect(itemDisplayLines(priced(price), currency, language)).toEqual(lines)
})
