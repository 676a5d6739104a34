/*
 * Checks how the answers of the storage plugin are validated and reshaped, with a fake plugin in
 * place of the phone's. The module keeps the plugin it has registered, so the tests share one
 * registration and the same two mocks.
 */
import { Capacitor, registerPlugin } from '@capacitor/core'
import { beforeEach, expect, it, vi } from 'vitest'
import { clearCacheItems, readCacheInfo } from './appStorage'

const phone = vi.hoisted(() => ({ getCacheInfo: vi.fn(), clearCache: vi.fn() }))
vi.mock('@capacitor/core', () => ({
  Capacitor: { isNativePlatform: vi.fn(() => true) },
  registerPlugin: vi.fn(() => phone),
}))

const sizes = { webCache: 10, tempFiles: 0, appData: 30, free: 40 }
// The void matters: the mock is itself a function, and Vitest would run a returned function as
// cleanup.
beforeEach(() => void phone.getCacheInfo.mockResolvedValue(sizes))

it('reads the sizes, through one plugin', async () => {
  expect(await readCacheInfo()).toEqual({
    items: { webCache: 10, tempFiles: 0 },
    appDataBytes: 30,
    freeBytes: 40,
  })
  await readCacheInfo()
  expect(registerPlugin).toHaveBeenCalledTimes(1)
})

it.each([-1, Infinity, '40', undefined])('refuses %s as a size', async (free) => {
  phone.getCacheInfo.mockResolvedValue({ ...sizes, free })
  await expect(readCacheInfo()).rejects.toThrow('invalid cache info')
})

it('answers for each item that it was asked to clear', async () => {
  const cleared = { key: 'tempFiles', ok: 1, freedBytes: 5, remainingBytes: 0 }
  // The foreign key and the null are passed over; webCache has no answer and so comes back as not
  // cleared, while ok: 1 turns into true.
  phone.clearCache.mockResolvedValue({ results: [{ ...cleared, key: 'other' }, null, cleared] })
  expect(await clearCacheItems(['webCache', 'tempFiles'])).toEqual([
    { key: 'webCache', ok: false, freedBytes: 0, remainingBytes: 0 },
    { key: 'tempFiles', ok: true, freedBytes: 5, remainingBytes: 0 },
  ])
  phone.clearCache.mockResolvedValue({})
  await expect(clearCacheItems(['webCache'])).rejects.toThrow('invalid clear result')
})

it('asks nothing in a browser', async () => {
  vi.mocked(Capacitor.isNativePlatform).mockReturnValueOnce(false)
  await expect(readCacheInfo()).rejects.toThrow('native only')
})

it('gives a silent plugin up after a minute', async () => {
  vi.useFakeTimers()
  phone.clearCache.mockReturnValue(new Promise(() => {}))
  // The expectation is attached before the clock moves, so the rejection at 60,000 ms finds a
  // handler.
  const cleared = expect(clearCacheItems(['webCache'])).rejects.toThrow()
  await vi.advanceTimersByTimeAsync(60_000)
  await cleared
  vi.useRealTimers()
})
