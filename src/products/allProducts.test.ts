import { beforeEach, expect, it, vi } from 'vitest'
import { listAllProducts, loadProductsByIds } from './allProducts'
import { listProducts, listStoreProducts, type ProductQuery } from './api'
import type { Product } from './productRecord'

vi.mock('./api')

let products: Product[]
const answer = (all: readonly Product[], { page, pageSize }: ProductQuery) => {
  // Pages count from 1: with 250 products and a size of 100, page 3 holds the last 50, while
  // `total` stays 250.
  const list = all.slice((page - 1) * pageSize, page * pageSize)
  return Promise.resolve({ code: 0, message: '', data: { list, total: all.length } })
}
const some = (storeId: number, count: number, first = 1): Product[] =>
  Array.from({ length: count }, (_, index) => ({ id: first + index, storeId, name: 'Tea' }))

beforeEach(() => {
  vi.mocked(listProducts).mockImplementation((query) => answer(products, query))
  // The reset also clears the call count, which the page test compares for each case.
  vi.mocked(listStoreProducts)
    .mockReset()
    .mockImplementation((storeId, query) =>
      answer(
        products.filter((product) => product.storeId === storeId),
        query,
      ),
    )
})

// An empty first page still costs one request. 1250 products would need 13 pages, but reading
// stops after 10, so 1000 come back and `capped` is set.
it.each([
  [0, 0, false, 1],
  [250, 250, false, 3],
  [1250, 1000, true, 10],
])('of %i products it reads %i', async (count, read, capped, pages) => {
  products = some(11, count)
  const { list, ...rest } = await listAllProducts(11)
  expect([list.length, rest]).toEqual([read, { capped }])
  expect(listStoreProducts).toHaveBeenCalledTimes(pages)
})

// In the last case all stores hold 1252 products and only 1000 are read, so id 3 stays unjudged.
it.each([
  ['is another store’s', [...some(11, 2), ...some(12, 1, 3)], [1, 2, 3], [1, 2, 3]],
  ['is gone', some(11, 2), [1, 2], [1, 2, 3]],
  ['may be among those that were not read', [...some(11, 2), ...some(12, 1250, 10)], null, [1, 2]],
])('judges a product that %s', async (_, all, found, judged) => {
  products = all
  const answered = await loadProductsByIds(11, [1, 2, 3])
  if (found) expect(answered.products.map(({ id }) => id)).toEqual(found)
  expect([...answered.judged]).toEqual(judged)
})

it('judges only what it found when the other stores do not answer', async () => {
  products = some(11, 2)
  vi.mocked(listProducts).mockRejectedValue(new Error('offline'))
  expect([...(await loadProductsByIds(11, [1, 3])).judged]).toEqual([1])
})
