import { beforeEach, expect, it } from 'vitest'
import type { AdPlayback } from '@/ads/adPlayback'
import type { Ad } from '@/core/api/adRecord'
import type { AdReferences, AdVersions } from '@/core/api/ads'
import { aiAd, taskBody } from '../testBodies'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  phone = startService()
  token = (await phone.signIn()).accessToken
})

const call = <T = unknown>(request: string, body?: unknown) =>
  phone.call<T>(request, body, token, { 'X-Timezone': 'Asia/Hong_Kong' })
const work = async (id: number) => (await call<Ad & { playback?: AdPlayback }>(`GET /ads/${id}`)).data
const NOODLES = 101
const EARLIER_NOODLES = 152
const DUMPLINGS = 130

/** Plays works on the display that has nothing to do, in their own store. */
async function publish(...adIds: number[]): Promise<number> {
  await phone.call('POST /service/displays', { id: 25, storeId: 11 })
  const items = adIds.map((adId) => ({ adId, imageSeconds: 10, videoPlays: 1 }))
  const task = await taskBody(call, 25, { startNow: true, openEnded: true }, { name: 'Morning', items })
  return (await call<{ schedule: { id: number } }>('POST /devices/25/tasks', task)).data.schedule.id
}

it('lists the works of a store with those of no store that its displays play', async () => {
  const [GIFT_CARDS, WELCOME] = [145, 144]
  const list = async (query: string) =>
    (await call<{ list: Ad[] }>(`GET /ads?pageSize=100&${query}`)).data.list
  const isListed = async (query: string) => {
    const ids = (await list(query)).map(({ id }) => id)
    return [NOODLES, GIFT_CARDS, WELCOME].map((id) => ids.includes(id))
  }
  expect(await isListed('storeId=11')).toEqual([true, true, false])
  expect(await isListed('storeId=12')).toEqual([false, false, false])
  expect(await isListed('storeId=11&unassigned=1')).toEqual([true, true, true])
  for (const wrong of ['storeId=x', 'store=11', 'storeId=11&storeId=12']) {
    expect(await call(`GET /ads?${wrong}`)).toMatchObject({ code: 400 })
  }
})

it('sums up where a work and its earlier versions play', async () => {
  const { playback } = await work(NOODLES)
  expect(playback).toMatchObject({ state: 'multiple', activeTasks: 3, deviceCount: 3, onScreen: true })
  const rows = playback?.tasks?.map(({ deviceName, adId, direct, started }) => [
    deviceName,
    adId,
    direct,
    started,
  ])
  expect(rows).toEqual([
    ['Window left', NOODLES, true, true],
    ['Counter', EARLIER_NOODLES, true, true],
    ['Queue', NOODLES, true, false],
  ])
  expect((await work(EARLIER_NOODLES)).playback).toMatchObject({ state: 'active', activeTasks: 1 })
})

it('keeps a work that plays among others, and tells which task needs it', async () => {
  const scheduleId = await publish(DUMPLINGS, EARLIER_NOODLES)
  const references = { inUse: true, schedules: [{ scheduleId, name: 'Morning', deviceId: 25 }], reviews: [] }
  expect((await call<AdReferences>(`GET /ads/${DUMPLINGS}/references`)).data).toMatchObject(references)
  const refusal = { code: 409, data: { reason: 'ad_in_use', ...references } }
  expect(await call(`DELETE /ads/${DUMPLINGS}`)).toMatchObject(refusal)
  expect((await work(DUMPLINGS)).playback?.tasks).toMatchObject([{ scheduleId, direct: false }])

  const { list } = (await call<AdVersions>(`GET /ads/${NOODLES}/versions`)).data
  expect(list.map(({ id, liveScheduleCount }) => [id, liveScheduleCount])).toEqual([
    [NOODLES, 2],
    [EARLIER_NOODLES, 2],
    [151, 0],
  ])
})

it('keeps a work that is under review', async () => {
  const { data } = await call<AdReferences>('GET /ads/128/references')
  expect(data).toMatchObject({ inUse: true, schedules: [], reviews: [{ reviewId: 71, deviceIds: [21] }] })
})

it('moves a work with its versions to the recycle bin and back', async () => {
  await call(`POST /ads/${DUMPLINGS}/versions`)
  const { id } = (await call<Ad>('POST /ads', aiAd({ parentAdId: DUMPLINGS }))).data
  const trash = async () => (await call<{ list: Ad[]; total: number }>('GET /ads/trash')).data
  expect((await trash()).total).toBe(25)

  await call(`DELETE /ads/${id}`)
  expect([(await call(`GET /ads/${DUMPLINGS}`)).code, (await call(`DELETE /ads/${id}`)).code]).toEqual([
    404, 404,
  ])
  const { total, list } = await trash()
  expect([total, list[0]?.id, list[0]?.versionCount]).toEqual([26, id, 2])

  await call(`POST /ads/${id}/restore`)
  expect((await work(DUMPLINGS)).name).toBe('Ten dumplings')
  expect((await call(`POST /ads/${id}/restore`)).code).toBe(404)
})

it('makes an earlier version the newest once, with its pictures, however often it is asked', async () => {
  const ids = [1, 2].map(() => call<Ad>(`POST /ads/${EARLIER_NOODLES}/versions`))
  const [first, second] = await Promise.all(ids)
  expect(second?.data.id).toBe(first?.data.id)
  const copy = await work(first?.data.id ?? 0)
  expect([copy.versionNo, copy.versionCount]).toEqual([4, 4])
  expect(copy.assets?.map(({ url }) => url)).toEqual([expect.stringContaining('work-152.png')])
})

it('renames a work only as the merchant last saw it', async () => {
  const { editVersion } = await work(DUMPLINGS)
  const info = { name: 'Dumplings', expectedEditVersion: editVersion }
  expect((await call(`PUT /ads/${DUMPLINGS}/info`, info)).data).toMatchObject({ name: 'Dumplings' })
  const again = await call(`PUT /ads/${DUMPLINGS}/info`, info)
  expect(again).toMatchObject({ code: 409, data: { reason: 'edit_conflict' } })
})

it('ends what plays nothing but a work that is taken offline', async () => {
  const before = await work(105)
  expect([before.playback, before.schedules]).toMatchObject([
    undefined,
    [{ status: 'active' }, { status: 'expired' }],
  ])
  await call('PUT /ads/105/status', { status: 'offline' })
  expect(await work(105)).toMatchObject({ status: 'offline', schedules: [{ status: 'cancelled' }, {}] })
})
