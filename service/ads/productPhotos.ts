import type { Hono } from 'hono'
import { createMiddleware } from 'hono/factory'
import type { Account } from '../account/records'
import { costOf } from '../billing/credits'
import { done, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { record, text, trimmed, whole, type Check } from '../core/checks'
import { mine, own } from '../core/owner'
import { nextId, now, worldAt, type World } from '../core/world'
import { themeOf } from '../media/artwork/themes'
import { addMedium } from '../media/media'
import { MOST_MEDIA } from '../shop/productChecks'
import { changeProduct, mediaOf } from '../shop/products'
import { refuseGeneration } from './generation'
import { generationEnd, generationOf } from './progress'
import type { ProductPhoto } from './records'

/** Puts a finished photo into its product, if there is still room. */
function place(world: World, photo: ProductPhoto): void {
  const end = generationEnd(world, photo)
  if (photo.isPlaced || !end) return
  photo.isPlaced = true
  const product = world.state.products.find(({ id }) => id === photo.productId)
  const media = product ? mediaOf(product) : []
  if (!product || end.hasFailed || media.length >= MOST_MEDIA) return
  const photos = photo.images.map((url) => ({ type: 'image' as const, url }))
  changeProduct(worldAt(world, end.at), product, { media: [...media, ...photos] })
}

/** Whatever is asked, the photos that are done by then are in their products. */
export const dueProductPhotos = createMiddleware<ServiceEnv>(async (c, next) => {
  const world = c.get('world')
  for (const photo of world.state.productPhotos) place(world, photo)
  await next()
})

interface PhotoRequest {
  requestId: string
  name: string
  description: string
  productId: number
}

const described = {
  requestId: text({ min: 1, max: 80 }),
  name: trimmed(100),
  description: text({ max: 2000 }),
  productId: whole(1),
}
/** Only who runs the service chooses a model; the empty text leaves it to the service. */
const photoRequest = ({ role }: Account): Check =>
  record(described, role === 'member' ? {} : { model: text() })

export function productPhotoRoutes(api: Hono<ServiceEnv>): void {
  api.post('/ai/product-image', async (c) => {
    const world = c.get('world')
    const request = await readBody(c)
    const { requestId, name, description, productId } = request.as<PhotoRequest>(
      photoRequest(c.get('account')),
    )
    const known = mine(c, world.state.productPhotos).find((photo) => photo.requestId === requestId)
    if (known) return done(c, { taskId: known.id })

    own(c, world.state.products, productId)
    const words = `${name}\n${description}`
    const cost = costOf({ images: 1 })
    refuseGeneration(c, words, cost)
    const id = nextId(world)
    const { picture, palette } = themeOf(name, [words], id)
    world.state.productPhotos.unshift({
      id,
      productId,
      accountId: c.get('account').id,
      startedAt: now(world),
      isPlaced: false,
      cost,
      failure: /fail: ?(.+)/.exec(words)?.[1] ?? '',
      images: [addMedium(world, 'png', { kind: 'picture', picture, palette })],
      adId: 0,
      requestId,
      videos: [],
      visualBrief: '',
    })
    return done(c, { taskId: id })
  })

  // One address tells of all that the AI makes; whatever is no photo of a product is looked for elsewhere.
  api.get('/ads/tasks/:id', async (c, next) => {
    const world = c.get('world')
    const photo = mine(c, world.state.productPhotos).find(({ id }) => id === Number(c.req.param('id')))
    if (!photo) return next()
    const task = generationOf(world, photo)
    return done(c, { ...task, resultData: task.resultData && { images: photo.images } })
  })
}
