/*
 * Runs the recycle bin against a small service that keeps its ads in an array. Reading gives pages
 * or single ads, and posting takes an ad out. The tests change the array or the switches in
 * `restoring` between calls, to play a late or lost answer or a second phone, and then compare the
 * ids in sight with what is left in the bin.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useAdTrash } from './useAdTrash'

const noAnswer = new ApiError('', { isTransportError: true })
const noSuchAd = new ApiError('', { code: 404 })

/** A service whose bin holds the ads 1 to `count`. */
async function open(count: number) {
  // Handed to the tests and changed in place, so it tells at any time what the service still
  // holds.
  const bin = Array.from({ length: count }, (_, index) => index + 1)
  const asked: unknown[] = []
  // Read anew on every request, so a test can set them after the bin was opened.
  const restoring: { error?: ApiError; isDone?: boolean; answer?: Promise<void>; isCheckLost?: boolean } = {
    isDone: true,
  }
  vi.spyOn(apiClient, 'get').mockImplementation(async (path: string, options) => {
    // The path of the list does not end in a number: NaN is falsy and leads on to the pages.
    const id = Number(path.split('/').at(-1))
    if (id) {
      if (restoring.isCheckLost) throw noAnswer
      // An ad in the bin cannot be read and one outside can, which is how a restore is confirmed
      // after its answer was lost.
      if (bin.includes(id)) throw noSuchAd
      return { code: 0, message: '', data: { id } } as never
    }
    const { page = 1, pageSize = 20 } = (options?.params ?? {}) as { page?: number; pageSize?: number }
    asked.push(page)
    const list = bin.slice((page - 1) * pageSize, page * pageSize).map((each) => ({ id: each, name: '' }))
    return { code: 0, message: '', data: { list, total: bin.length } } as never
  })
  vi.spyOn(apiClient, 'post').mockImplementation(async (path: string) => {
    const at = bin.indexOf(Number(path.split('/')[2]))
    if (at < 0) throw noSuchAd
    // Happens before the answer is waited for or an error is thrown, so a restore can succeed
    // although its answer is late or lost.
    if (restoring.isDone) bin.splice(at, 1)
    await restoring.answer
    if (restoring.error) throw restoring.error
    return { code: 0, message: '', data: null } as never
  })
  const { list, restore } = useAdTrash(() => 0)
  await list.open()
  return { ...list, restore, bin, asked, restoring, ids: () => list.rows.value.map(({ id }) => id) }
}

it('skips no ad after some have been restored, and goes on by a whole page', async () => {
  const { restore, loadMore, bin, ids, hasMore } = await open(45)
  await restore(3)
  await restore(4)
  await loadMore()
  // 18 ads were left in sight. Page 2 now begins with ad 23, as 21 and 22 have moved up to page 1:
  // 40 means that these two came along with the 20 of page 2.
  expect(ids()).toHaveLength(40)
  while (hasMore.value) await loadMore()
  expect(ids()).toEqual(bin)
})

it('misses no ad when a page comes before the answer to a restore', async () => {
  const { restore, restoring, loadMore, bin, ids, hasMore } = await open(25)
  let answer = () => {}
  // Ad 3 has left the bin while this is pending, so page 2 begins with ad 22 and ad 21 would be
  // missed.
  restoring.answer = new Promise((arrived) => (answer = arrived))
  const restored = restore(3)
  await loadMore()
  answer()
  await restored
  while (hasMore.value) await loadMore()
  expect(ids()).toEqual(bin)
})

it('starts again when the next page brings nothing new', async () => {
  const { loadMore, bin, ids, asked } = await open(25)
  // Leaves the 15 ads from 11 to 25. Page 2 is empty then, and the list has to begin again with
  // page 1.
  bin.splice(0, 10)
  await loadMore()
  expect([asked, ids()]).toEqual([[1, 2, 1], bin])
})

it('goes on by itself once every ad in sight has been restored', async () => {
  const { restore, ids } = await open(21)
  // Empties the whole first page. Nothing here calls loadMore, yet ad 21 has to appear.
  for (let id = 1; id <= 20; id++) await restore(id)
  await flushPromises()
  expect(ids()).toEqual([21])
})

it.each([
  ['was restored', { isDone: true }, [2, 3], 'Restored to My ads'],
  ['still lies there', { isDone: false }, [1, 2, 3], t('common.unconfirmed')],
  ['cannot be asked for', { isCheckLost: true }, [1, 2, 3], t('common.unconfirmed')],
])('finds out after a lost answer that the ad %s', async (_, outcome, left, told) => {
  const { restore, restoring, ids } = await open(3)
  // Where the check is lost, too, the ad has in fact left the bin, but its row stays because
  // nobody could confirm that.
  Object.assign(restoring, { error: noAnswer, ...outcome })
  vi.useFakeTimers()
  const restored = restore(1)
  await vi.advanceTimersByTimeAsync(3000)
  await restored
  vi.useRealTimers()
  await flushPromises()
  expect(ids()).toEqual(left)
  expect(document.querySelector('.van-toast')?.textContent).toContain(told)
})

it('reads the bin again when another phone has restored the ad', async () => {
  const { restore, bin, ids } = await open(3)
  // The list does not know of this. The restore is answered with 404, which makes it read the bin
  // again.
  bin.splice(0, 1)
  await restore(1)
  await flushPromises()
  expect(ids()).toEqual([2, 3])
})
