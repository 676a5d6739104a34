/*
 * Checks how toggling changes a list of picks and how categories count them, both with the same
 * four products. The limit is three picks throughout, and the order of the result counts.
 */
import { expect, it } from 'vitest'
import { categoryEntries } from './productCategories'
import { togglePicks } from './picks'

const product = (id: number, category = '') => ({
  id,
  storeId: 11,
  name: `Dish ${id}`,
  category: { name: category },
})
const [one, two, three, four] = [
  product(1, 'Noodles'),
  product(2, 'noodles'),
  product(3),
  product(4, 'Tea'),
] as const

// In the fifth row two picks and two additions make four, above three, so the answer is null
// although one of them would fit.
it.each([
  ['ticks one more', [three], [one], [one, three]],
  ['unticks one', [one], [one, two], [two]],
  ['ticks the rest of a category', [one, two], [two], [two, one]],
  ['unticks a whole category', [one, two], [three, one, two], [three]],
  ['has no room for all of them', [three, four], [one, two], null],
  ['has no room for another', [four], [one, two, three], null],
])('%s', (_, products, picked, expected) => {
  expect(togglePicks(products, picked, 3)).toEqual(expected)
})

it('sorts products by the categories of the stores, however these write them', () => {
  const products = [one, two, three, four]
  const entries = categoryEntries({
    names: ['Soups', 'Noodles'],
    products,
    visible: [one, two, three],
    picked: [two, four],
    categoryOf: ({ category }) => category?.name ?? '',
  })
  // Noodles and noodles share a key. Tea has no visible product but one pick, so it stays listed
  // with 0 and 1.
  expect(entries.map(({ key, products, pickedCount }) => [key, products.length, pickedCount])).toEqual([
    ['all', 3, 2],
    ['c:soups', 0, 0],
    ['c:noodles', 2, 1],
    ['c:tea', 0, 1],
    ['other', 1, 0],
  ])
})
