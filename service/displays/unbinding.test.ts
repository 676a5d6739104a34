import { beforeEach, expect, it } from 'vitest'
import type { TaskHistory } from '@/playback/api'
import type { TaskDetail } from '@/playback/schedule/taskDetail'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  phone = startService()
  token = (await phone.signIn()).accessToken
})
const signInAsMall = async () => {
  token = (await phone.signIn('harbour.mall', 'sovella-demo-3')).accessToken
}
const call = <T>(request: string, body?: unknown) => phone.call<T>(request, body, token)

it.each([
  ['runs and waits', 21, { canUnbind: false, active: 1, scheduled: 1, offlineStopPending: 0 }],
  ['has nothing', 25, { canUnbind: true, active: 0, scheduled: 0, offlineStopPending: 0 }],
  ['has not heard of a stop', 535, { canUnbind: true, active: 0, scheduled: 0, offlineStopPending: 1 }],
])('tells what stands in the way of a display that %s', async (_, id, check) => {
  if (id > 500) await signInAsMall()
  expect((await call(`GET /devices/${id}/unbind-check`)).data).toEqual(check)
  const { status } = await call(`DELETE /devices/${id}`)
  expect(status).toBe(check.canUnbind ? 200 : 409)
  expect((await call(`GET /devices/${id}`)).status).toBe(check.canUnbind ? 404 : 200)
})

it('refuses a display that owes a stop where older services did', async () => {
  await signInAsMall()
  await phone.call('POST /service/switches', { feature: 'strictUnbinding', value: true })
  expect(await call(`DELETE /devices/535`)).toMatchObject({
    status: 409,
    data: { errorCode: 'unbind_stop_pending' },
  })
})

it('keeps what has ended, the newest first, and tells each task with what it plays', async () => {
  const { list } = (await call<TaskHistory>('GET /devices/21/task-history')).data
  expect(list.map(({ ad, delivery }) => [ad?.name, delivery?.endReason])).toEqual([
    ['Morning set', 'expired'],
    ['A look into our kitchen', 'stopped'],
  ])
  const { task, items } = (await call<TaskDetail>(`GET /devices/21/tasks/${list[1]?.id}`)).data
  expect([task?.status, items]).toMatchObject(['ended', [{ index: 1, type: 'video', plays: 1 }]])
  expect(await call('GET /devices/21/tasks/999')).toMatchObject({ status: 200, code: 404 })
})

it('says once how a display hangs', async () => {
  const details = { name: 'Back', placement: '' }
  const hang = (orientation: string) => call('PUT /devices/25', { ...details, orientation })
  expect((await hang('portrait')).data).toMatchObject({ name: 'Back', orientation: 'portrait' })
  expect((await hang('landscape')).data).toMatchObject({ orientation: 'portrait' })
})
