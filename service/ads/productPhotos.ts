import type { Hono } from 'hono'
import { createMiddleware } from 'hono/factory'
import { done, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { mine, own } from '../core/owner'
import { nextId, now, worldAt, type World } from '../core/world'
import { addMedium } from '../media/media'
import { themeOf } from '../media/artwork/themes'
import { changeProduct, mediaOf, MOST_MEDIA } from '../shop/products'
import { generationEnd, generationOf, refuseGeneration } from './generation'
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

export function productPhotoRoutes(api: Hono<ServiceEnv>): void {
  api.post('/ai/product-image', async (c) => {
    const world = c.get('world')
    const request = await readBody(c)
    const { id: productId } = own(c, world.state.products, request.raw('productId'))
    const name = request.text('name', { min: 1, max: 100 })
    const words = `${name}\n${request.words('description')}`
    refuseGeneration(c, request, words)
    const id = nextId(world)
    const { picture, palette } = themeOf(name, words, id)
    world.state.productPhotos.unshift({
      ...{ id, productId, accountId: c.get('account').id, startedAt: now(world), isPlaced: false },
      failure: /fail: ?(.+)/.exec(words)?.[1] ?? '',
      images: [addMedium(world, 'png', { kind: 'picture', picture, palette })],
      ...{ adId: 0, requestId: '', videos: [], visualBrief: '' },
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
