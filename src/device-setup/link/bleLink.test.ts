/*
 * Runs the link against a fake adapter whose advertisements the tests speak themselves.
 * `createAdapter` gives the adapter and `hear`, which calls the listener of the latest
 * `startScan`. Scans start only after the earlier ones have been stopped, so the tests wait for
 * `startScan` before they call `hear`; anything said sooner would be lost.
 */
import { expect, it, vi } from 'vitest'
import type { BleAdapter, BleAdvertisement } from '@/core/platform/bluetooth'
import { createBleLink } from './bleLink'

/** A phone's Bluetooth that hears what the test says, and connects to nothing. */
function createAdapter() {
  let report: ((found: BleAdvertisement) => void) | undefined
  const adapter = {
    simulated: false,
    availability: () => Promise.resolve('ready' as const),
    enable: () => Promise.resolve(),
    openSettings: () => Promise.resolve(),
    startScan: vi.fn((listener: typeof report) => {
      // Not cleared by `stopScan`, so a test can still speak to a scan that is over.
      report = listener
      return Promise.resolve()
    }),
    stopScan: vi.fn(() => Promise.resolve()),
    connect: vi.fn(() => Promise.reject(new Error('Out of reach.'))),
  }
  const hear = (id: string, name: string, rssi?: number) => report?.({ id, name, rssi })
  return { adapter, hear }
}

it('lists displays by their signal, and again only when that changes', async () => {
  const { adapter, hear } = createAdapter()
  const onUpdate = vi.fn()
  const stop = new AbortController()
  const scan = createBleLink([adapter], 'native').scan(onUpdate, undefined, stop.signal)
  await vi.waitFor(() => expect(adapter.startScan).toHaveBeenCalled())
  hear('a', 'TARVO-7K2M9A', -60)
  hear('b', 'Speaker', -20)
  // A change of 3 is below the 4 that counts, so the entry stays at -60 and nobody is told.
  hear('a', 'TARVO-7K2M9A', -63)
  hear('c', 'TARVO-00000C')
  hear('a', 'TARVO-7K2M9A')
  expect(onUpdate).toHaveBeenCalledTimes(2)
  hear('c', 'TARVO-00000C', -56)
  stop.abort()
  const entry = { simulated: false }
  expect(await scan).toEqual([
    { ...entry, id: '0:c', bleId: '00000C', rssi: -56 },
    { ...entry, id: '0:a', bleId: '7K2M9A', rssi: -60 },
  ])
  // Heard after the end, so the count stays at the three updates from before.
  hear('d', 'TARVO-00000D', -10)
  expect(onUpdate).toHaveBeenCalledTimes(3)
})

it('stops an older scan before a newer one begins', async () => {
  const { adapter, hear } = createAdapter()
  const link = createBleLink([adapter], 'native')
  // No duration and no signal are given, so it would run its full 12 seconds if the newer scan did
  // not end it.
  const older = link.scan()
  await vi.waitFor(() => expect(adapter.startScan).toHaveBeenCalledOnce())
  hear('a', 'TARVO-7K2M9A', -60)
  const stop = new AbortController()
  const newer = link.scan(undefined, undefined, stop.signal)
  expect(await older).toHaveLength(1)
  await vi.waitFor(() => expect(adapter.startScan).toHaveBeenCalledTimes(2))
  // The first stop belongs to the start of the older scan, the second to the takeover by the newer
  // one. That second stop has to come before the second start.
  const [, stopped = 0] = adapter.stopScan.mock.invocationCallOrder
  expect(stopped).toBeLessThan(adapter.startScan.mock.invocationCallOrder[1] ?? 0)
  stop.abort()
  // Each scan collects its own entries, so what the older one heard does not appear here.
  expect(await newer).toEqual([])
})

it('scans with what works, and fails when nothing does', async () => {
  const startScan = () => Promise.reject(new Error('Bluetooth is off.'))
  const broken: BleAdapter = { ...createAdapter().adapter, startScan }
  await expect(createBleLink([broken], 'native').scan()).rejects.toMatchObject({ code: 'link_failed' })
  // One adapter that starts is enough: the scan then lasts its 10 ms and ends empty instead of
  // failing.
  expect(await createBleLink([broken, createAdapter().adapter], 'native').scan(undefined, 10)).toEqual([])
})

it('connects to a display under the name that the phone has for it now', async () => {
  const { adapter, hear } = createAdapter()
  const link = createBleLink([adapter], 'native', { refreshMs: 150 })
  const entry = { id: '0:old:name', bleId: '7K2M9A', rssi: -60, simulated: false }
  // Nothing is heard within the 150 ms, so the name in the entry is used. The id is split at its
  // first colon only, which leaves `old:name` whole.
  await expect(link.connect(entry)).rejects.toMatchObject({ code: 'link_failed' })
  expect(adapter.connect).toHaveBeenLastCalledWith('old:name', 10_000)

  // Forgets the first attempt's call, or the wait below would end before the new scan listens.
  adapter.startScan.mockClear()
  const again = link.connect(entry)
  await vi.waitFor(() => expect(adapter.startScan).toHaveBeenCalled())
  hear('other', 'TARVO-00000C')
  hear('new', 'TARVO-7K2M9A')
  await expect(again).rejects.toMatchObject({ code: 'link_failed' })
  expect(adapter.connect).toHaveBeenLastCalledWith('new', 10_000)
})

// `7:a` points to an adapter that does not exist and `a` has no index at all; both fail before any
// connection is tried.
it.each(['7:a', 'a'])('knows nothing of the display %s', async (id) => {
  const { adapter } = createAdapter()
  const entry = { id, bleId: '7K2M9A', rssi: -60, simulated: false }
  await expect(createBleLink([adapter], 'native').connect(entry)).rejects.toMatchObject({
    code: 'link_failed',
  })
  expect(adapter.connect).not.toHaveBeenCalled()
})

it('cannot be used without cryptography, even with Bluetooth on', async () => {
  const link = createBleLink([createAdapter().adapter], 'native')
  expect(await link.availability()).toBe('ready')
  vi.stubGlobal('crypto', {})
  expect(await link.availability()).toBe('unsupported')
})
