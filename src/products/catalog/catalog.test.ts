import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { listStores, type Store } from '@/core/api/stores'
import { ApiError } from '@/core/http/errors'
import { messageCatalog, t } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import { deleteProduct, getProduct, listStoreProducts, updateProduct } from '../api'
import { deleteCategory, listStoreCategories, updateCategory } from '../categoryRecord'
import type { Product } from '../productRecord'
import { discountPercent } from './productCard'
import { useProductCatalog } from './useProductCatalog'

enableAutoUnmount(afterEach)
vi.mock('@/core/api/stores')
vi.mock('../categoryRecord')
vi.mock('../api', async (original) => ({
  ...(await original<object>()),
  getProduct: vi.fn(),
  listStoreProducts: vi.fn(),
  updateProduct: vi.fn(),
  deleteProduct: vi.fn(),
}))

const done = <T>(data: T) => Promise.resolve({ code: 0, message: '', data })
const gone = () => Promise.reject(new ApiError('', { code: 404, data: { reason: 'product_not_found' } }))

let products: Product[] = []

beforeEach(() => {
  vi.clearAllMocks()
  history.replaceState(null, '')
  signInAs(1)
  products = Array.from({ length: 45 }, (_, index) => ({ id: index + 1, storeId: 11, name: `Dish ${index}` }))
  const stores = [11, 12].map((id) => ({ id, name: `Store ${id}` }) as Store)
  vi.mocked(listStores).mockImplementation(() => done({ list: stores, total: 2 }))
  vi.mocked(listStoreCategories).mockImplementation((storeId) => done([{ id: 5, storeId, name: 'Soups' }]))
  vi.mocked(listStoreProducts).mockImplementation((storeId, { page, pageSize }) => {
    const list = products.filter((product) => product.storeId === storeId)
    return done({ list: list.slice((page - 1) * pageSize, page * pageSize), total: list.length })
  })
  vi.mocked(updateProduct).mockImplementation(() => done({} as Product))
  vi.mocked(deleteProduct).mockImplementation(() => done(null))
})

async function open(address: string) {
  let catalog: ReturnType<typeof useProductCatalog> | undefined
  const page = { setup: () => ((catalog = useProductCatalog()), () => h('p')) }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/products', component: page }],
  })
  await router.push(address)
  mount(RouterView, { global: { plugins: [messageCatalog, router] } })
  await flushPromises()
  const { shop, filter, ...others } = catalog as ReturnType<typeof useProductCatalog>
  return { router, ...shop, ...filter, ...others }
}

it.each([
  ['/products', 11, ''],
  ['/products?storeId=12', 12, ''],
  ['/products?storeId=99', 0, 'prod.storeUnavailable'],
  ['/products?storeId=mine', 0, ''],
])('%s shows store %i', async (address, store, error) => {
  const { storeId, storeError } = await open(address)
  expect([storeId.value, storeError.value]).toEqual([store, error])
})

it('shows each product once, page after page, until all are there', async () => {
  const { list } = await open('/products')
  // Somebody adds one meanwhile, which moves the last of the first page to the second.
  products.unshift({ id: 99, storeId: 11, name: 'New' })
  await list.loadMore()
  expect([list.products.value.length, list.hasMore.value]).toEqual([39, true])
  await list.loadMore()
  expect([list.products.value.length, list.total.value]).toEqual([45, 46])
})

it('shows the list as it was left to whoever steps back, and only in that store', async () => {
  products.forEach((product) => (product.categoryId = 5))
  const left = await open('/products')
  left.selectCategory(5)
  left.list.searchInput.value = 'Dish'
  left.search()
  await flushPromises()
  await left.list.loadMore()
  await left.list.loadMore()

  const { categoryId, list } = await open('/products')
  expect([categoryId.value, list.keyword.value, list.products.value.length]).toEqual([5, 'Dish', 45])
  const other = await open('/products?storeId=12')
  expect([other.categoryId.value, other.list.keyword.value]).toEqual([0, ''])
})

it('drops what comes for a store that is no longer shown', async () => {
  const { router, list, storeId } = await open('/products')
  let answerLate = () => {}
  vi.mocked(listStoreProducts).mockImplementationOnce(
    () =>
      new Promise(
        (resolve) =>
          (answerLate = () => resolve({ code: 0, message: '', data: { list: products, total: 45 } })),
      ),
  )
  void list.loadMore()
  await router.push('/products?storeId=12')
  await flushPromises()
  answerLate()
  await flushPromises()
  expect([storeId.value, list.products.value]).toEqual([12, []])
})

describe('several products at once', () => {
  const moveThirteen = async () => {
    const catalog = await open('/products')
    const { bulk } = catalog
    for (let id = 1; id <= 13; id++) bulk.toggle(id)
    bulk.openActions()
    bulk.targetCategory.value = 5
    return catalog
  }

  it('says how many could not be moved, and keeps those chosen', async () => {
    vi.mocked(updateProduct).mockImplementation((id) => (id === 4 || id === 9 ? gone() : done({} as Product)))
    const { bulk, message, sheet } = await moveThirteen()
    await bulk.runAction('move')
    expect(updateProduct).toHaveBeenCalledWith(1, { categoryId: 5 }, { silent: true })
    expect(message.value?.text).toMatch(/^11 completed; 2 could not/)
    expect([sheet.value, bulk.selected.value]).toEqual(['', [4, 9]])
  })

  it('lets a product go that somebody else has deleted', async () => {
    const { bulk, list, message, sheet } = await open('/products')
    bulk.openActions(products.shift())
    vi.mocked(updateProduct).mockImplementation(gone)
    await bulk.runAction('move')
    expect([sheet.value, message.value?.text]).toEqual(['', 'This product was deleted or is unavailable'])
    expect(list.products.value[0]?.id).toBe(2)
  })

  it('stays where it is when nothing could be moved', async () => {
    vi.mocked(updateProduct).mockRejectedValue(new ApiError('', { code: 409, data: null }))
    const { bulk, sheet } = await moveThirteen()
    await bulk.runAction('move')
    expect([sheet.value, bulk.error.value]).toEqual([
      'move',
      'The action could not be completed. Please retry.',
    ])
  })

  it('offers the other categories when the chosen one has been deleted', async () => {
    vi.mocked(updateProduct).mockRejectedValue(new ApiError('', { code: 400, data: null }))
    const { bulk, categories } = await moveThirteen()
    vi.mocked(listStoreCategories).mockImplementation((storeId) => done([{ id: 6, storeId, name: 'Rice' }]))
    await bulk.runAction('move')
    expect(bulk.error.value).toMatch(/^This category was deleted/)
    expect(categories.categories.value.map(({ name }) => name)).toEqual(['Rice'])
  })

  const lost = new ApiError('', { isTransportError: true })

  it('counts a product as deleted that somebody else has deleted, or whose answer was lost', async () => {
    vi.mocked(deleteProduct).mockImplementation(gone).mockRejectedValueOnce(lost)
    const { bulk, message } = await moveThirteen()
    await bulk.runAction('delete')
    expect([bulk.error.value, message.value]).toEqual(['', null])
  })

  it('counts products as moved that stand in their new category, though no answer ever came', async () => {
    vi.mocked(updateProduct).mockRejectedValue(lost)
    vi.mocked(getProduct).mockImplementation((id) => done({ id, storeId: 11, name: '', categoryId: 5 }))
    const { bulk, message, sheet } = await moveThirteen()
    await bulk.runAction('move')
    expect([sheet.value, bulk.error.value, message.value]).toEqual(['', '', null])
  })

  it('waits once for a service that fails, however many there are', async () => {
    vi.useFakeTimers()
    vi.mocked(updateProduct).mockRejectedValue(new ApiError('', { code: 500 }))
    vi.mocked(getProduct).mockRejectedValue(lost)
    const { bulk } = await moveThirteen()
    const moving = bulk.runAction('move')
    await vi.advanceTimersByTimeAsync(3000)
    vi.useRealTimers()
    await moving
    expect([updateProduct, getProduct].map((call) => vi.mocked(call).mock.calls.length)).toEqual([26, 19])
  })

  it.each([
    [0, 12],
    [30_000, 6],
  ])('gives up once there is no signal, and repeats no call that took %i ms', async (wait, calls) => {
    vi.useFakeTimers()
    vi.mocked(updateProduct).mockImplementation(async () => {
      // Six wait at the same time.
      await Promise.resolve()
      vi.setSystemTime(Date.now() + wait)
      throw lost
    })
    vi.mocked(getProduct).mockRejectedValue(lost)
    const { bulk } = await moveThirteen()
    const moving = bulk.runAction('move')
    await vi.advanceTimersByTimeAsync(3000)
    await moving
    vi.useRealTimers()
    expect([vi.mocked(updateProduct).mock.calls.length, bulk.error.value]).toEqual([
      calls,
      t('common.unconfirmed'),
    ])
  })

  it('sends nothing more once the merchant has gone to another store', async () => {
    const { router, bulk } = await moveThirteen()
    vi.mocked(updateProduct).mockImplementation(async () => {
      await router.push('/products?storeId=12')
      await flushPromises()
      return done({} as Product)
    })
    await bulk.runAction('move')
    expect(vi.mocked(updateProduct).mock.calls.length).toBeLessThanOrEqual(6)
  })
})

describe('categories', () => {
  it('shows all products again when the chosen category is deleted', async () => {
    const { categories, categoryId, sheet } = await open('/products?categoryId=5')
    expect(categoryId.value).toBe(5)
    vi.mocked(deleteCategory).mockImplementation(() => done(null))
    vi.mocked(listStoreCategories).mockImplementation(() => done([]))
    await categories.deleteCategory({ id: 5, storeId: 11, name: 'Soups' })
    expect([categoryId.value, sheet.value]).toEqual([0, 'categories'])
  })

  it('sends no name that stays the same, and leaves a refused one to the sheet', async () => {
    const { categories, sheet } = await open('/products')
    const refusal = new ApiError('Taken already.', { code: 409, data: null })
    vi.mocked(updateCategory).mockRejectedValue(refusal)
    const soups = { id: 5, storeId: 11, name: 'Soups', sortOrder: 3 }
    categories.editCategory(soups)
    await categories.saveCategory('Soups')
    expect([sheet.value, vi.mocked(updateCategory).mock.calls.length]).toEqual(['categories', 0])

    categories.editCategory(soups)
    await expect(categories.saveCategory('Stews')).rejects.toBe(refusal)
    expect(updateCategory).toHaveBeenCalledWith(5, { name: 'Stews', sortOrder: 3 }, { silent: true })
    expect(sheet.value).toBe('category')
    await categories.saveCategory('Soups')
    expect(sheet.value).toBe('categories')
  })
})

it.each([
  [{ price: 50, discountPrice: 12.5 }, 75],
  [{ price: 50, discountPrice: 50 }, null],
  [{ price: 50, discountPrice: 12.5, priceOnRequest: true }, null],
])('%o is a discount of %s per cent', (prices, percent) => {
  expect(discountPercent({ id: 1, storeId: 1, name: 'Tea', ...prices })).toBe(percent)
})
