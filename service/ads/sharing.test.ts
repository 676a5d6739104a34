import { expect, it } from 'vitest'
import type { ShareFile, ShareItems, SharePoster } from '@/sharing/records'
import { startService } from '../testCalls'

it('lets out a marked copy and a poster of the newest version of an ad, however long its name', async () => {
  const { call, signIn, service } = startService()
  const { accessToken } = await signIn()
  const ask = <T>(path: string) => call<T>(`GET ${path}`, undefined, accessToken)
  await call('PUT /ads/103/info', { name: 'W'.repeat(100), expectedEditVersion: 1 }, accessToken)
  const { version, items } = (await ask<ShareItems>('/ads/103/share-items')).data
  expect(items).toMatchObject([{ index: 0, type: 'image' }])

  for (const kind of ['watermark', 'poster']) {
    const { data } = await ask<ShareFile>(`/ads/103/share-file?version=${version}&index=0&kind=${kind}`)
    const picture = await service.request(data.file?.url ?? '')
    expect(picture.headers.get('Content-Type')).toBe('image/png')
    expect(data.file?.url).not.toBe(items[0]?.url)
  }
  const stale = await ask('/ads/103/share-file?version=old&index=0&kind=poster')
  expect(stale).toMatchObject({ code: 409, data: { reason: 'version_changed' } })
})

it.each([
  ['video--1?orientation=vertical', { code: 0, data: { poster: { width: 1080 } } }],
  ['layout--999?orientation=vertical', { code: 404, data: { reason: 'template_unavailable' } }],
  ['video--1', { code: 400, data: { field: 'orientation' } }],
  ['video--1?orientation=vertical&orientation=horizontal', { code: 400, data: { field: 'orientation' } }],
])('answers for the poster of %s', async (template, answer) => {
  const { call, signIn } = startService()
  const { accessToken } = await signIn()
  const path = `GET /template-share-posters/${template}`
  expect(await call<SharePoster>(path, undefined, accessToken)).toMatchObject(answer)
})
