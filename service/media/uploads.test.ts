/*
 * Sends requests straight to a service started in the test and checks how media are taken in and
 * handed out. The tests cover a refusal after a full read, uploads told by their bytes, partial
 * and resized answers, and style samples without a token. Every test starts a service of its own.
 */
import sharp from 'sharp'
import { expect, it } from 'vitest'
import { startService } from '../testCalls'

it('hears an upload out before it refuses it', async () => {
  const body = new FormData()
  body.append('file', new File(['a photo'], 'photo.jpg'))
  const request = new Request('http://127.0.0.1:5173/api/v1/upload/image', { method: 'POST', body })
  const answer = await startService().service.fetch(request)
  expect(await answer.json()).toMatchObject({ code: 401 })
  // Without the full read ahead of the token check, the 401 could come with the body untouched.
  expect(request.bodyUsed).toBe(true)
})

it('takes uploads for what they are, and serves them whole, in part and smaller', async () => {
  const phone = startService()
  const token = (await phone.signIn()).accessToken
  const upload = async (path: string, bytes: Uint8Array) => {
    const body = new FormData()
    // Name and type claim a JPEG whatever the bytes are, so the refusals below must come from the
    // bytes.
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
  // Both ends of a range count, so 2-5 is four bytes.
  expect([part.status, part.headers.get('Content-Range')]).toEqual([206, `bytes 2-5/${picture.length}`])

  const small = await phone.service.request(
    `${url}?x-oss-process=image/resize,w_240,h_240,m_lfit,limit_1/quality,q_80/format,webp`,
  )
  const { width, height, format } = await sharp(Buffer.from(await small.arrayBuffer())).metadata()
  // 800 by 400 fits into 240 by 240 at a scale of 0.3, hence 120 high.
  expect([width, height, format]).toEqual([240, 120, 'webp'])
})

it('shows a sample of each style of characters to img elements, which have no token', async () => {
  const { service } = startService()
  const size = 'x-oss-process=image/resize,w_360,h_360/format,webp'
  const ask = (path: string) => service.request(`http://127.0.0.1:5173${path}?${size}`)
  const answers = await Promise.all(
    ['/api/v1/character-style-assets/3d', '/media/main/character-styles/v1/3d.webp'].map(ask),
  )
  const pictures = await Promise.all(answers.map(async (answer) => Buffer.from(await answer.arrayBuffer())))
  expect((await sharp(pictures[0]).metadata()).width).toBe(360)
  // Both addresses lead to the same file name and instruction, so the bytes must agree exactly.
  expect(pictures[1]).toEqual(pictures[0])
  // Plain objects inherit toString, so a lookup that accepts inherited keys would take it for a
  // style.
  expect((await ask('/api/v1/character-style-assets/toString')).status).toBe(404)
})
