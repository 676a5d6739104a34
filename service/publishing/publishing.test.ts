import { beforeEach, describe, expect, it, vi } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import type { PublishReview, PublishReviewList } from '@/playback/reviews/publishReview'
import type { Schedule } from '@/playback/schedule/schedule'
import type { TaskDetail } from '@/playback/schedule/taskDetail'
import type { TaskChange } from '@/tasks/changes/taskChange'
import type { TimingBody } from '@/tasks/form/timing'
import type { InsertPlan, TaskPlan } from '@/tasks/impact/plans'
import { taskBody } from '../testBodies'
import { startService } from '../testCalls'

let phone: ReturnType<typeof startService>
let token: string
beforeEach(async () => {
  // Half past nine in the morning in Hong Kong; only `wait` lets time pass.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-12-23T01:30:00Z') })
  phone = startService()
  token = (await phone.signIn()).accessToken
})

const call = <T>(request: string, body?: unknown) =>
  phone.call<T>(request, body, token, { 'X-Timezone': 'Asia/Hong_Kong' })
async function wait(seconds: number) {
  await phone.call('POST /service/clock', { forward: seconds })
  token = (await phone.signIn()).accessToken
}

const WINDOW = 21
const QUEUE = 24
const lunchtime = { startNow: false, startTime: '2026-12-23 13:00:00', openEnded: false, durationMinutes: 60 }
const atOnce = { startNow: true, openEnded: true }
const plan = async (display: number, timing: object) =>
  (await call<TaskPlan>(`POST /devices/${display}/task-plan`, timing)).data

const task = <More extends { name: string }>(display: number, timing: TimingBody, more: More) =>
  taskBody(call, display, timing, more)
const send = (display: number, body: object) =>
  call<{ operationId: string; schedule: { id: number } }>(`POST /devices/${display}/tasks`, body)
const changeOf = async (id: string) => (await call<TaskChange>(`GET /task-changes/${id}`)).data
const schedules = async (display: number) =>
  (await call<Schedule[]>(`GET /devices/${display}/schedules`)).data
const playing = async (display: number) =>
  (await schedules(display)).filter(({ delivery }) => delivery?.playing).map(({ ad }) => ad?.name)

describe('tasks that want the same time', () => {
  it('lets a timed insert play before the others, which then go on', async () => {
    expect(await plan(WINDOW, lunchtime)).toMatchObject({
      conflicts: [{ adName: 'Beef noodles, lunch', running: true }],
      startAt: '2026-12-23T05:00:00.000Z',
      resume: { adName: 'Beef noodles, lunch' },
      unaffectedCount: 1,
      modes: [{ enabled: true }, { enabled: false, reason: 'queue_open_ended' }, { enabled: true }],
    })
    await send(WINDOW, await task(WINDOW, lunchtime, { name: 'Offer', resolution: 'temporary' }))
    expect(await changeOf('Offer')).toMatchObject({
      phase: 'pending_effect',
      cancellable: true,
      affected: [],
    })
    expect((await plan(WINDOW, lunchtime)).modes?.[0]).toMatchObject({ reason: 'temporary_overlap' })
    await wait(3.6 * 3600)
    expect(await playing(WINDOW)).toEqual(['Offer'])
    expect((await changeOf('Offer')).phase).toBe('played')
    await wait(3600)
    expect(await playing(WINDOW)).toEqual(['Beef noodles, lunch'])
    expect((await changeOf('Offer')).phase).toBe('ended')
  })

  it('ends what is replaced, or does not let it begin', async () => {
    const body = await task(WINDOW, atOnce, { name: 'Sale', resolution: 'replace' })
    await send(WINDOW, body)
    await wait(20)
    expect(await playing(WINDOW)).toEqual(['Sale'])
    expect(await schedules(WINDOW)).toHaveLength(1)
    const { affected, restorable } = await changeOf('Sale')
    expect(affected.map(({ name, after }) => [name, after?.status])).toEqual([
      ['Beef noodles, lunch', undefined],
      ['Tea time set', 'cancelled'],
    ])
    expect(restorable).toBe(true)
  })

  it('lets a daily task come round until its time is wanted', async () => {
    const tomorrow = { startNow: false, startTime: '2026-12-24 11:00:00', openEnded: true }
    await send(WINDOW, await task(WINDOW, tomorrow, { name: 'Sale', resolution: 'replace' }))
    const seen: unknown[] = []
    for (const hours of [1, 24, 1, 23]) {
      await wait(hours * 3600)
      seen.push(...(await playing(WINDOW)))
    }
    expect(seen).toEqual(['Tea time set', 'Tea time set', 'Sale', 'Sale'])
    const { affected } = await changeOf('Sale')
    expect(affected[1]).toMatchObject({
      name: 'Tea time set',
      startTime: '2026-12-24T02:00:00.000Z',
      after: { endTime: '2026-12-24T03:00:00.000Z' },
    })
  })

  it('queues a task behind those that end', async () => {
    await send(WINDOW, await task(WINDOW, lunchtime, { name: 'Offer', resolution: 'replace' }))
    const late = { ...lunchtime, startTime: '2026-12-23 13:30:00' }
    expect(await plan(WINDOW, late)).toMatchObject({ queueStartAt: '2026-12-23T06:00:00.000Z' })
    await send(WINDOW, await task(WINDOW, late, { name: 'Later', resolution: 'queue' }))
    expect((await changeOf('Later')).tasks).toMatchObject([{ startTime: '2026-12-23T06:00:00.000Z' }])
  })

  it('refuses a task that nobody decided about, or that was planned for other tasks', async () => {
    const undecided = await task(WINDOW, lunchtime, { name: 'Offer' })
    expect((await send(WINDOW, undecided)).code).toBe(409)
    await send(WINDOW, { ...undecided, requestId: 'first', resolution: 'replace' })
    expect((await send(WINDOW, { ...undecided, resolution: 'replace' })).code).toBe(409)
    expect(await send(WINDOW, { ...undecided, expectStoreId: 12 })).toMatchObject({
      code: 409,
      data: { errorCode: 'device_store_changed' },
    })
  })
})

it.each([
  ['startTime', atOnce, { startTime: '2026-12-23 13:00:00' }],
  ['startTime', lunchtime, { startTime: undefined }],
  ['startTime', lunchtime, { startTime: '2027-02-30 13:00:00' }],
  ['durationMinutes', atOnce, { durationMinutes: 60 }],
  ['openEnded', lunchtime, { openEnded: undefined }],
  ['name', atOnce, { name: ' ' }],
  ['name', atOnce, { name: 'n'.repeat(101) }],
  ['items.0.videoPlays', atOnce, { items: [{ adId: 124, imageSeconds: 10, videoPlays: 21 }] }],
  ['items.0.imageSeconds', atOnce, { items: [{ adId: 124, videoPlays: 1 }] }],
  ['storeId', atOnce, { storeId: 12 }],
])('refuses a task whose %s is not as it must be', async (field, timing, change) => {
  const body = { ...(await task(25, timing, { name: 'Offer' })), ...change }
  expect(await send(25, body)).toMatchObject({ code: 400, data: { field } })
})

it('reads a start by the clock of the phone, and refuses a place without one', async () => {
  const planIn = (zone: string) =>
    phone.call('POST /devices/25/task-plan', lunchtime, token, { 'X-Timezone': zone })
  expect(await planIn('America/New_York')).toMatchObject({ data: { startAt: '2026-12-23T18:00:00.000Z' } })
  expect(await planIn('Hong Kong')).toMatchObject({ code: 400, data: { field: 'X-Timezone' } })
})

describe('a submission that is sent again', () => {
  const timed = { ...lunchtime, durationMinutes: 30 }
  const count = async () => (await schedules(25)).length

  it('makes one task, whether its answer or the submission itself was lost', async () => {
    for (const [name, made] of [
      ['Plain', 1],
      ['timeout', 1],
      ['lost', 0],
    ] as const) {
      await phone.call('POST /service/reset')
      token = (await phone.signIn()).accessToken
      const body = await task(25, timed, { name })
      expect((await send(25, body)).status).toBe(name === 'Plain' ? 200 : 504)
      expect(await count()).toBe(made)
      expect((await call(`GET /task-changes/${name}`)).code).toBe(made ? 0 : 404)
      const again = await send(25, body)
      expect(await send(25, body)).toEqual(again)
      expect([again.code, await count()]).toEqual([0, 1])
    }
  })

  it('leads to the review that holds it', async () => {
    const body = await task(25, timed, { name: 'Please review' })
    const { data } = await call<{ review: { id: number } }>('POST /devices/25/tasks', body)
    expect(await send(25, body)).toMatchObject({
      code: 409,
      data: { errorCode: 'publish_review_duplicate', reviewId: data.review.id },
    })
    expect(await count()).toBe(0)
  })

  it('has to come from an app that can follow a review', async () => {
    const body = await task(25, timed, { name: 'Please review', reviewAware: undefined })
    const refusal = { code: 409, data: { errorCode: 'publish_review_upgrade' } }
    expect(await send(25, body)).toMatchObject(refusal)
  })
})

describe('a change that is held for review', () => {
  const review = async (id: number) => (await call<PublishReview>(`GET /publish-reviews/${id}`)).data
  const submit = async (request: string, body: object) =>
    (await call<{ review: { id: number } }>(request, body)).data.review.id
  const minute = { startNow: true, openEnded: false, durationMinutes: 1 }

  it('reaches the display with its approval, whoever looks first', async () => {
    const body = await task(WINDOW, minute, {
      name: 'Please review',
      requestId: 'held',
      resolution: 'replace',
      items: [
        { adId: 128, imageSeconds: 25, videoPlays: 1 },
        { adId: 124, imageSeconds: 10, videoPlays: 3 },
      ],
    })
    const id = await submit(`POST /devices/${WINDOW}/tasks`, body)
    await wait(39)
    expect(await review(id)).toMatchObject({
      state: 'manual',
      items: [{ imageSeconds: 25 }, { videoPlays: 3 }],
    })
    expect(await schedules(WINDOW)).toHaveLength(2)

    // Nobody looks until its minute is over: it has played all the same, and the lunch had to go.
    await wait(70)
    expect((await schedules(WINDOW)).map(({ ad }) => ad?.name)).toEqual(['Tea time set'])
    const { state, operationId } = await review(id)
    expect(state).toBe('approved')
    const change = await changeOf('held')
    expect(change).toMatchObject({
      operationId,
      phase: 'ended',
      createdAt: '2026-12-23T01:30:40.000Z',
      tasks: [{ startTime: '2026-12-23T01:30:40.000Z', endTime: '2026-12-23T01:31:40.000Z' }],
      affected: [{ name: 'Beef noodles, lunch', after: { endTime: '2026-12-23T01:30:40.000Z' } }],
    })
    expect((await send(WINDOW, body)).data).toMatchObject({ operationId })
  })

  it('goes through after an appeal', async () => {
    await send(25, await task(25, atOnce, { name: 'Rejected at first', requestId: 'first' }))
    await wait(3600)
    const [{ id: first } = { id: 0 }] = (
      await call<PublishReviewList>('GET /publish-reviews?deviceId=25&scope=active')
    ).data.list
    expect(await review(first)).toMatchObject({ state: 'rejected', version: 2 })
    await call(`POST /publish-reviews/${first}/appeal`, { version: 2, reason: 'It is our own picture.' })
    await wait(39)
    expect([(await review(first)).state, await schedules(25)]).toEqual(['appealing', []])
    await wait(2)
    expect(await schedules(25)).toHaveLength(1)
    expect((await review(first)).operationId).toBe((await changeOf('first')).operationId)
  })

  it('adds its works to a task that plays', async () => {
    const [{ id, startTime } = { id: 0 }] = await schedules(QUEUE)
    await call('POST /service/switches', { feature: 'reviewPublishing', value: true })
    const media = async () => (await call<InsertPlan>(`GET /schedules/${id}/insert-plan`)).data
    const { token: planToken, assets } = await media()
    const held = await submit(`POST /schedules/${id}/insert`, {
      requestId: 'more',
      planToken,
      position: 0,
      replace: true,
      reviewAware: true,
      expectDeviceId: QUEUE,
      expectStoreId: 12,
      expectAssetIds: assets.map((asset) => asset.id),
      items: [{ adId: 124, imageSeconds: 10, videoPlays: 2 }],
    })
    expect([await review(held), (await media()).assets]).toMatchObject([
      { mode: 'swap', timing: { startTime, startNow: false, openEnded: true } },
      assets,
    ])
    await wait(41)
    expect((await media()).assets.map(({ type }) => type)).toEqual(['video', 'video'])
    expect((await changeOf('more')).operationId).toBe((await review(held)).operationId)
  })
})

it('saves one copy of another store’s work for the store whose displays play it', async () => {
  const worksOf = async (storeId: number) =>
    (await call<{ list: Ad[] }>(`GET /ads?storeId=${storeId}&keyword=Clay%20pot`)).data.list
  const before = await worksOf(11)
  for (const name of ['First', 'Second']) {
    const body = await task(25, atOnce, { name, resolution: 'replace' })
    expect((await send(25, body)).code).toBe(0)
    expect((await send(25, body)).code).toBe(0)
  }
  const [copy, ...others] = await worksOf(12)
  expect(others).toEqual([])
  expect(copy).toMatchObject({
    storeId: 12,
    versionCount: 1,
    playback: { activeTasks: 1 },
    contentData: { storeId: 12, creation: { storeId: 12 } },
    assets: before[0]?.assets?.map(({ url }) => ({ url })),
  })
  expect(await worksOf(11)).toEqual(before)
})

it('adds works to a task as the merchant saw it', async () => {
  const [{ id } = { id: 0 }] = await schedules(QUEUE)
  const seen = (await call<InsertPlan>(`GET /schedules/${id}/insert-plan`)).data
  const body = {
    items: [{ adId: 124, imageSeconds: 10, videoPlays: 2 }],
    position: 0,
    planToken: seen.token,
    expectDeviceId: QUEUE,
    expectStoreId: 12,
    expectAssetIds: seen.assets.map((asset) => asset.id),
  }
  const insert = (requestId: string) => call(`POST /schedules/${id}/insert`, { ...body, requestId })
  expect((await insert('one')).code).toBe(0)
  expect((await insert('two')).code).toBe(409)
  expect((await insert('one')).code).toBe(0)

  const { assets } = (await call<InsertPlan>(`GET /schedules/${id}/insert-plan`)).data
  expect(assets.map(({ type }) => type)).toEqual(['video', 'video', 'image'])
  expect(assets.at(-1)?.id).toBe(seen.assets[0]?.id)
  expect((await changeOf('one')).tasks).toMatchObject([{ role: 'content', name: 'Morning set' }])
  const listed = await call<{ list: { adType: string }[] }>('GET /ads?pageSize=100')
  expect(listed.data.list.some(({ adType }) => adType === 'task_copy')).toBe(false)
})

it('replaces a film that plays three times, and leaves its neighbours', async () => {
  const items = [128, 124, 122].map((adId) => ({ adId, imageSeconds: 10, videoPlays: 3 }))
  const { data: made } = await send(25, await task(25, atOnce, { name: 'Films', items }))
  const request = `GET /schedules/${made.schedule.id}/insert-plan`
  const { token: planToken, assets } = (await call<InsertPlan>(request)).data
  const { data: detail } = await call<TaskDetail>(`GET /devices/25/tasks/${made.schedule.id}`)
  expect(detail.items?.map(({ assetIds }) => assetIds.length)).toEqual([1, 3, 1])

  const swap = (requestId: string, replaceCount: number) =>
    call(`POST /schedules/${made.schedule.id}/insert`, {
      requestId,
      planToken,
      position: 1,
      replace: true,
      replaceCount,
      expectDeviceId: 25,
      expectStoreId: 12,
      expectAssetIds: assets.map(({ id }) => id),
      items: [{ adId: 130, imageSeconds: 20, videoPlays: 1 }],
    })
  expect((await swap('too many', 5)).code).toBe(400)
  expect((await swap('film', 3)).code).toBe(0)
  const { assets: now } = (await call<InsertPlan>(request)).data
  expect(now.map(({ type, duration }) => [type, duration])).toEqual([
    ['image', 10],
    ['image', 20],
    ['image', 10],
  ])
  expect([now[0]?.id, now[2]?.id]).toEqual([assets[0]?.id, assets[4]?.id])
})
