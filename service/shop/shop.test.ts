import sharp from 'sharp'
import { beforeEach, expect, it } from 'vitest'
import type { PagedList } from '@/core/http/client'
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

it('lists the stores with their displays, and keeps other merchants away from them', async () => {
  const { list, total } = (await call<PagedList<{ id: number; devices: object[] }>>('GET /stores')).data
  expect([total, ...list.map(({ devices }) => devices.length)]).toEqual([2, 3, 2])
  expect(await call(`DELETE /stores/${list[0]?.id}`)).toMatchObject({ code: 409, data: { devices: 3 } })

  const other = (await phone.signIn('new.owner', 'sovella-demo-2')).accessToken
  expect((await phone.call<PagedList<object>>('GET /stores', undefined, other)).data.total).toBe(0)
  expect(await phone.call(`PUT /stores/${list[0]?.id}`, { name: 'Mine' }, other)).toMatchObject({ code: 404 })
})

it('gives the content of an ad back as it was sent', async () => {
  const contentData = { creation: { schemaVersion: 2, items: [], note: '{"quoted": "文字"}', none: null } }
  const id = await create({ name: ' Lunch ', contentData })
  expect((await call(`GET /ads/${id}`)).data).toMatchObject({ name: ' Lunch ', contentData })
  const text = JSON.stringify(contentData)
  await call(`PUT /ads/${id}`, { contentData: text })
  expect((await call<{ contentData: unknown }>(`GET /ads/${id}`)).data.contentData).toBe(text)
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

it('takes uploads for what they are, and serves them whole, in part and smaller', async () => {
  const upload = async (path: string, bytes: Uint8Array) => {
    const body = new FormData()
    body.append('file', new File([new Uint8Array(bytes)], 'photo.jpg', { type: 'image/jpeg' }))
    const headers = { Authorization: `Bearer ${token}` }
    const response = await phone.service.request(`http://127.0.0.1:5173/api/v1${path}`, {
      method: 'POST',
      body,
      headers,
    })
    return response.json()
  }
  const picture = await sharp({ create: { width: 800, height: 400, channels: 3, background: 'teal' } })
    .jpeg()
    .toBuffer()
  expect(await upload('/upload/image', Buffer.from('<svg onload="alert(1)">'))).toMatchObject({ code: 415 })
  expect(await upload('/upload/video', picture)).toMatchObject({ code: 415 })

  const { url } = (await upload('/upload/image', picture)).data
  expect(url).toMatch(/^http:\/\/127\.0\.0\.1:5173\/media\/main\/.+\.jpg$/)
  const part = await phone.service.request(url, { headers: { Range: 'bytes=2-5' } })
  expect([part.status, part.headers.get('Content-Range')]).toEqual([206, `bytes 2-5/${picture.length}`])

  const small = await phone.service.request(
    `${url}?x-oss-process=image/resize,w_240,h_240,m_lfit,limit_1/quality,q_80/format,webp`,
  )
  const { width, height, format } = await sharp(Buffer.from(await small.arrayBuffer())).metadata()
  expect([width, height, format]).toEqual([240, 120, 'webp'])
})
