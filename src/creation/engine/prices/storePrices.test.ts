import { expect, it } from 'vitest'
import type { Product } from '@/products/productRecord'
import { createCreationDraft } from '../draft/creationDraft'
import { createCreationItem, type ItemPrice } from '../draft/creationItem'
import { mergePickedProducts } from '../draft/pickedProducts'
import { normalizeTemplatePrices, syncItemPrices } from './storePrices'

const product = (id: number, name: string, price: number | null): Product => ({ id, storeId: 2, name, price })
const latte = product(1, 'Latte', 28)
const mocha = product(2, 'Mocha', 30)
const cake = product(3, 'Cake', null)

function draftWith(prices: [Product, Partial<ItemPrice>][]) {
  const items = prices.map(([one, price]) => {
    const item = createCreationItem(one)
    return { ...item, price: { ...item.price, ...price } }
  })
  return { ...createCreationDraft(), method: 'template' as const, items: [...items, createCreationItem()] }
}
const pricesOf = ({ items }: { items: { price: ItemPrice }[] }) =>
  items.map(({ price: { mode, amount, storeAmount } }) => [mode, amount, storeAmount])

it('takes new store prices over and names what shows another one now', () => {
  const draft = draftWith([
    [latte, { mode: 'custom', amount: 25 }],
    [mocha, { mode: 'hidden' }],
    [cake, { mode: 'store', storeAmount: 40 }],
  ])
  const amounts = new Map([
    [1, 32],
    [2, 33],
    [3, null],
  ])
  expect(syncItemPrices(draft, amounts)).toEqual(['Latte', 'Cake'])
  expect(pricesOf(draft)).toEqual([
    ['store', null, 32],
    ['hidden', null, 33],
    ['hidden', null, null],
    ['unknown', null, null],
  ])
  expect(syncItemPrices(draft, amounts)).toEqual([])
})

it.each([
  ['', ['Cake'], 'store'],
  ['content', [], 'hidden'],
] as const)(
  'prints the first price of a product after the decision "%s": %j',
  (priceDecision, names, mode) => {
    const draft = draftWith([[cake, { mode: 'hidden' }]])
    Object.assign(draft, { dialogue: { priceDecision } })
    expect(syncItemPrices(draft, new Map([[3, 88]]))).toEqual(names)
    expect(draft.items[0]?.price).toEqual({ mode, amount: null, storeAmount: 88 })
  },
)

it('shows the store’s prices in a template, whatever the chat had set', () => {
  const draft = draftWith([
    [latte, { mode: 'custom', amount: 25 }],
    [mocha, { mode: 'hidden' }],
    [cake, {}],
  ])
  expect(normalizeTemplatePrices(draft)).toBe(true)
  expect(pricesOf(draft).map(([mode]) => mode)).toEqual(['store', 'hidden', 'hidden', 'unknown'])
  expect(normalizeTemplatePrices(draft)).toBe(false)
})

it('keeps the lines of a pick that were there and what the merchant wrote, and adds the new ones', () => {
  const { items } = draftWith([
    [latte, { mode: 'custom', amount: 25 }],
    [mocha, {}],
  ])
  const merged = mergePickedProducts(items, [cake, latte, product(4, 'Tea', 0)], { withPrice: true })
  expect(merged.map(({ name, price }) => [name, price.mode])).toEqual([
    ['Latte', 'custom'],
    ['', 'unknown'],
    ['Cake', 'hidden'],
    ['Tea', 'hidden'],
  ])
})
