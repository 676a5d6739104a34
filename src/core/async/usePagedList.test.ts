import { beforeEach, expect, it, vi } from 'vitest'
import type { ListPage } from '@/core/api/readPages'
import { ApiError } from '@/core/http/errors'
import { signInAs } from '@/core/stores/signInAs'
import { usePagedList } from './usePagedList'

const upTo = (last: number, first = 1) =>
  Array.from({ length: last - first + 1 }, (_, index) => first + index)

/** A service with the rows 1 to `count`, and a screen that lists them. */
function open(count: number) {
  const service = { ids: upTo(count), error: null as ApiError | null, unreadable: 0 }
  const asked: string[] = []
  const list = usePagedList(async ({ page, pageSize }) => {
    asked.push(`${page}×${pageSize}`)
    if (service.error) throw service.error
    const rows = service.ids.slice((page - 1) * pageSize, page * pageSize).map((id) => ({ id }))
    return { data: { list: rows, total: service.ids.length + service.unreadable } }
  })
  const ids = () => list.rows.value.map(({ id }) => id)
  async function readAll(): Promise<number[]> {
    for (let turn = 0; list.hasMore.value && turn < 9; turn++) await list.loadMore()
    expect(list.hasMore.value).toBe(false)
    return ids()
  }
  return { ...list, service, ids, readAll, asked: () => asked.splice(0) }
}
type Opened = ReturnType<typeof open>

beforeEach(() => void signInAs(1))

it.each<[string, (list: Opened) => void]>([
  ['stands still', () => {}],
  ['gets new rows at the top', ({ service }) => service.ids.unshift(99, 98)],
  ['loses rows that were read', ({ service }) => service.ids.splice(3, 2)],
  ['loses rows that were to come', ({ service }) => service.ids.splice(30, 10)],
  ['loses one here', ({ service, drop }) => (service.ids.splice(3, 1), drop(4))],
  ['loses most here', ({ service, drop }) => service.ids.splice(0, 19).forEach(drop)],
  ['loses all that is shown', ({ service, drop }) => service.ids.splice(0, 20).forEach(drop)],
])('neither doubles nor misses a row when the list %s between two pages', async (_, change) => {
  const list = open(45)
  await list.open()
  expect(list.ids()).toEqual(upTo(20))
  change(list)
  await vi.waitFor(() => expect(list.isLoading.value).toBe(false))
  const all = await list.readAll()
  expect([...all].sort((a, b) => a - b)).toEqual([...list.service.ids].sort((a, b) => a - b))
  expect(list.total.value).toBe(list.service.ids.length)
})

it('keeps its rows through a failure, and asks once more for just what failed', async () => {
  const { open: begin, reload, loadMore, service, asked, ids, state, failure } = open(45)
  await begin()
  service.error = new ApiError('', { isTransportError: true })
  await loadMore()
  expect([ids().length, state.value, failure.value]).toEqual([20, 'failed', service.error])
  service.error = null
  await loadMore()
  expect([ids(), state.value, asked()]).toEqual([upTo(40), 'ready', ['1×20', '2×20', '2×20']])

  service.error = new ApiError('', { code: 500 })
  await reload()
  expect([ids().length, state.value]).toEqual([40, 'failed'])
  service.error = null
  service.ids.shift()
  await loadMore()
  expect([ids(), asked()]).toEqual([upTo(41, 2), ['1×40', '1×40']])
})

it('asks again by itself once the network is back', async () => {
  const { open: begin, service, ids } = open(3)
  service.error = new ApiError('', { isTransportError: true })
  await begin()
  service.error = null
  window.dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(ids()).toEqual(upTo(3)))
})

it('reads a long list again as far as it stood, up to a hundred rows at a time', async () => {
  const { open: begin, reload, readAll, asked, ids } = open(130)
  await begin()
  await readAll()
  asked()
  await reload()
  expect([ids(), asked()]).toEqual([upTo(130), ['1×80', '2×80']])
})

it('listens to the newest question alone, and to none of another user', async () => {
  const answers: ((ids: number[]) => void)[] = []
  const { reload, loadMore, rows, isLoading } = usePagedList(
    () =>
      new Promise<{ data: ListPage<{ id: number }> }>((resolve) => {
        answers.push((ids) => resolve({ data: { list: ids.map((id) => ({ id })), total: 40 } }))
      }),
  )
  const loads = [reload(), reload()]
  await loadMore()
  answers[1]?.([2])
  answers[0]?.([1])
  await Promise.all(loads)
  expect([answers.length, rows.value]).toEqual([2, [{ id: 2 }]])

  const late = loadMore()
  signInAs(2)
  expect([rows.value, isLoading.value]).toEqual([[], false])
  answers[2]?.([3])
  await late
  expect(rows.value).toEqual([])
})

it('drops a deleted row also from the answer that is on its way', async () => {
  const { open: begin, loadMore, renew, drop, service, ids } = open(25)
  await begin()
  const isLate = loadMore()
  service.ids.splice(21, 1)
  drop(22)
  await isLate
  await vi.waitFor(() => expect(ids()).toEqual(service.ids))

  const isRenewed = renew()
  service.ids.shift()
  drop(1)
  await isRenewed
  expect(ids()).toEqual(service.ids)
})

it('stays empty when it is cleared while it looks for rows that have moved', async () => {
  const list = usePagedList(async ({ page, pageSize }) => {
    if (pageSize === 40) list.clear()
    return { data: { list: page === 1 ? upTo(20).map((id) => ({ id })) : [], total: 45 } }
  })
  await list.open()
  await list.loadMore()
  expect([list.rows.value, list.state.value]).toEqual([[], 'loading'])
})

it('offers no more for a row that cannot be read', async () => {
  const { open: begin, readAll, service } = open(45)
  service.unreadable = 1
  await begin()
  expect(await readAll()).toEqual(upTo(45))
})

it('goes on from the last row where the service wants that', async () => {
  const request = vi.fn(async (_: unknown, last?: { id: number }) => {
    const first = (last?.id ?? 0) + 1
    return { data: { list: upTo(first + 1, first).map((id) => ({ id })), hasMore: first < 5 } }
  })
  const { open: begin, loadMore, rows, hasMore } = usePagedList(request)
  await begin()
  while (hasMore.value) await loadMore()
  expect(rows.value.map(({ id }) => id)).toEqual(upTo(6))
})
