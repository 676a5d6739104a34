import { beforeEach, expect, it, vi } from 'vitest'
import type { TaskDetail } from '@/playback/schedule/taskDetail'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-12-23T01:30:00Z') })
  phone = startService()
  token = (await phone.signIn()).accessToken
})

const call = <T>(request: string, body?: unknown) => phone.call<T>(request, body, token)
const forward = (seconds: number) => phone.call('POST /service/clock', { forward: seconds })
const connect = (id: number, online: boolean) => phone.call('POST /service/displays', { id, online })

const record = async (display: number, task: number) =>
  (await call<TaskDetail>(`GET /devices/${display}/tasks/${task}`)).data
const assetIds = ({ task }: TaskDetail) => (task?.ad?.assets ?? []).map(({ id }) => id)
const entries = ({ items = [] }: TaskDetail) =>
  items.map(({ title, type, plays, duration }) => [title, type === 'video' ? plays : duration])

/** Adds works to lunch on the display in the window. */
async function insert(...adIds: number[]) {
  const items = adIds.map((adId) => ({ adId, imageSeconds: 10, videoPlays: 3 }))
  const { data: plan } = await call<{ token: string; assets: { id: number }[] }>(
    'GET /schedules/41/insert-plan',
  )
  await call('POST /schedules/41/insert', {
    requestId: 'r',
    planToken: plan.token,
    expectDeviceId: 21,
    expectStoreId: 11,
    items,
    expectAssetIds: plan.assets.map(({ id }) => id),
    position: plan.assets.length,
  })
}

it('changes and removes what a task plays, one item at a time', async () => {
  await insert(128, 136)
  const before = await record(21, 41)
  // The display goes on with the earlier content, and says so.
  expect(before.task?.delivery).toMatchObject({
    playing: true,
    lastPlaying: { at: '2026-12-23T01:30:00.000Z' },
  })
  expect(before.task?.delivery).not.toHaveProperty('versionPlaybackAt')
  const edit = async (item: number, change: object) => {
    const detail = await record(21, 41)
    const named = { expectAssetIds: assetIds(detail), assetIds: detail.items?.[item]?.assetIds }
    return call('POST /schedules/41/items/edit', { ...named, ...change })
  }
  expect(await edit(0, { title: 'Noodles', imageSeconds: 25, videoPlays: 1 })).toMatchObject({
    data: { field: 'videoPlays' },
  })
  await edit(0, { title: 'Noodles', imageSeconds: 25 })
  await edit(2, { title: 'Film', videoPlays: 2 })
  const edited = await record(21, 41)
  expect(entries(edited)).toEqual([['Noodles', 25], entries(before)[1], ['Film', 2]])

  const remove = async (detail: TaskDetail, item: number) =>
    (
      await call('POST /schedules/41/items/remove', {
        expectAssetIds: assetIds(detail),
        assetIds: edited.items?.[item]?.assetIds,
      })
    ).code
  expect(await remove(before, 2)).toBe(409)
  expect(await remove(edited, 2)).toBe(0)
  expect(await remove(await record(21, 41), 1)).toBe(0)
  const last = await record(21, 41)
  expect(entries(last)).toEqual([['Noodles', 25]])
  expect(await remove(last, 0)).toBe(409)
})

it('stops what runs and cancels what waits, and neither twice', async () => {
  const end = async (task: number, how: string) => (await call(`POST /devices/21/tasks/${task}/${how}`)).code
  expect([await end(41, 'cancel'), await end(42, 'stop')]).toEqual([409, 409])
  expect([await end(41, 'stop'), await end(42, 'cancel'), await end(41, 'stop')]).toEqual([0, 0, 409])
  await forward(10)
  expect(await record(21, 41)).toMatchObject({
    group: 'history',
    editable: false,
    task: { delivery: { endReason: 'stopped', stopPending: false, stopConfirmedAt: expect.any(String) } },
  })
  expect((await record(21, 42)).task?.delivery).toMatchObject({ endReason: 'cancelled' })
})

it('hears from a display what happened while it had no connection', async () => {
  await connect(24, false)
  await forward(90)
  const delivery = async () => (await record(24, 45)).task?.delivery
  expect(await delivery()).toMatchObject({ state: 'recovering', reason: 'device_offline', retryable: true })
  await connect(24, true)
  await forward(5)
  expect(await delivery()).toMatchObject({ state: 'dispatching', stage: 'preparing' })
  await forward(20)
  expect(await delivery()).toMatchObject({ state: 'played', playing: true })

  await connect(24, false)
  await forward(1)
  await call('POST /devices/24/tasks/45/stop')
  await forward(600)
  expect(await delivery()).toMatchObject({ ended: true, stopPending: true })
  await connect(24, true)
  await forward(5)
  expect(await delivery()).toMatchObject({ stopPending: false, stopConfirmedAt: '2026-12-23T01:41:59.000Z' })
})

it('tells a task that is gone by the code of its answer', async () => {
  expect(await call('GET /devices/21/tasks/999')).toMatchObject({ status: 200, code: 404 })
  expect(await call('GET /devices/999/tasks/41')).toMatchObject({ status: 200, code: 404 })
})
