import { expect, it } from 'vitest'
import { normalizeCanvasDoc } from '@/ads/canvas/readCanvasDoc'
import type { BillingSummary } from '@/billing/records'
import { fromJson } from '@/core/records'
import type { CopyAssistRequest, CopySuggestion } from '@/creation/template/copy/copyAssistRequest'
import type { BackdropItem, CanvasTemplate, StyleTemplate } from '@/templates/catalog/rows'
import { startService } from '../testCalls'

it('offers the templates of a region in the words and prices of whoever asks', async () => {
  const { call, signIn, service } = startService()
  const { accessToken } = await signIn()
  const list = async (query: string, locale: string) => {
    const path = `GET /ad-style-templates?type=image&${query}`
    return (await call<StyleTemplate[]>(path, undefined, accessToken, { 'X-Locale': locale })).data
  }
  const [first] = await list('region=auto&currency=SAR', 'ar')
  expect(first).toMatchObject({ styleKey: 'mena_majlis', nameAr: 'مجلس' })
  expect(first?.demoVertical).toContain('.ar.SAR.png')
  const sample = await service.request(first?.demoVertical ?? '')
  expect(sample.headers.get('Content-Type')).toBe('image/png')

  const inHongKong = await list('region=hk', 'zh-HK')
  expect(inHongKong.some(({ styleKey }) => styleKey.startsWith('mena_'))).toBe(false)
  const asked = await list('region=hk&includeStyleKey=mena_cafe', 'zh-HK')
  expect(asked).toHaveLength(inHongKong.length + 1)
})

it('opens canvas templates and canvas works in layers that the editor can read', async () => {
  const { call, signIn } = startService()
  const { accessToken } = await signIn()
  const get = async <T>(path: string) => (await call<T>(`GET ${path}`, undefined, accessToken)).data
  const templates = await get<CanvasTemplate[]>('/canvas-templates?region=auto')
  const documents = await Promise.all(
    templates.map(async ({ id }) => (await get<CanvasTemplate>(`/canvas-templates/${id}`)).docJson),
  )
  expect(new Set(documents.map((document) => typeof document))).toEqual(new Set(['object', 'string']))
  const { contentData } = await get<{ contentData: { canvasEditor: { doc: unknown } } }>('/ads/132')
  for (const document of [...documents.map(fromJson), contentData.canvasEditor.doc]) {
    expect(normalizeCanvasDoc(document)).toEqual(document)
  }
  expect(await call('GET /canvas-templates/99', undefined, accessToken)).toMatchObject({ code: 404 })
})

it('keeps the favourites of each merchant, newest first', async () => {
  const { call, signIn } = startService()
  const mei = (await signIn()).accessToken
  const other = (await signIn('new.owner', 'sovella-demo-2')).accessToken
  for (const key of ['video--1', 'menu--auto', 'video--1']) {
    await call(`PUT /template-favorites/${key}`, undefined, mei)
  }
  const keys = async (token: string) => (await call('GET /template-favorites', undefined, token)).data
  expect(await keys(mei)).toEqual([{ key: 'video--1' }, { key: 'menu--auto' }])
  await call('DELETE /template-favorites/video--1', undefined, mei)
  expect([await keys(mei), await keys(other)]).toEqual([[{ key: 'menu--auto' }], []])
  expect(await call('PUT /template-favorites/anything', undefined, mei)).toMatchObject({ code: 404 })
})

it.each([
  [
    'mei.noodles',
    'sovella-demo-1',
    { status: 'active', storesUsed: 2, devicesUsed: 5, pointsAvailable: 1010 },
  ],
  ['harbour.mall', 'sovella-demo-3', { status: 'active', devicesUsed: 50, imageQuotaRemaining: 212 }],
  ['old.bakery', 'sovella-demo-4', { status: 'expired', canUseImage: false }],
  ['new.owner', 'sovella-demo-2', { status: 'none', planCode: 'none', canUseImage: false }],
])('tells the plan of %s', async (username, password, plan) => {
  const { call, signIn } = startService()
  const { accessToken } = await signIn(username, password)
  const { data } = await call<BillingSummary>('GET /billing/summary', undefined, accessToken)
  expect(data).toMatchObject(plan)
  expect('pointsPrices' in data).toBe(['mei.noodles', 'old.bakery'].includes(username))
})

it('writes the copy of an ad in its own language, and another when the first does not please', async () => {
  const { call, signIn } = startService()
  const { accessToken } = await signIn()
  const ask = async (body: Partial<CopyAssistRequest>) =>
    (await call<CopySuggestion>('POST /ai/copy-assist?aiConsent=1', body, accessToken)).data
  const request = { language: 'en-US' as const, items: [{ name: '雲吞麵' }, { name: '蛋撻' }] }
  const first = await ask(request)
  expect(first.headline).toContain('Wonton noodles')
  expect(first.sellingPoints).toContain('Nathan Road')
  const second = await ask({ ...request, avoid: first })
  expect(second.headline).not.toBe(first.headline)
  expect((await ask({ ...request, language: 'zh-HK' })).headline).toContain('雲吞麵')
})

it('offers scenes until they are withdrawn', async () => {
  const { call, signIn, service } = startService()
  const { accessToken } = await signIn()
  const list = async () =>
    (await call<BackdropItem[]>('GET /template-backdrops?region=auto', undefined, accessToken)).data
  const [first] = await list()
  const picture = await service.request(first?.imageUrl ?? '')
  expect(picture.headers.get('Content-Type')).toBe('image/jpeg')
  await call('POST /service/switches', { feature: 'withdrawnBackdrop', value: first?.id })
  expect((await list()).some(({ id }) => id === first?.id)).toBe(false)
})
