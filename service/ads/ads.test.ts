import sharp from 'sharp'
import { beforeEach, expect, it } from 'vitest'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  phone = startService()
  token = (await phone.signIn()).accessToken
})

const call = <T>(request: string, body?: unknown) => phone.call<T>(request, body, token)
const wait = (seconds: number) => phone.call('POST /service/clock', { forward: seconds })
const create = async (ad: object) => (await call<{ id: number }>('POST /ads', ad)).data.id

interface Made {
  status: string
  stage: string
  taskId: number
  errorMsg: string
}

it('gives the content of an ad back as it was sent', async () => {
  const contentData = { creation: { schemaVersion: 2, items: [], note: '{"quoted": "文字"}', none: null } }
  const id = await create({ name: ' Lunch ', contentData })
  expect((await call(`GET /ads/${id}`)).data).toMatchObject({ name: ' Lunch ', contentData })
  const text = JSON.stringify(contentData)
  await call(`PUT /ads/${id}`, { contentData: text })
  expect((await call<{ contentData: unknown }>(`GET /ads/${id}`)).data.contentData).toBe(text)
})

it('makes one ad of a request, however often it is sent', async () => {
  const request = { name: 'Lunch', requestId: 'r1' }
  const ids = [await create(request), await create(request), await create({ ...request, requestId: 'r2' })]
  expect([ids[0] === ids[1], ids[0] === ids[2]]).toEqual([true, false])
})

it('generates the picture of a brief in about ten seconds, once for each request', async () => {
  const id = await create({ name: 'Tea', aspectRatio: '16:9' })
  const request = { requestId: 'r1', overlayText: 'Iced tea\nAll day', outputType: 'image' }
  const { taskId } = (await call<Made>(`POST /ads/${id}/generate`, request)).data
  expect((await call<Made>(`POST /ads/${id}/generate`, request)).data.taskId).toBe(taskId)

  const stages: string[] = []
  for (const seconds of [0, 3, 5, 3]) {
    await wait(seconds)
    const { status, stage } = (await call<Made>(`GET /ads/tasks/${taskId}`)).data
    stages.push(`${status} ${stage}`)
  }
  expect(stages).toEqual(['pending queued', 'processing generating', 'processing saving', 'done '])

  const ad = (await call<{ contentData: { generated: { imageUrls: string[] } } }>(`GET /ads/${id}`)).data
  const [url = ''] = ad.contentData.generated.imageUrls
  const picture = await phone.service.request(url)
  const { width, height } = await sharp(Buffer.from(await picture.arrayBuffer())).metadata()
  expect([width, height]).toEqual([1920, 1080])
})

it('refuses or fails a generation whose brief says so', async () => {
  const id = await create({ name: 'Trial' })
  const generate = (customText: string) => call<Made>(`POST /ads/${id}/generate`, { customText })
  for (const reason of ['quota_exceeded', 'plan_unavailable', 'ai_consent_required']) {
    expect(await generate(`Noodles ${reason}`)).toMatchObject({ status: 200, code: 403, data: { reason } })
  }
  const { taskId } = (await generate('fail: HTTP 429')).data
  await wait(7)
  expect((await call(`GET /ads/tasks/${taskId}`)).data).toMatchObject({
    status: 'failed',
    errorMsg: 'HTTP 429',
  })
})

it('generates nothing once the plan has ended', async () => {
  token = (await phone.signIn('old.bakery', 'sovella-demo-4')).accessToken
  const id = await create({ name: 'Bread' })
  expect(await call(`POST /ads/${id}/generate`, { customText: 'Warm bread' })).toMatchObject({
    code: 403,
    data: { reason: 'subscription_inactive' },
  })
})

it('keeps what was made before when a later generation fails', async () => {
  const id = await create({ name: 'Tea', contentData: '{"note":"as text"}' })
  await call(`POST /ads/${id}/generate`, { overlayText: 'Iced tea' })
  await wait(11)
  await call(`POST /ads/${id}/generate`, { customText: 'fail: HTTP 429' })
  await wait(7)
  const ad = (await call<{ latestGenStatus: string; assets: object[] }>(`GET /ads/${id}`)).data
  expect([ad.latestGenStatus, ad.assets.length]).toEqual(['failed', 1])
})

it('draws what an ad of an earlier release plays when somebody asks', async () => {
  const [older, upload] = await Promise.all(
    [139, 125].map((id) => call<{ media: { type: string; url: string }[] }>(`GET /ads/${id}/playable-media`)),
  )
  const picture = await phone.service.request(older?.data.media[0]?.url ?? '')
  expect([picture.status, picture.headers.get('Content-Type')]).toEqual([200, 'image/png'])
  expect(upload?.data.media).toMatchObject([{ type: 'image' }])
})
