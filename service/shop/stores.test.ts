import { expect, it } from 'vitest'
import type { PagedList } from '@/core/http/client'
import { aiAd, shopNamed } from '../testBodies'
import { startService } from '../testCalls'

it('lists the stores with their displays, and keeps other merchants away from them', async () => {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const call = <T>(request: string) => phone.call<T>(request, undefined, accessToken)
  const { list, total } = (await call<PagedList<{ id: number; devices: object[] }>>('GET /stores')).data
  expect([total, ...list.map(({ devices }) => devices.length)]).toEqual([2, 3, 2])
  expect(await call(`DELETE /stores/${list[0]?.id}`)).toMatchObject({ code: 409, data: { devices: 3 } })

  const other = (await phone.signIn('new.owner', 'sovella-demo-2')).accessToken
  expect((await phone.call<PagedList<object>>('GET /stores', undefined, other)).data.total).toBe(0)
  expect(await phone.call(`PUT /stores/${list[0]?.id}`, { name: 'Mine' }, other)).toMatchObject({ code: 404 })
})

it('keeps what an older store has, and takes nothing new of that kind', async () => {
  const phone = startService()
  const { accessToken } = await phone.signIn('harbour.mall', 'sovella-demo-3')
  const call = (request: string, body: object) => phone.call(request, body, accessToken)
  const store = shopNamed('Pop-up')
  const logoUrl = 'blob:http://127.0.0.1/1'
  for (const wrong of [{ name: ' ' }, { name: 'x'.repeat(41) }, { industry: 'beauty' }, { logoUrl }]) {
    const [field] = Object.keys(wrong)
    expect(await call('POST /stores', { ...store, ...wrong })).toMatchObject({ code: 400, data: { field } })
  }
  const { logoUrl: _, images: __, ...details } = { ...store, industry: 'Shopping centre' }
  expect(await call('PUT /stores/13', details)).toMatchObject({ code: 0, data: details })
  expect(await call('PUT /stores/13', { ...details, industry: 'beauty' })).toMatchObject({ code: 400 })
})

it('deletes a store only when nothing is left in it or its recycle bin, counting works as a merchant does', async () => {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const call = <T = { id: number }>(request: string, body?: object) =>
    phone.call<T>(request, body, accessToken)
  const { id: storeId } = (await call('POST /stores', shopNamed('Pop-up'))).data
  const { id: parentAdId } = (await call('POST /ads', aiAd({ storeId }))).data
  const { id } = (await call('POST /ads', aiAd({ storeId, parentAdId }))).data
  await call(`DELETE /ads/${id}`)
  expect(await call(`DELETE /stores/${storeId}`)).toMatchObject({
    code: 409,
    data: { reason: 'content', ads: 1, products: 0 },
  })

  const { id: emptyId } = (await call('POST /stores', shopNamed('Empty'))).data
  expect(await call(`DELETE /stores/${emptyId}`)).toMatchObject({ code: 0 })
})
