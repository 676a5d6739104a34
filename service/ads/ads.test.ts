/*
 * Follows ads through the service: creating and saving them, generating pictures from a brief and
 * reading the results. Each test signs in to a new service, and the helpers send the current token
 * along. Generation runs by the clock of the service, which wait moves forward, so a task of
 * several seconds is finished without waiting. A brief can also ask for a refusal or a failure
 * through words in its customText. Good bodies come from aiAd, aiBrief and uploadAdBody, and most
 * tests change a single part of them.
 */
import sharp from 'sharp'
import { beforeEach, expect, it } from 'vitest'
import { parseContentData, type Ad } from '@/core/api/adRecord'
import type { PagedList } from '@/core/http/client'
import { asRecord, fromJson } from '@/core/records'
import { uploadAdBody } from '@/creation/upload/uploadAd'
import type { UploadMedia } from '@/creation/upload/uploadRecord'
import { aiAd, aiBrief } from '../testBodies'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  phone = startService()
  token = (await phone.signIn()).accessToken
})

const call = <T>(request: string, body?: unknown) => phone.call<T>(request, body, token)
const wait = (seconds: number) => phone.call('POST /service/clock', { forward: seconds })
/**
 * Hands back just the id, so tests that care about a refused ad post it themselves.
 */
const create = async (ad: object = aiAd()) => (await call<{ id: number }>('POST /ads', ad)).data.id
const generate = (id: number, brief: object) =>
  call<Made>(`POST /ads/${id}/generate?aiConsent=1`, aiBrief(brief))

interface Made {
  status: string
  stage: string
  taskId: number
  errorMsg: string
}

it('gives an ad back as it was sent, and forgets the template that a later save leaves out', async () => {
  const template = { templateKey: 'image--festive', templateRevision: 2 }
  // The facts hold JSON inside a string, with quotes and Chinese characters, to show that nothing
  // is escaped twice or lost on the way.
  const ad = { ...aiAd({ facts: '{"quoted": "文字"}', storeId: 11 }), ...template }
  const id = await create(ad)
  expect((await call(`GET /ads/${id}`)).data).toMatchObject(ad)
  // A save replaces the ad and does not merge into it: the store goes back to 0 and the template
  // fields to their empty values, although the ad was created with them.
  await call(`PUT /ads/${id}`, aiAd({ name: 'Supper' }))
  const saved = { name: 'Supper', storeId: 0, templateKey: '', templateRevision: 0 }
  expect((await call(`GET /ads/${id}`)).data).toMatchObject(saved)
})

it('makes one ad of a request, however often it is sent', async () => {
  const ids = []
  // The requests go out one after another, so the second r1 meets an ad that already exists and
  // gets its id.
  for (const requestId of ['r1', 'r1', 'r2']) ids.push(await create({ ...aiAd(), requestId }))
  expect([ids[0] === ids[1], ids[0] === ids[2]]).toEqual([true, false])
})

it('has works of the AI whose drafts can be saved as new ones', async () => {
  const { list } = (await call<PagedList<Ad>>('GET /ads?pageSize=100&source=ai')).data
  const works = list.filter((work) => 'creation' in parseContentData(work))
  for (const work of works) {
    const { name, storeId, adType, aspectRatio, templateId, templateKey } = work
    // What was generated is taken out because the check for new ads lists no such field and would
    // refuse the whole ad.
    const { generated: _, ...contentData } = parseContentData(work)
    // A templateId of 0 means that there is no template; then none of these fields may be sent, as
    // the strict check for a classic ad does not know templateId. The template data is parsed
    // first, since the check wants an object and not JSON text.
    const template = templateId && {
      templateId,
      templateKey,
      templateData: asRecord(fromJson(work.templateData)),
    }
    const ad = { name, storeId, adType, aspectRatio, contentData, ...(template || {}) }
    // The name stands on both sides so that a failure shows which work was refused.
    expect([name, (await call('POST /ads', ad)).data]).toMatchObject([name, { name }])
  }
  // Without this the test would also pass on an empty list, where the loop checks nothing.
  expect(works.length).toBeGreaterThan(10)
})

const url = 'https://media.example.com/1.png'
/**
 * An image of 800 by 600 unless told otherwise; the part passed in replaces single properties of
 * the medium.
 */
const upload = (media: Partial<UploadMedia> = {}) => {
  const medium: UploadMedia = { kind: 'image', url, width: 800, height: 600, duration: 0, ...media }
  return uploadAdBody({ name: 'Tea', storeId: 11, media: medium, parentAdId: 0, revision: 1 })
}

/** A picture that the canvas editor drew, and can open again. */
function drawn(src: string) {
  const size = { width: 1920, height: 1080 }
  const ad = upload(size) as { contentData: object }
  const doc = { version: 1, ...size, layers: [{ type: 'image', src }] }
  const canvasEditor = { version: 1, sourceKind: 'upload', doc }
  // A canvas picture states its orientation and not its pixels, so the ratio that upload gave is
  // replaced by 16:9, which fits 1920 by 1080.
  return { ...ad, aspectRatio: '16:9', contentData: { ...ad.contentData, canvasEditor } }
}

// Each row pairs an ad with the path of the field it is refused for, or undefined if it is taken.
// List positions are part of the path, as in items.0.key. The two videos stand on either side of
// the limit of 60 seconds, and contentData sent as JSON text is refused just like a missing one.
it.each<[object, string | undefined]>([
  [upload(), undefined],
  [upload({ kind: 'video', duration: 60 }), undefined],
  [upload({ kind: 'video', duration: 61 }), 'contentData.creationUpload.media.duration'],
  [upload({ url: 'blob:http://127.0.0.1/1' }), 'coverUrl'],
  [{ ...upload(), coverUrl: '' }, 'coverUrl'],
  [{ ...upload(), aspectRatio: '4:3' }, 'aspectRatio'],
  [{ ...upload(), orientation: 'portrait' }, 'orientation'],
  [{ ...upload(), requestId: 'r1' }, 'requestId'],
  [drawn(url), undefined],
  [drawn('data:image/png;base64,iVBORw0KGgo='), 'contentData.canvasEditor.doc'],
  [{ name: 'Tea' }, 'adType'],
  [{ ...aiAd(), adType: 'task_copy' }, 'adType'],
  [{ ...aiAd(), contentData: undefined }, 'contentData'],
  [{ ...aiAd(), contentData: '{}' }, 'contentData'],
  [{ ...aiAd(), aspectRatio: '16:9' }, 'aspectRatio'],
  [{ ...aiAd(), storeId: 11 }, 'storeId'],
  [aiAd({ schemaVersion: 1 }), 'contentData.creation.schemaVersion'],
  [aiAd({ items: [{ name: 'Tea' }] }), 'contentData.creation.items.0.key'],
  [{ ...aiAd(), adType: 'template_image' }, 'templateId'],
])('takes an ad only as it must be: %#', async (ad, field) => {
  // An ad that is taken answers with data that has no field property, which is what undefined
  // stands for in the rows.
  expect((await call<{ field?: string }>('POST /ads', ad)).data.field).toBe(field)
})

// The field named is not always the one that was changed: asking for a video is refused for
// videoModel, and a product without a description for exactly that property.
it.each([
  [{ imageRoles: ['Brand logo'] }, 'imageRoles'],
  [{ imageModel: 'best' }, 'imageModel'],
  [{ videoDuration: 5 }, 'videoDuration'],
  [{ outputType: 'video' }, 'videoModel'],
  [{ products: [{ name: 'Tea', price: 22 }] }, 'products.0.description'],
  [{ market: '' }, 'market'],
])('makes nothing of a brief with %j', async (wrong, field) => {
  // The ad itself is a good one, so the refusal can only come from the brief.
  const id = await create()
  expect(await generate(id, wrong)).toMatchObject({ code: 400, data: { field } })
})

it('generates the picture of a brief in about ten seconds, once for each request', async () => {
  const id = await create(aiAd({ ratio: '16:9' }))
  const request = { requestId: 'r1', overlayText: 'Iced tea\nAll day' }
  const { taskId } = (await generate(id, request)).data
  // The same requestId gives the task that is already there, so a repeated tap does not start a
  // second generation.
  expect((await generate(id, request)).data.taskId).toBe(taskId)

  const stages: string[] = []
  // Each number is a further step, so the task is looked at after 0, 3, 8 and 11 seconds. Each
  // look finds the next stage; a finished task has an empty one, hence the space at the end of
  // 'done '.
  for (const seconds of [0, 3, 5, 3]) {
    await wait(seconds)
    const { status, stage } = (await call<Made>(`GET /ads/tasks/${taskId}`)).data
    stages.push(`${status} ${stage}`)
  }
  expect(stages).toEqual(['pending queued', 'processing generating', 'processing saving', 'done '])

  const ad = (await call<{ contentData: { generated: { imageUrls: string[] } } }>(`GET /ads/${id}`)).data
  const [url = ''] = ad.contentData.generated.imageUrls
  // The picture is fetched without a token, as an image view would do it.
  const picture = await phone.service.request(url)
  // Reading the size from the bytes proves that a real picture was drawn, and that the ratio of
  // 16:9 became 1920 by 1080.
  const { width, height } = await sharp(Buffer.from(await picture.arrayBuffer())).metadata()
  expect([width, height]).toEqual([1920, 1080])
})

it('refuses or fails a generation whose brief says so', async () => {
  const id = await create()
  // These are refused at once, with HTTP 200 and code 403, so no task comes into being. The reason
  // only has to occur somewhere in the text.
  for (const reason of ['quota_exceeded', 'plan_unavailable', 'ai_consent_required']) {
    const refusal = { status: 200, code: 403, data: { reason } }
    expect(await generate(id, { customText: `Noodles ${reason}` })).toMatchObject(refusal)
  }
  // This brief is accepted and gets a task, which fails later. The words after "fail: " come back
  // as its error message.
  const { taskId } = (await generate(id, { customText: 'fail: HTTP 429' })).data
  await wait(7)
  expect((await call(`GET /ads/tasks/${taskId}`)).data).toMatchObject({
    status: 'failed',
    errorMsg: 'HTTP 429',
  })
})

it('makes nothing with products that are gone or have another price by now', async () => {
  const noodles = { name: 'Wonton noodles', description: '', category: '', price: 0, imageUrl: '' }
  // The brief states a price of 40. Product 302 costs 42 by now, and the answer gives that amount
  // so that the app can show it.
  const product = { ...noodles, displayLines: ['Wonton noodles'], priceMode: 'store', priceAmount: 40 }
  const id = await create()
  const ask = async (productId: number) =>
    (await generate(id, { products: [{ ...product, productId }] })).data
  const products = [{ productId: 302, amount: 42 }]
  expect(await ask(302)).toEqual({ reason: 'price_changed', products })
  // No product has the id 999, so the answer lists it as unavailable and says nothing of its
  // price.
  expect(await ask(999)).toEqual({ reason: 'product_unavailable', productIds: [999] })
})

it('generates nothing once the plan has ended', async () => {
  // Changes the account for this test alone; beforeEach signs in the usual one again for the next.
  token = (await phone.signIn('old.bakery', 'sovella-demo-4')).accessToken
  const refusal = { code: 403, data: { reason: 'subscription_inactive' } }
  expect(await generate(await create(), { customText: 'Warm bread' })).toMatchObject(refusal)
})

it('keeps what was made, whether a later generation fails or an old draft is saved', async () => {
  const id = await create()
  await generate(id, { overlayText: 'Iced tea' })
  // After 11 seconds the first picture is done, as the stages above show. It has to be finished
  // before the second generation starts, or there would be nothing to keep.
  await wait(11)
  await generate(id, { customText: 'fail: HTTP 429' })
  await wait(7)
  const ad = (await call<{ latestGenStatus: string; assets: object[] }>(`GET /ads/${id}`)).data
  // The status is that of the latest generation, while the one asset is left from the first.
  expect([ad.latestGenStatus, ad.assets.length]).toEqual(['failed', 1])
  // The same kind of save succeeds on an ad with nothing generated yet. Here the body knows
  // nothing of the generations since, so it is refused and cannot wipe out their result.
  expect(await call(`PUT /ads/${id}`, aiAd())).toMatchObject({ code: 409, data: { reason: 'edit_conflict' } })
})

it('draws what an ad of an earlier release plays when somebody asks', async () => {
  // Both ads are there from the start of the service. The answers keep the order of the ids, so
  // older is 139 and upload is 125.
  const [older, upload] = await Promise.all(
    [139, 125].map((id) => call<{ media: { type: string; url: string }[] }>(`GET /ads/${id}/playable-media`)),
  )
  // A missing address becomes an empty one, so the test then fails on the status or type below and
  // not on a thrown error.
  const picture = await phone.service.request(older?.data.media[0]?.url ?? '')
  expect([picture.status, picture.headers.get('Content-Type')]).toEqual([200, 'image/png'])
  expect(upload?.data.media).toMatchObject([{ type: 'image' }])
})
