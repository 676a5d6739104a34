/*
 * Runs the store polling and the filters inside a mounted component, against a faked API client
 * and fake timers. The fake service answers after 100 ms, or after 10 s where a path is slow, so a
 * test can advance the clock to an exact stage: stores, tasks, then the 15 s pause. Tests change
 * the service or the store in between and read what the composable then exposes.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { h, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Device } from '@/core/api/devices'
import { apiClient } from '@/core/http/client'
import { useDeviceFilters } from './useDeviceFilters'
import { useStoreDevices } from './useStoreDevices'

function displays(storeId: number, count: number): Device[] {
  // Every third display, from index 0 on, is offline: of 13, the indexes 0, 3, 6, 9 and 12 make 5
  // offline and 8 online.
  return Array.from({ length: count }, (_, index) => ({
    id: storeId * 100 + index,
    storeId,
    name: `Display ${index}`,
    uniqueCode: `SV-${index}`,
    status: index % 3 ? 'online' : 'offline',
  }))
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())
enableAutoUnmount(afterEach)

/**
 * Composables register watchers and clean-up on the current scope, so they run in a real setup;
 * the array carries the result out.
 */
function onPage<T>(use: () => T): T {
  const used: T[] = []
  mount({
    setup() {
      used.push(use())
      return () => h('p')
    },
  })
  return used[0] as T
}

/** A service with two stores; the calls that match `broken` fail, and those that match `slow` take ten seconds. */
function openShop() {
  // The paths called are not empty, so /^$/ matches none of them until a test sets another
  // pattern.
  const service = { broken: /^$/, slow: /^$/, taskId: 1, calls: [] as string[] }
  const stores = [
    { id: 1, name: 'One', devices: displays(1, 13) },
    { id: 2, name: 'Two', devices: displays(2, 1) },
  ]
  vi.spyOn(apiClient, 'get').mockImplementation(async (path, options) => {
    service.calls.push(path)
    // The slow pattern is read when a call starts, the broken one only after the wait, so a change
    // meanwhile still hits calls under way.
    await new Promise((done) => setTimeout(done, service.slow.test(path) ? 10_000 : 100))
    if (service.broken.test(path)) throw new Error('away')
    const store = stores.find(({ id }) => id === options?.params?.storeId)
    const list = path === '/stores' ? stores : (store?.devices ?? [])
    const data = path.endsWith('/schedules') ? [{ id: service.taskId }] : { list, total: list.length }
    return { code: 0, message: '', data } as never
  })
  const storeId = ref(1)
  const tab = onPage(() => useStoreDevices(storeId))
  return { service, storeId, tab }
}

it('shows the displays with the stores, then reads their tasks and starts over 15 s after that', async () => {
  const { service, tab } = openShop()
  await vi.advanceTimersByTimeAsync(100)
  expect([tab.ready.value, tab.devices.value.length, tab.schedules.value.size]).toEqual([true, 13, 0])
  // The last tasks arrive 400 ms after the start and the pause runs from there: 14,999 ms without
  // a call, then the next round on the following millisecond.
  await vi.advanceTimersByTimeAsync(300)
  expect([tab.loading.value, tab.schedules.value.size]).toEqual([false, 13])

  service.calls = []
  await vi.advanceTimersByTimeAsync(14_999)
  expect(service.calls).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  expect(service.calls).toEqual(['/devices'])
})

it('shows the first tasks as they arrive, and later ones all at once', async () => {
  const { service, tab } = openShop()
  const shown = () => [...tab.schedules.value.values()].map(({ list }) => list[0]?.id)
  service.slow = /^\/devices\/104\//
  await vi.advanceTimersByTimeAsync(1000)
  expect(shown()).toEqual(Array(12).fill(1))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(shown()).toEqual(Array(13).fill(1))

  service.taskId = 2
  // The second round is under way and the quick displays have answered with task 2, but display
  // 104 still holds back the whole new map.
  await vi.advanceTimersByTimeAsync(16_000)
  expect(shown()).toEqual(Array(13).fill(1))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(shown()).toEqual(Array(13).fill(2))
})

it('keeps the last state while the service is away, says so, and recovers by itself', async () => {
  const { service, tab } = openShop()
  await vi.advanceTimersByTimeAsync(1000)
  service.broken = /^\/devices\/101\//
  await vi.advanceTimersByTimeAsync(16_000)
  expect([tab.failed.value, tab.schedules.value.get(101)]).toMatchObject([
    false,
    { list: [{ id: 1 }], failed: true },
  ])
  // Before this, one failed task read marked only display 101. Now every call fails, so the tab
  // reports it while the old displays and tasks stay.
  service.broken = /./
  await vi.advanceTimersByTimeAsync(16_000)
  expect([tab.failed.value, tab.devices.value.length, tab.schedules.value.size]).toEqual([true, 13, 13])
  service.broken = /^$/
  await vi.advanceTimersByTimeAsync(16_000)
  expect([tab.failed.value, tab.schedules.value.get(101)?.failed]).toEqual([false, false])
})

it('never shows the tasks of one store in another', async () => {
  const { storeId, tab } = openShop()
  // Store 1 has some of its tasks by now and others under way; answers that arrive after the
  // switch must not enter the new map.
  await vi.advanceTimersByTimeAsync(250)
  storeId.value = 2
  await vi.advanceTimersByTimeAsync(400)
  expect([...tab.schedules.value.keys()]).toEqual([200])
  storeId.value = 1
  await nextTick()
  expect(tab.schedules.value.size).toBe(0)
})

it('finds displays by name or ID, and lets the choice of status rest while nobody knows it', async () => {
  const isStale = ref(false)
  const filters = onPage(() => useDeviceFilters(displays(1, 13), isStale))
  const found = () => filters.filtered.value.map(({ id }) => id)
  expect(filters.counts.value).toEqual({ all: 13, online: 8, offline: 5 })

  filters.filter.value = 'offline'
  // Trimmed and folded, this matches SV-1, SV-10, SV-11 and SV-12; of these only index 12 is
  // offline, hence 112 alone.
  filters.search.value = '  sv-1 '
  expect(found()).toEqual([112])
  window.dispatchEvent(new Event('offline'))
  expect([found(), filters.activeFilter.value]).toEqual([[101, 110, 111, 112], 'all'])
  window.dispatchEvent(new Event('online'))
  // The network is back but the list is stale, so the choice still rests; filter itself keeps
  // 'offline' for later.
  isStale.value = true
  expect([filters.activeFilter.value, filters.filter.value]).toEqual(['all', 'offline'])
  filters.reset()
  expect(found()).toHaveLength(13)
})
