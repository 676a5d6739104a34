import { expect, it } from 'vitest'
import type { PagedList } from '@/core/http/client'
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
