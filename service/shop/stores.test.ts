import { expect, it } from 'vitest'
import type { PagedList } from '@/core/http/client'
import { aiAd } from '../testBodies'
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

it('deletes a store only when nothing is left in it, counting works as a merchant does', async () => {
  const phone = startService()
  const { accessToken } = await phone.signIn()
  const call = <T = { id: number }>(request: string, body?: object) =>
    phone.call<T>(request, body, accessToken)
  const { id: storeId } = (await call('POST /stores', { name: 'Pop-up' })).data
  const { id: parentAdId } = (await call('POST /ads', aiAd({ storeId }))).data
  await call('POST /ads', aiAd({ storeId, creation: { parentAdId } }))
  expect(await call(`DELETE /stores/${storeId}`)).toMatchObject({
    ...{ code: 409, data: { reason: 'content', ads: 1, products: 0 } },
  })

  const { id: emptyId } = (await call('POST /stores', { name: 'Empty' })).data
  expect(await call(`DELETE /stores/${emptyId}`)).toMatchObject({ code: 0 })
})
