import type { Hono } from 'hono'
import type { Product as ListedProduct, ProductMediaItem, ProductPayload } from '@/products/productRecord'
import { done, donePage, refuse, without, type Call, type ServiceEnv } from '../core/answers'
import { type Fields, readBody } from '../core/body'
import { mine, own } from '../core/owner'
import { isoTime } from '../core/time'
import { nextId, now, type World } from '../core/world'
import type { Product } from './records'

export const MOST_MEDIA = 6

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
    ...without(product, 'accountId', 'requestId'),
    images: urls('image'),
    videos: urls('video'),
    updatedAt: isoTime(product.updatedAt),
    store: nameOf(state.stores, product.storeId),
    category: nameOf(state.productCategories, product.categoryId),
  }
}

const DETAILS = [
  'name',
  'nameForeign',
  'templateType',
  'description',
  'price',
  'priceOnRequest',
  'discountPrice',
  'memberPrice',
  'portions',
  'brand',
  'specifications',
  'features',
  'tags',
  'tasteTags',
  'spicyLevel',
  'ingredients',
  'cookingMethod',
  'nutrition',
  'targetAudience',
  'model',
  'warranty',
  'colors',
  'sizes',
  'material',
  'seasons',
  'style',
  'power',
  'dimensions',
  'weight',
  'certifications',
  'skinTypes',
  'capacity',
  'usage',
  'furnitureMaterial',
  'furnitureSize',
  'assembly',
  'media',
] as const satisfies readonly (keyof ProductPayload)[]

function readDetails(body: Fields): Partial<Product> {
  if (body.has('name')) body.text('name', { min: 1, max: 100 })
  if (body.has('description')) body.text('description', { max: 2000 })
  if (body.records('media').length > MOST_MEDIA) refuse(400, 'invalidRequest', { field: 'media' })
  const sent = DETAILS.filter((field) => body.raw(field) !== undefined)
  return Object.fromEntries(sent.map((field) => [field, body.raw(field)]))
}

/** Only a category of the same store will do. */
function readCategory(c: Call, body: Fields, storeId: number): number {
  const id = body.has('categoryId') ? body.integer('categoryId') : 0
  const { productCategories } = c.get('world').state
  const isOfStore = productCategories.some((category) => category.id === id && category.storeId === storeId)
  return id === 0 || isOfStore ? id : refuse(400, 'invalidRequest', { field: 'categoryId' })
}

/** Every save has a time of its own, so that the app can tell two of them apart. */
export function changeProduct(world: World, product: Product, changes: Partial<Product>): void {
  Object.assign(product, changes, { updatedAt: Math.max(now(world), product.updatedAt + 1) })
}

export function productRoutes(api: Hono<ServiceEnv>): void {
  const find = (c: Call) =>
    own(c, c.get('world').state.products, c.req.param('id'), () =>
      refuse(404, 'notFound', { reason: 'product_not_found' }),
    )

  function donePageOf(c: Call, products: readonly Product[]): Response {
    const keyword = (c.req.query('keyword') ?? '').trim().toLowerCase()
    const isFound = ({ name, nameForeign = '' }: Product) =>
      [name, nameForeign].some((text) => text.toLowerCase().includes(keyword))
    return donePage(c, products.filter(isFound), (product) => productOf(c.get('world'), product))
  }

  api.get('/products', (c) => donePageOf(c, mine(c, c.get('world').state.products)))

  api.get('/stores/:id/products', (c) => {
    const { state } = c.get('world')
    const store = own(c, state.stores, c.req.param('id'))
    const categoryId = Number(c.req.query('categoryId') ?? 0)
    const isListed = (product: Product) =>
      product.storeId === store.id && (!categoryId || product.categoryId === categoryId)
    return donePageOf(c, state.products.filter(isListed))
  })

  api.post('/products', async (c) => {
    const world = c.get('world')
    const body = await readBody(c)
    const requestId = body.text('requestId', { min: 1, max: 80 })
    const known = mine(c, world.state.products).find((product) => product.requestId === requestId)
    if (known) return done(c, productOf(world, known))

    const { id: storeId } = own(c, world.state.stores, body.raw('storeId'))
    const product: Product = {
      ...readDetails(body),
      id: nextId(world),
      accountId: c.get('account').id,
      storeId,
      categoryId: readCategory(c, body, storeId),
      name: body.text('name', { min: 1, max: 100 }),
      requestId,
      updatedAt: now(world),
    }
    world.state.products.unshift(product)
    return done(c, productOf(world, product))
  })

  api.get('/products/:id', (c) => done(c, productOf(c.get('world'), find(c))))

  api.put('/products/:id', async (c) => {
    const world = c.get('world')
    const body = await readBody(c)
    const product = find(c)
    if (body.has('expectedUpdatedAt') && body.raw('expectedUpdatedAt') !== isoTime(product.updatedAt)) {
      refuse(409, 'productConflict', { reason: 'product_conflict', product: productOf(world, product) })
    }
    const changes = readDetails(body)
    if (body.has('categoryId')) changes.categoryId = readCategory(c, body, product.storeId)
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
