/*
 * Drives the context store through lists that arrive late, out of order or not at all, with a
 * spied apiClient.get in place of the service. The helpers queue an answer for the next request
 * and return a function that lets it arrive, so a test can add, remove or sign out in between.
 * User 5 is signed in before each test, which fixes the key of the remembered selection.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { Device } from '@/core/api/devices'
import type { Store } from '@/core/api/stores'
import { apiClient } from '@/core/http/client'
import { useContextStore } from './context'
import { signInAs } from './signInAs'
import { useUserStore } from './user'

const store = (id: number, devices: Device[] = []) => ({ id, name: `Store ${id}`, devices }) as Store
const device = (id: number, storeId: number, name = '') => ({ id, storeId, name }) as Device

/** Answers the next list with this data, when the test says so. */
function hold(data: unknown): () => Promise<void> {
  let answer = () => {}
  vi.spyOn(apiClient, 'get').mockReturnValueOnce(
    new Promise((resolve) => (answer = () => resolve({ code: 0, message: '', data }))),
  )
  return async () => {
    answer()
    // A timer fires after the pending promise callbacks, so the store has dealt with the answer
    // before the test looks.
    await new Promise((done) => setTimeout(done))
  }
}

const serve = (list: Store[]) => hold({ list, total: list.length })

beforeEach(() => signInAs(5))

it('collects every page of a long list', async () => {
  const all = Array.from({ length: 230 }, (_, index) => store(index + 1))
  const get = vi.spyOn(apiClient, 'get').mockImplementation(async (_, options) => {
    // Pages count from 1: 230 rows at 100 a page come as 100, 100 and 30.
    const page = Number(options?.params?.page)
    return {
      code: 0,
      message: '',
      data: { list: all.slice((page - 1) * 100, page * 100), total: 230 } as never,
    }
  })
  expect(await useContextStore().loadStores()).toHaveLength(230)
  expect(get).toHaveBeenCalledTimes(3)
})

it('gives everybody who waits for the stores the newest list, however many asked', async () => {
  const context = useContextStore()
  const answerOld = serve([store(4)])
  const [first, second] = [context.loadStores(), context.loadStores()]
  const answerNew = serve([store(4), store(7)])
  // The first two calls share one request. This one is forced, so it starts a newer turn, and all
  // three wait for that.
  const third = context.loadStores(true)
  await answerNew()
  const lists = await Promise.all([first, second, third])
  expect(lists.map((list) => list.map(({ id }) => id))).toEqual(Array(3).fill([4, 7]))
  // The oldest request ends last; its turn is past, so its single store replaces nothing.
  await answerOld()
  expect(context.stores).toHaveLength(2)
  expect(context.storesLoading).toBe(false)
})

it('reopens on the remembered display, and on the first store when the remembered one is gone', async () => {
  // Stored before the context store is made, as the selection is read during its setup. Store 9 is
  // not in the list, so store 4 takes over, and there display 31 wins over the first one, 30.
  localStorage.setItem('tarvo-context:5', '{"storeId":9,"devices":{"4":31}}')
  const context = useContextStore()
  const answer = serve([store(4, [device(30, 4), device(31, 4)]), store(7)])
  void context.loadStores()
  await answer()
  expect([context.currentStoreId, context.currentDeviceId]).toEqual([4, 31])
  expect(JSON.parse(localStorage.getItem('tarvo-context:5') ?? '')).toMatchObject({ storeId: 4 })
})

it('keeps what was added while an older list was under way', async () => {
  const context = useContextStore()
  const answer = serve([store(4, [device(30, 4)])])
  void context.loadStores()
  context.upsertStore(store(8), true)
  context.upsertDevice(device(40, 8, 'Window'))
  // Display 30 moves to store 8 while the answer on its way still has it in store 4.
  context.upsertDevice(device(30, 8))
  await answer()
  // The answer alone would leave only store 4. Replaying the three edits on top puts store 8
  // first, gives it both displays and empties store 4.
  expect(context.stores.map(({ id }) => id)).toEqual([8, 4])
  expect(context.currentStoreId).toBe(8)
  expect(context.currentDevices.map(({ id }) => id)).toEqual([30, 40])
  expect(context.devicesByStore[4]).toEqual([])
})

it('does not bring back a removed store, nor another user’s', async () => {
  const context = useContextStore()
  context.upsertStore(store(7))
  let answer = serve([store(7)])
  void context.loadStores()
  // The removal ends the load for whoever waits, even though the answer is still to come.
  context.removeStore(7)
  expect(context.storesLoading).toBe(false)
  await answer()
  expect(context.stores).toEqual([])

  answer = serve([store(7)])
  void context.loadStores()
  // Signing out changes the user id, which resets the store at once and makes the open request
  // outdated.
  useUserStore().logout()
  await answer()
  expect([context.stores, context.storesLoaded]).toEqual([[], false])
})

it('does not bring back what was added and removed while another list was under way', async () => {
  const context = useContextStore()
  context.upsertStore(store(4))
  // A load of displays, not of stores: removals cancel store loads, whereas this one goes on and
  // would replay whatever edits were still recorded.
  const answer = hold({ list: [device(50, 5)], total: 1 })
  void context.loadDevices(5)
  context.upsertDevice(device(40, 4))
  context.removeDevice(40)
  context.upsertStore(store(8))
  context.upsertDevice(device(41, 8))
  context.removeStore(8)
  await answer()
  expect(context.stores.map(({ id }) => id)).toEqual([4])
  expect(context.allDevices.map(({ id }) => id)).toEqual([50])
})

it('asks again for stores that did not come, once the network is back', async () => {
  const context = useContextStore()
  vi.spyOn(apiClient, 'get').mockRejectedValueOnce(new Error('no answer'))
  await context.loadStores()
  const answer = serve([store(4)])
  // Nobody calls loadStores here; the store itself asks again.
  window.dispatchEvent(new Event('online'))
  await answer()
  expect([context.storesError, context.currentStoreId]).toEqual([false, 4])
})

it('keeps the last good list when a load fails', async () => {
  const context = useContextStore()
  context.upsertStore(store(7, [device(1, 7)]))
  vi.spyOn(apiClient, 'get').mockRejectedValue(new Error('no answer'))
  await context.loadStores(true)
  // Forced, because adding a new store marks its displays as loaded and no request would go out
  // otherwise.
  await context.loadDevices(7, true)
  expect([context.storesError, context.devicesError[7], context.currentDevices.length]).toEqual([
    true,
    true,
    1,
  ])
})
