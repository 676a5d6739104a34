import type { Hono } from 'hono'
import type { Product as ListedProduct, ProductMediaItem, ProductPayload } from '@/products/productRecord'
import { done, donePage, refuse, without, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { trimmed } from '../core/checks'
import { mine, own } from '../core/owner'
import { idText, readQuery } from '../core/query'
import { isoTime } from '../core/time'
import { nextId, now, type World } from '../core/world'
import { newProduct, productChanges, type ProductChanges } from './productChecks'
import type { Product } from './records'

/** Older products hold the list as JSON text. */
export function mediaOf({ media = [] }: Product): readonly ProductMediaItem[] {
  return typeof media === 'string' ? (JSON.parse(media) as ProductMediaItem[]) : media
}

function productOf({ state }: World, product: Product): ListedProduct {
  const media = mediaOf(product)
  const urls = (type: ProductMediaItem['type']) =>
    media.filter((medium) => medium.type === type).map(({ url }) => url)
  const nameOf = (list: readonly { id: number; name: string }[], id: number) => {
    const found = list.find((one) => one.id === id)
    return found ? { name: found.name } : null
  }
  return {
    ...without(product, 'accountId'),
    images: urls('image'),
    videos: urls('video'),
    updatedAt: isoTime(product.updatedAt),
    store: nameOf(state.stores, product.storeId),
    category: nameOf(state.productCategories, product.categoryId),
  }
}

/** A product stays in its store and moves between that store's categories only. */
function refuseForeign(c: Call, sent: Partial<ProductPayload>, ownStoreId: number): void {
  const { storeId = ownStoreId, categoryId = 0 } = sent
  const category = c.get('world').state.productCategories.find(({ id }) => id === categoryId)
  if (storeId !== ownStoreId) refuse(400, 'invalidRequest', { field: 'storeId' })
  if (categoryId && category?.storeId !== ownStoreId) refuse(400, 'invalidRequest', { field: 'categoryId' })
}

/** Every save has a time of its own, so that the app can tell two of them apart. */
export function changeProduct(world: World, product: Product, changes: Partial<Product>): void {
  Object.assign(product, changes, { updatedAt: Math.max(now(world), product.updatedAt + 1) })
}

interface ProductQuery {
  keyword?: string
  categoryId?: string
}

export function productRoutes(api: Hono<ServiceEnv>): void {
  const find = (c: Call) =>
    own(c, c.get('world').state.products, c.req.param('id'), () =>
      refuse(404, 'notFound', { reason: 'product_not_found' }),
    )

  function donePageOf(c: Call, products: readonly Product[], sought = ''): Response {
    const keyword = sought.toLowerCase()
    const isFound = ({ name, nameForeign = '' }: Product) =>
      [name, nameForeign].some((text) => text.toLowerCase().includes(keyword))
    return donePage(c, products.filter(isFound), (product) => productOf(c.get('world'), product))
  }

  api.get('/products', (c) => {
    const { keyword } = readQuery<ProductQuery>(c, {}, { keyword: trimmed() })
    return donePageOf(c, mine(c, c.get('world').state.products), keyword)
  })

  api.get('/stores/:id/products', (c) => {
    const { state } = c.get('world')
    const store = own(c, state.stores, c.req.param('id'))
    const known = { categoryId: idText, keyword: trimmed() }
    const { categoryId, keyword } = readQuery<ProductQuery>(c, {}, known)
    const isListed = (product: Product) =>
      product.storeId === store.id && (!categoryId || product.categoryId === Number(categoryId))
    return donePageOf(c, state.products.filter(isListed), keyword)
  })

  api.post('/products', async (c) => {
    const world = c.get('world')
    const body = (await readBody(c)).as<ProductPayload>(newProduct)
    refuseForeign(c, body, own(c, world.state.stores, body.storeId).id)
    const product = { ...body, id: nextId(world), accountId: c.get('account').id, updatedAt: now(world) }
    world.state.products.unshift(product)
    return done(c, productOf(world, product))
  })

  api.get('/products/:id', (c) => done(c, productOf(c.get('world'), find(c))))

  api.put('/products/:id', async (c) => {
    const world = c.get('world')
    const { expectedUpdatedAt, ...changes } = (await readBody(c)).as<ProductChanges>(productChanges)
    const product = find(c)
    if (expectedUpdatedAt !== undefined && expectedUpdatedAt !== isoTime(product.updatedAt)) {
      refuse(409, 'productConflict', { reason: 'product_conflict', product: productOf(world, product) })
    }
    refuseForeign(c, changes, product.storeId)
    changeProduct(world, product, changes)
    return done(c, productOf(world, product))
  })

  api.delete('/products/:id', (c) => {
    const { state } = c.get('world')
    const product = find(c)
    state.products = state.products.filter((other) => other !== product)
    return done(c)
  })
}
