import { inGroups } from '@/core/async/inGroups'
import type { ApiRequestOptions } from '@/core/http/client'
import { listProducts, listStoreProducts } from './api'
import { listStoreCategories, type ProductCategory } from './categoryRecord'
import type { Product } from './productRecord'

const PAGE_SIZE = 100
const MAX_PRODUCT_PAGES = 10

interface AllProducts {
  list: Product[]
  /** There are more than could be read. */
  capped: boolean
}

/** A store's products, or with 0 those of all stores. `showFirst` gets what has come while the others are on their way. */
export async function listAllProducts(
  storeId: number,
  keyword = '',
  options?: ApiRequestOptions,
  showFirst: (first: Product[]) => void = () => {},
): Promise<AllProducts> {
  async function read(page: number) {
    const query = { page, pageSize: PAGE_SIZE, keyword }
    const { data } = await (storeId
      ? listStoreProducts(storeId, query, options)
      : listProducts(query, options))
    const own = data.list.filter((product) => !storeId || product.storeId === storeId)
    return { own, count: data.list.length, total: data.total }
  }

  const { own, count, total } = await read(1)
  const pages = count ? Math.ceil(total / count) : 1
  if (pages > 1) showFirst(own)
  const others = Array.from({ length: Math.min(pages, MAX_PRODUCT_PAGES) - 1 }, (_, index) => index + 2)
  const products = new Map(own.map((product) => [product.id, product]))
  for (const answer of await inGroups(others, read)) {
    if (answer.status === 'rejected') throw answer.reason
    for (const product of answer.value.own) if (!products.has(product.id)) products.set(product.id, product)
  }
  return { list: [...products.values()], capped: pages > MAX_PRODUCT_PAGES }
}

/** A list of products reads well without its categories, too. */
export async function loadStoreCategories(storeId: number): Promise<ProductCategory[]> {
  try {
    return (await listStoreCategories(storeId, { silent: true })).data
  } catch {
    return []
  }
}

/**
 * The store's products, and those of other stores where one of `ids` is missing. An id that is `judged` and not among the
 * products belongs to one that no longer exists; of any other nobody knows.
 */
export async function loadProductsByIds(
  storeId: number,
  ids: readonly number[],
  options?: ApiRequestOptions,
): Promise<{ products: Product[]; judged: Set<number> }> {
  const { list: own } = await listAllProducts(storeId, '', options)
  const foundIn = (products: readonly Product[]) => ids.filter((id) => products.some((one) => one.id === id))
  if (foundIn(own).length === ids.length) return { products: own, judged: new Set(ids) }

  // Without the other stores' products, the missing ones stay unknown.
  const others = await listAllProducts(0, '', { ...options, silent: true }).catch(() => null)
  const known = new Set(own.map(({ id }) => id))
  const products = [...own, ...(others?.list ?? []).filter(({ id }) => !known.has(id))]
  const isComplete = others !== null && !others.capped
  return { products, judged: new Set(isComplete ? ids : foundIn(products)) }
}
