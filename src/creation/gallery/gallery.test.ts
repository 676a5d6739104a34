import { enableAutoUnmount, mount } from '@vue/test-utils'
import { showToast } from 'vant'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { h, reactive, type Plugin } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import { getAdPlayableMedia, listAds, type AdQuery } from '@/core/api/ads'
import type { PagedList } from '@/core/http/client'
import { ApiError, type ApiEnvelope } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { useGenTasksStore } from '@/generation/genTasks'
import { adEditRoute } from './adEditRoute'
import { galleryStateQuery, parseGalleryState } from './galleryState'
import { useLeaveGallery } from './useLeaveGallery'
import { usePickedWorks } from './usePickedWorks'
import { useWorksList } from './useWorksList'

enableAutoUnmount(afterEach)
vi.mock('@/core/api/ads')
vi.mock('vant', async (original) => ({ ...(await original<object>()), showToast: vi.fn() }))

const work = (id: number, changes: Partial<Ad> = {}): Ad => ({
  id,
  name: `Ad ${id}`,
  coverUrl: 'a.png',
  ...changes,
})

function inScreen<T>(setup: () => T, ...plugins: Plugin[]): T {
  let result: T | undefined
  mount(
    { setup: () => ((result = setup()), () => h('p')) },
    { global: { plugins: [messageCatalog, ...plugins] } },
  )
  return result as T
}

describe('the list of works', () => {
  const asked: {
    wanted: AdQuery
    answer: (ids: number[], total?: number) => Promise<void>
    fail: () => Promise<void>
  }[] = []
  const anybody = { storeId: null as number | null, search: '', isShown: true, isAtTop: true }
  const question = reactive({ ...anybody })
  const list = () =>
    inScreen(() =>
      useWorksList({
        storeId: () => question.storeId,
        search: () => question.search,
        isShown: () => question.isShown,
        isAtTop: () => question.isAtTop,
      }),
    ).list
  const latest = () => {
    const request = asked.at(-1)
    if (!request) throw new Error('nothing was asked')
    return request
  }

  beforeEach(() => {
    vi.useFakeTimers()
    asked.length = 0
    history.replaceState(null, '')
    Object.assign(question, anybody)
    vi.mocked(listAds).mockImplementation(
      (wanted) =>
        new Promise<ApiEnvelope<PagedList<Ad>>>((resolve, reject) => {
          const settled = () => vi.advanceTimersByTimeAsync(0).then(() => {})
          asked.push({
            wanted,
            answer: (ids, total = ids.length) => {
              resolve({ code: 0, message: '', data: { list: ids.map((id) => work(id)), total } })
              return settled()
            },
            fail: () => (reject(new Error('offline')), settled()),
          })
        }),
    )
    return () => vi.useRealTimers()
  })

  it('adds page after page, each work once, until there are no more', async () => {
    question.storeId = 11
    const { rows, hasMore, loadMore } = list()
    expect(latest().wanted).toMatchObject({ page: 1, pageSize: 24, storeId: 11, unassigned: 1 })
    await latest().answer([1, 2], 4)
    void loadMore()
    await latest().answer([2, 3], 4)
    expect([rows.value.map(({ id }) => id), hasMore.value]).toEqual([[1, 2, 3], true])
    void loadMore()
    await latest().answer([], 4)
    // One of the four has moved up unseen.
    expect([asked.map(({ wanted }) => wanted.page), hasMore.value]).toEqual([[1, 2, 3, 1], false])
  })

  it('follows a search that was typed before the first page came, and drops what came for the old one', async () => {
    const { rows } = list()
    question.search = 'tea'
    await vi.advanceTimersByTimeAsync(299)
    question.search = 'tea '
    await vi.advanceTimersByTimeAsync(300)
    expect(asked.map(({ wanted }) => wanted.keyword)).toEqual([undefined, 'tea'])
    await latest().answer([5])
    await asked[0]?.answer([1, 2])
    expect(rows.value.map(({ id }) => id)).toEqual([5])
  })

  it('shows what was searched for alone, also when the first try failed', async () => {
    const { rows, loadMore } = list()
    await latest().answer([1, 2])
    question.search = 'tea'
    await vi.advanceTimersByTimeAsync(300)
    await latest().fail()
    void loadMore()
    await latest().answer([5])
    expect(rows.value.map(({ id }) => id)).toEqual([5])
  })

  it('begins anew when the store becomes known', async () => {
    const { rows } = list()
    await latest().answer([1, 2])
    question.storeId = 11
    await vi.advanceTimersByTimeAsync(0)
    await latest().answer([2])
    expect([latest().wanted.storeId, rows.value.length]).toEqual([11, 1])
  })

  it('is as long as it was for whoever comes back to it', async () => {
    const ids = Array.from({ length: 30 }, (_, index) => index + 1)
    const { loadMore } = list()
    await latest().answer(ids.slice(0, 24), 60)
    void loadMore()
    await latest().answer(ids.slice(24), 60)
    list()
    expect(latest().wanted).toMatchObject({ page: 1, pageSize: 48 })
  })

  it('takes in what was made meanwhile, without a sign of it and only where that moves nothing', async () => {
    const { rows, isLoading, state } = list()
    const shown = () => [rows.value.map(({ id }) => id), isLoading.value, state.value]
    await latest().answer([1])
    question.isAtTop = false
    const tasks = useGenTasksStore()
    tasks.track({ taskId: 7, adId: 2 })
    tasks.settle(7, 'done')
    await vi.advanceTimersByTimeAsync(0)
    expect(asked).toHaveLength(1)
    question.isAtTop = true
    await vi.advanceTimersByTimeAsync(0)
    expect(shown()).toEqual([[1], false, 'ready'])
    await latest().answer([2, 1])
    expect(shown()).toEqual([[2, 1], false, 'ready'])

    for (const isShown of [false, true]) {
      question.isShown = isShown
      await vi.advanceTimersByTimeAsync(0)
    }
    expect(asked).toHaveLength(3)
    await latest().fail()
    expect(shown()).toEqual([[2, 1], false, 'ready'])
  })

  it('keeps what it has when a later page fails', async () => {
    const { rows, state, loadMore } = list()
    await latest().answer([1], 2)
    void loadMore()
    await latest().fail()
    expect([rows.value.length, state.value]).toEqual([1, 'failed'])
    void loadMore()
    expect(latest().wanted.page).toBe(2)
  })
})

describe('picking works', () => {
  const host = reactive({ picked: [] as Ad[], max: 12 })
  const picks = () =>
    inScreen(() =>
      usePickedWorks({
        picked: () => host.picked,
        max: () => host.max,
        update: (works) => (host.picked = works),
      }),
    )
  const pickedIds = () => host.picked.map(({ id }) => id)
  beforeEach(() => void Object.assign(host, { picked: [], max: 12 }))

  it('takes works in their order and out again, and refuses the thirteenth', async () => {
    const { toggle } = picks()
    for (let id = 1; id <= 12; id++) await toggle(work(id))
    await toggle(work(13))
    expect(showToast).toHaveBeenCalledWith('Select up to 12 works')
    await toggle(work(2))
    await toggle(work(13))
    expect(pickedIds()).toEqual([1, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13])
  })

  it('changes the one work where there is room for one', async () => {
    host.max = 1
    const { toggle } = picks()
    await toggle(work(1))
    await toggle(work(2))
    expect(pickedIds()).toEqual([2])
  })

  it('picks an older work with the media that the service has for it, and none without', async () => {
    const { toggle } = picks()
    const older = work(1, { coverUrl: '', contentData: { products: [{}] } })
    const answer = (media: object[]) => ({ code: 0, message: '', data: { media } })
    vi.mocked(getAdPlayableMedia).mockResolvedValueOnce(answer([]))
    await toggle(older)
    expect(pickedIds()).toEqual([])
    expect(showToast).toHaveBeenLastCalledWith('This work has nothing to play. Choose another work.')
    vi.mocked(getAdPlayableMedia).mockRejectedValueOnce(new ApiError('', { isTransportError: true }))
    await toggle(older)
    expect(showToast).toHaveBeenLastCalledWith('Network error. Please try again later.')
    vi.mocked(getAdPlayableMedia).mockRejectedValueOnce(new ApiError('Busy. One moment.', { code: 429 }))
    await toggle(older)
    expect(showToast).toHaveBeenLastCalledWith('Busy. One moment.')
    vi.mocked(getAdPlayableMedia).mockResolvedValueOnce(answer([{ type: 'image', url: 'a.png' }]))
    await toggle(older)
    expect(host.picked[0]?.assets).toMatchObject([{ url: 'a.png' }])
  })
})

it('leads nowhere when the merchant has left while it kept its place', async () => {
  const routes = [{ path: '/:page(.*)', component: () => h('p') }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  await router.push('/create')
  const beforeLeave = () => router.push('/devices')
  const leave = inScreen(() => useLeaveGallery(() => ({ picked: [], max: 12, beforeLeave })), router)
  await leave('/create/ai')
  expect(router.currentRoute.value.path).toBe('/devices')
})

const canvasEditor = { version: 1, doc: { version: 1 } }
const madeBy = (method: string) => ({ contentData: { creation: { schemaVersion: 2, method } } })
it.each<[string, Partial<Ad>, string, object?]>([
  ['an upload', { adType: 'upload' }, '/ad/5/info'],
  ['a canvas', { ...madeBy('ai'), contentData: { canvasEditor } }, '/create/canvas', { adId: '5' }],
  ['a filled template', madeBy('template'), '/create/template', { adId: '5' }],
  ['a talk', madeBy('ai'), '/create/ai', { adId: '5' }],
  ['a work of an earlier release', { contentData: { products: [] } }, '/ad/5'],
])('opens %s where it is edited', (_, changes, path, more = {}) => {
  expect(adEditRoute(work(5, changes), { storeId: '11', tab: 'works' })).toEqual({
    path,
    query: { storeId: '11', ...more },
  })
})

it('reads its state from an address and writes what differs from a new gallery', () => {
  const query = { tab: 'new', q: ' tea ', cat: 'Drinks', wq: ['a', 'b'], wf: 'video' }
  const state = parseGalleryState(query, 'works')
  expect(state).toEqual({ tab: 'new', q: ' tea ', cat: 'all', wq: '', wf: 'video' })
  expect(galleryStateQuery(state, 'works')).toEqual({ tab: 'new', q: 'tea', wf: 'video' })
  expect(galleryStateQuery(parseGalleryState({}, 'new'), 'new')).toEqual({})
})
