import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { h } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { createArtworkDoc } from '@/ads/canvas/newCanvasDoc'
import { getAd, getAdPlayableMedia, listAdVersions } from '@/core/api/ads'
import { listStores } from '@/core/api/stores'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { saveCreationFlow } from '@/core/navigation/creationFlow'
import { signInAs } from '@/core/stores/signInAs'
import { getDevice } from '@/devices/api'
import { getDeviceTask } from '@/playback/schedule/taskDetail'
import { assetPlace } from '@/playback/works/positions'
import type { InsertPlan } from '../impact/plans'
import { assetSlots } from '../insert/slotItems'
import { getInsertPlan, insertIntoSchedule } from '../publishing'
import { useTaskMedia, type TaskMedia } from './useTaskMedia'

enableAutoUnmount(afterEach)
vi.mock('vant', async (original) => ({ ...(await original<object>()), showToast: vi.fn() }))
vi.mock('@/core/api/ads')
vi.mock('../publishing')
vi.mock('@/core/api/stores')
vi.mock('@/devices/api')
vi.mock('@/playback/api')
vi.mock('@/playback/schedule/taskDetail')

const answer = <T>(data: T) => Promise.resolve({ code: 0, message: '', data })
const refuse = (code: number, errorCode?: string) =>
  Promise.reject(new ApiError('No.', { code, data: { errorCode } }))
const loseAnswer = () => Promise.reject(new ApiError('offline', { isTransportError: true }))

const PAGE = '/devices/3/tasks/5/media'
/** A picture and a film that plays twice. */
const ASSETS: InsertPlan['assets'] = [
  { id: 31, type: 'image', url: 'a.png' },
  { id: 32, type: 'video', url: 'a.mp4' },
  { id: 33, type: 'video', url: 'a.mp4' },
]
function planIs(token: string, assets = ASSETS): void {
  const task = { scheduleId: 5, deviceId: 3, name: 'Lunch', startTime: '', unaffectedCount: 0 }
  vi.mocked(getInsertPlan).mockImplementation(() => answer({ ...task, token, assets }) as never)
}

async function openPage(address = PAGE) {
  let media: TaskMedia | undefined
  const Page = {
    setup() {
      media = useTaskMedia()
      return () => h('p')
    },
  }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/devices/:id/tasks/:scheduleId/media', component: Page },
      { path: '/:all(.*)*', component: { render: () => h('p') } },
    ],
  })
  await router.push(address)
  const app = mount(RouterView, { global: { plugins: [messageCatalog, router] } })
  if (!media) throw new Error('no page')
  await media.load()
  await flushPromises()
  const back = () => new Promise<void>((arrive) => (router.afterEach(() => arrive()), router.back()))
  return { media, back, close: () => app.unmount(), address: () => router.currentRoute.value.fullPath }
}

const placeOf = ({ target }: TaskMedia) => [target.isReplacing.value, target.seen.position.value]
const sent = () => vi.mocked(insertIntoSchedule).mock.calls.map(([, body]) => body as { requestId: string })
const traces = () =>
  Object.keys({ ...sessionStorage, ...localStorage }).filter((key) => key.includes('pending'))

beforeEach(() => {
  sessionStorage.clear()
  signInAs(7)
  vi.mocked(getAd).mockImplementation((id) => answer({ id, name: `Ad ${id}`, coverUrl: `${id}.png` }))
  vi.mocked(listAdVersions).mockImplementation(() => answer({ list: [] }))
  // The page does not wait for the names of the stores.
  vi.mocked(listStores).mockImplementation(() => new Promise(() => {}))
  vi.mocked(getDevice).mockImplementation((id) =>
    answer({ id, name: 'Window', uniqueCode: 'SV-1', storeId: 1, status: 'online' }),
  )
  const items = [{ index: 1, type: 'image', url: '', assetIds: [31], title: 'Noodles' } as const]
  vi.mocked(getDeviceTask).mockImplementation(() => answer({ task: null, items }))
  planIs('a')
})
afterEach(() => vi.resetAllMocks())

it('calls an ad as its task does', async () => {
  const { media } = await openPage()
  const { plan, names } = media.target.seen
  const titles = plan.value && assetSlots(plan.value, names.value).map(({ title }) => title)
  expect(titles).toEqual(['Noodles', 'Video 1', 'Video 2'])
})

it.each([
  ['', 3, [false, 3]],
  ['?replace=1', 3, [true, 0]],
  ['?replace=1&assetId=33', 3, [true, 2]],
  ['?replace=1&assetId=39', 3, [true, -1]],
  ['?replace=1&assetId=32', 0, [false, 0]],
  ['?replace=1&adId=8', 3, [true, -1]],
  ['?replace=1&adId=8', 1, [true, 0]],
])('opened with "%s" for a task of %i, begins at %j', async (query, count, place) => {
  planIs('a', ASSETS.slice(0, count))
  const { media } = await openPage(PAGE + query)
  expect(placeOf(media)).toEqual(place)
})

it('begins with the ad that the merchant came with, which waits for its place', async () => {
  const { media } = await openPage(`${PAGE}?replace=1&adId=8`)
  const { works } = media.content
  expect([works.value.map(({ id }) => id), media.state.isReady.value]).toEqual([[8], false])
})

it.each([
  ['its old place', 'b.png', 1],
  ['none by itself, where that picture is gone', 'c.png', -1],
])('puts a corrected picture of several into %s', async (_, src, place) => {
  const assets = ['a', 'b'].map((name, at) => ({ id: 31 + at, type: 'image', url: `${name}.png` }))
  planIs('a', assets)
  const items = [{ index: 1, type: 'image', url: '', assetIds: [31, 32], group: 'set' } as const]
  vi.mocked(getDeviceTask).mockImplementation(() => answer({ task: null, items }))
  const canvasEditor = { version: 1, doc: createArtworkDoc({ src }), sourceAdId: 7 }
  vi.mocked(getAd).mockImplementation((id) =>
    answer({ id, name: 'Tea', coverUrl: '8.png', contentData: { canvasEditor } }),
  )
  const { media } = await openPage(`${PAGE}?replace=1&adId=8`)
  expect(placeOf(media)).toEqual([true, place])
})

it('plays a newer version as the item whose place it takes, unless the merchant types other numbers', async () => {
  const picture = { id: 31, type: 'image', url: 'a.png', duration: 45 }
  planIs('a', [picture, ...ASSETS.slice(1), { ...picture, id: 34, duration: 20 }])
  const { media } = await openPage(`${PAGE}?replace=1&adId=8`)
  const { form } = media.content
  const numbersAt = async (position: number) => {
    media.target.seen.position.value = assetPlace(position)
    await flushPromises()
    return [form.seconds[8], form.plays[8]]
  }
  expect([await numbersAt(0), await numbersAt(1), await numbersAt(3)]).toEqual([
    [45, 1],
    [10, 2],
    [20, 1],
  ])
  form.seconds[8] = 30
  expect(await numbersAt(0)).toEqual([30, 1])
  media.work.pick([{ id: 9, name: 'Tea', coverUrl: '9.png' }])
  await flushPromises()
  expect(form.taskItems()).toEqual([{ adId: 9, imageSeconds: 10, videoPlays: 1 }])
})

it('finds the picked ad again when the phone has closed the app, and not after the page was left', async () => {
  const { media } = await openPage()
  media.work.pick([{ id: 8, name: 'Tea', coverUrl: '8.png' }])
  const reopened = await openPage()
  const idsIn = ({ media: { content } }: typeof reopened) => content.works.value.map(({ id }) => id)
  expect(idsIn(reopened)).toEqual([8])
  reopened.close()
  expect(idsIn(await openPage())).toEqual([])
})

it('replaces the ad that was chosen, wherever a colleague has moved it, and no other in its place', async () => {
  const { media } = await openPage(`${PAGE}?replace=1&assetId=31`)
  planIs('b', [{ id: 30, type: 'image' }, ...ASSETS])
  await media.reload()
  expect(placeOf(media)).toEqual([true, 1])
  planIs('c', ASSETS.slice(1))
  await media.reload()
  expect(placeOf(media)).toEqual([true, -1])
})

it('checks only the fields that are shown, and sends the usual numbers for the others', async () => {
  const { media } = await openPage(`${PAGE}?replace=1&assetId=32`)
  media.work.pick([{ id: 8, name: 'Tea', coverUrl: '8.png' }])
  media.content.form.seconds[8] = 601
  expect(media.state.isReady.value).toBe(false)
  media.content.form.seconds[8] = 20
  expect(media.state.isReady.value).toBe(true)

  await media.insertion.check()
  vi.mocked(insertIntoSchedule).mockImplementation(() => refuse(422))
  await media.insertion.insert()
  await media.insertion.insert()
  expect([media.submission.impact.isShown.value, media.submission.impact.refusal.value]).toEqual([
    true,
    'No.',
  ])
  expect(sent()[0]).toEqual({
    items: [{ adId: 8, imageSeconds: 20, videoPlays: 1 }],
    position: 1,
    replace: true,
    replaceCount: 2,
    planToken: 'a',
    requestId: sent()[1]?.requestId,
    expectAssetIds: [31, 32, 33],
    expectDeviceId: 3,
    expectStoreId: 1,
  })
  expect(traces()).toEqual([])
})

it('takes an earlier version out with all of its pictures, and one picture for any other ad', async () => {
  const items = [{ index: 1, type: 'image', url: '', assetIds: [31, 32], group: 'set' } as const]
  vi.mocked(getDeviceTask).mockImplementation(() => answer({ task: null, items }))
  const { media } = await openPage(`${PAGE}?replace=1&assetId=31`)
  const replacedWhilePlaying = (adId: number) => {
    const playback = { tasks: [{ scheduleId: 5, adId }] }
    media.work.pick([{ id: 8, name: 'Tea', coverUrl: '8.png', playback }])
    return media.replaced.value
  }
  expect(replacedWhilePlaying(7)).toEqual({ position: 0, length: 2 })
  expect(replacedWhilePlaying(8)).toEqual({ position: 0, length: 1 })
})

describe('a task that has changed', () => {
  it.each([
    ['before the preview', () => planIs('b')],
    ['after it', () => vi.mocked(insertIntoSchedule).mockImplementation(() => refuse(409))],
    [
      'with its display',
      () => vi.mocked(insertIntoSchedule).mockImplementation(() => refuse(409, 'device_store_changed')),
    ],
  ])('%s, takes nothing until it is loaded again', async (_, change) => {
    const { media } = await openPage()
    media.work.pick([{ id: 8, name: 'Tea', coverUrl: '8.png' }])
    change()
    await media.insertion.check()
    await media.insertion.insert()
    const { isChanged } = media.target.seen
    expect([isChanged.value, media.state.isReady.value, media.submission.impact.isShown.value]).toEqual([
      true,
      false,
      false,
    ])
    await media.reload()
    expect([isChanged.value, media.content.works.value, media.problem.text.value]).toEqual([false, [], ''])
  })
})

it('a task that has ended is not asked for again and again', async () => {
  const { media } = await openPage()
  vi.mocked(getInsertPlan).mockImplementation(() => refuse(404))
  await media.reload()
  expect(media.target.isGone.value).toBe(true)
})

it('takes nothing more until a lost answer is settled, whatever is picked meanwhile', async () => {
  const { media, address, close } = await openPage()
  media.work.pick([{ id: 8, name: 'Tea', coverUrl: '8.png' }])
  await media.insertion.check()
  vi.mocked(insertIntoSchedule).mockImplementationOnce(loseAnswer)
  await media.insertion.insert()
  expect(address()).toBe(`/devices/3/changes/${sent()[0]?.requestId}?unknown=1`)
  expect(traces()).toHaveLength(2)
  close()

  const again = (await openPage()).media
  again.work.pick([{ id: 9, name: 'Rice', coverUrl: '9.png' }])
  expect(again.state.isReady.value).toBe(false)
  again.submission.settle()
  expect([again.state.isReady.value, traces()]).toEqual([true, []])
})

describe('a work made for the task', () => {
  const flow = (assetIds: number[]) =>
    saveCreationFlow(7, {
      returnTo: PAGE,
      deviceId: 3,
      storeId: 1,
      resultId: 8,
      target: { scheduleId: 5, position: 1, replace: true, assetIds },
    })

  it('comes back to its place with the media that the service has for it', async () => {
    vi.mocked(getAd).mockImplementation((id) => answer({ id, name: 'Tea', contentData: { products: [1] } }))
    vi.mocked(getAdPlayableMedia).mockImplementation(
      () => answer({ media: [{ type: 'image', url: '8.png' }] }) as never,
    )
    const { media } = await openPage(`${PAGE}?flow=${flow([31, 32, 33])}`)
    expect([placeOf(media), media.state.isReady.value]).toEqual([[true, 1], true])
  })

  it('steps back to the page that it was made for', async () => {
    const { media, back, address } = await openPage(`${PAGE}?adId=8`)
    await media.work.leaveToCreate('/create/ai')
    const [, flow] = address().split('?')
    await back()
    expect([flow, address()]).toEqual([expect.stringMatching(/^flow=/), `${PAGE}?adId=8&${flow}`])
  })

  it.each([
    ['the task has changed meanwhile', () => flow([31]), 1],
    ['nobody knows what it was for', () => 'gone', 0],
  ])('waits when %s', async (_, id, works) => {
    const { media } = await openPage(`${PAGE}?flow=${id()}`)
    expect([media.target.seen.isChanged.value, media.content.works.value.length]).toEqual([true, works])
    expect(media.state.isWorkWaiting.value).toBe(works > 0)
  })
})
