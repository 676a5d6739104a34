import type { Hono } from 'hono'
import type { Ad as ListedAd, AdAsset } from '@/core/api/adRecord'
import { done, donePage, refuse, without, type Call, type ServiceEnv } from '../core/answers'
import { fieldsOf, Fields, readBody } from '../core/body'
import { mine, own } from '../core/owner'
import { isoTime } from '../core/time'
import { nextId, now, type World } from '../core/world'
import { generationOf, generationsOf } from './generation'
import type { Ad, Generation } from './records'

/** The content goes back as it came; a finished generation is added to it. A layout has its pictures as assets alone. */
function contentOf({ adType, contentData }: Ad, result: Generation | undefined): unknown {
  if (!result || adType === 'template_image') return contentData
  const imageUrls = result.images
  const videoUrls = result.videos.map(({ url }) => url)
  const generated = { imageUrls, videoUrls, visualBrief: result.visualBrief }
  if (typeof contentData !== 'string') return { ...Object(contentData), generated }
  return JSON.stringify({ ...Object(JSON.parse(contentData || '{}')), generated })
}

type AdMedium = Pick<AdAsset, 'type' | 'url' | 'duration'>

function generatedMedia({ images, videos }: Generation): AdMedium[] {
  return [
    ...images.map((url) => ({ type: 'image' as const, url, duration: 0 })),
    ...videos.map((video) => ({ type: 'video' as const, ...video })),
  ]
}

function uploadedMedia({ contentData }: Ad): AdMedium[] {
  const medium = fieldsOf(contentData).record('creationUpload').record('media')
  const url = medium.words('url')
  const type = medium.raw('kind') === 'video' ? 'video' : 'image'
  return url ? [{ type, url, duration: Number(medium.raw('duration')) || 0 }] : []
}

export function adOf(world: World, ad: Ad): ListedAd {
  const generations = generationsOf(world, ad.id)
  const statusOf = (generation: Generation) => generationOf(world, generation).status
  const status = generations[0] && statusOf(generations[0])
  // What was made before stays until something new is done.
  const result = generations.find((generation) => statusOf(generation) === 'done')
  const media: (AdMedium & { id?: number })[] =
    ad.entries?.map(({ id, type, url, duration }) => ({ id, type, url, duration })) ??
    (result ? generatedMedia(result) : uploadedMedia(ad))
  return {
    ...without(ad, 'accountId', 'workId', 'requestId', 'entries'),
    code: `AD${String(ad.id).padStart(6, '0')}`,
    contentData: contentOf(ad, result),
    coverUrl: ad.coverUrl || (result?.images[0] ?? ''),
    assets: media.map((asset, index) => ({
      id: ad.id * 100 + index,
      adId: ad.id,
      sortOrder: index,
      ...asset,
    })),
    createdAt: isoTime(ad.createdAt),
    updatedAt: isoTime(ad.updatedAt),
    publishedAt: ad.publishedAt === null ? undefined : isoTime(ad.publishedAt),
    versionCount: world.state.ads.filter((other) => other.workId === ad.workId).length,
    latestGenStatus: status === 'done' ? undefined : status,
  }
}

/** What the service keeps as an ad and a merchant does not know as one. */
export const NOT_LISTED = ['character', 'task_copy']
const AD_TYPES = ['classic', 'template_image', 'upload', 'character'] as const

/** JSON text must read as a record; a record is taken as it is. */
function readRecord(body: Fields, field: string): unknown {
  const value = body.raw(field)
  try {
    const record: unknown = typeof value === 'string' ? JSON.parse(value) : value
    if (typeof record === 'object' && !Array.isArray(record)) return value
  } catch {
    // Refused below.
  }
  return refuse(400, 'invalidRequest', { field })
}

function readAd(c: Call, body: Fields): Partial<Ad> {
  const changes: Partial<Ad> = {}
  if (body.has('name')) changes.name = body.text('name', { max: 200 })
  if (body.has('storeId')) {
    const storeId = body.integer('storeId')
    changes.storeId = storeId && own(c, c.get('world').state.stores, storeId).id
  }
  if (body.has('adType')) changes.adType = body.choice('adType', AD_TYPES)
  if (body.has('aspectRatio')) {
    changes.aspectRatio = body.text('aspectRatio', { max: 20 })
    if (!/^\d+:\d+$/.test(changes.aspectRatio)) refuse(400, 'invalidRequest', { field: 'aspectRatio' })
  }
  if (body.has('coverUrl')) changes.coverUrl = body.text('coverUrl', { max: 2000 })
  if (body.has('templateKey')) changes.templateKey = body.text('templateKey', { max: 200 })
  if (body.has('templateId')) changes.templateId = body.integer('templateId')
  if (body.has('templateRevision')) changes.templateRevision = body.integer('templateRevision')
  if (body.has('contentData')) changes.contentData = readRecord(body, 'contentData')
  if (body.has('templateData')) changes.templateData = readRecord(body, 'templateData')
  return changes
}

/** The ad that a new one is a version of: an upload names it beside its content, a creation within. */
function readParent(c: Call, body: Fields): Ad | undefined {
  const content = body.record('contentData')
  const [parentId] = [body, content.record('creation'), content.record('creationUpload')]
    .map((record) => Number(record.raw('parentAdId')))
    .filter((id) => id > 0)
  return parentId ? own(c, c.get('world').state.ads, parentId) : undefined
}

function isListed(c: Call, ad: Ad): boolean {
  const storeId = Number(c.req.query('storeId') ?? 0)
  const keyword = (c.req.query('keyword') ?? '').trim().toLowerCase()
  const isOfStore = ad.storeId === storeId || (c.req.query('unassigned') === '1' && ad.storeId === 0)
  const isFromAI = ad.adType === 'classic' || ad.adType === 'template_image'
  return (
    !NOT_LISTED.includes(ad.adType) &&
    (!storeId || isOfStore) &&
    ad.name.toLowerCase().includes(keyword) &&
    (c.req.query('source') !== 'ai' || isFromAI)
  )
}

export function adRoutes(api: Hono<ServiceEnv>): void {
  api.get('/ads', (c) => {
    const world = c.get('world')
    const newest = new Map<number, Ad>()
    for (const ad of mine(c, world.state.ads)) {
      if (ad.versionNo > (newest.get(ad.workId)?.versionNo ?? 0)) newest.set(ad.workId, ad)
    }
    const listed = [...newest.values()]
      .filter((ad) => isListed(c, ad))
      .sort((a, b) => b.updatedAt - a.updatedAt)
    return donePage(c, listed, (ad) => adOf(world, ad))
  })

  api.post('/ads', async (c) => {
    const world = c.get('world')
    const { ads } = world.state
    const body = await readBody(c)
    const requestId = body.words('requestId')
    const accountId = c.get('account').id
    const known = mine(c, ads).find((ad) => requestId !== '' && ad.requestId === requestId)
    if (known) return done(c, adOf(world, known))

    const id = nextId(world)
    const parent = readParent(c, body)
    const ad: Ad = {
      id,
      accountId,
      workId: parent?.workId ?? id,
      versionNo: parent
        ? Math.max(...ads.filter((a) => a.workId === parent.workId).map((a) => a.versionNo)) + 1
        : 1,
      requestId,
      name: '',
      storeId: 0,
      adType: 'classic',
      aspectRatio: '9:16',
      coverUrl: '',
      contentData: {},
      templateData: undefined,
      templateId: 0,
      templateKey: '',
      templateRevision: 0,
      status: 'draft',
      createdAt: now(world),
      updatedAt: now(world),
      publishedAt: null,
      editVersion: 1,
      ...readAd(c, body),
    }
    ads.push(ad)
    return done(c, adOf(world, ad))
  })

  api.get('/ads/:id{[0-9]+}', (c) => {
    const world = c.get('world')
    return done(c, adOf(world, own(c, world.state.ads, c.req.param('id'))))
  })

  api.put('/ads/:id{[0-9]+}', async (c) => {
    const world = c.get('world')
    const ad = own(c, world.state.ads, c.req.param('id'))
    const changes = readAd(c, await readBody(c))
    Object.assign(ad, changes, { updatedAt: now(world), editVersion: ad.editVersion + 1 })
    return done(c, adOf(world, ad))
  })
}
