/*
 * Mounts the storage page on a router in memory, with the phone's cache calls mocked, and follows
 * clearing through partial success, failure and full success. It checks the messages, the stored
 * choice and receipt, and the route the page ends on. The last test works on the stored choice
 * alone, including stored text that does not fit.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { messageCatalog } from '@/core/messages/catalog'
import { clearCacheItems, readCacheInfo } from '@/core/platform/appStorage'
import { visitStorage } from '@/core/storage/phoneStorage'
import { readCacheReceipt, readCacheSelection, saveCacheSelection } from './cacheRecords'
import StorageSettings from './StorageSettings.vue'

vi.mock('@/core/platform/appStorage', async (original) => ({
  ...(await original<object>()),
  cacheManagementAvailable: () => true,
  readCacheInfo: vi.fn(),
  clearCacheItems: vi.fn(),
}))

async function open(step: 'storage-clean' | 'storage-result') {
  // The answer stays the same after a clearing, so the choice keeps a size above 0 and clear() can
  // run again.
  vi.mocked(readCacheInfo).mockResolvedValue({
    items: { webCache: 2048, tempFiles: 1024 },
    appDataBytes: 0,
    freeBytes: 0,
  })
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/settings/:section', component: { render: () => null } }],
  })
  await router.push(`/settings/${step}`)
  const page = mount(StorageSettings, {
    props: { step },
    global: { plugins: [router, messageCatalog] },
  })
  await flushPromises()
  return { page, router }
}

it('clears in two goes what does not go at once, and may be left as soon as it is done', async () => {
  const { page, router } = await open('storage-clean')
  const clear = async () => {
    await page.findAll('button').at(-1)?.trigger('click')
    await flushPromises()
  }

  vi.mocked(clearCacheItems).mockResolvedValueOnce([
    { key: 'webCache', ok: true, freedBytes: 2048, remainingBytes: 0 },
    { key: 'tempFiles', ok: false, freedBytes: 512, remainingBytes: 512 },
  ])
  await clear()
  // 2048 + 512 = 2560 bytes, which is 2.5 KB: what the failed item freed counts too. The escapes
  // keep number and unit together and left to right in Arabic text.
  expect(page.text()).toContain('Cleared \u20662.5\u00a0KB\u2069.')
  expect(readCacheSelection()).toEqual(['tempFiles'])
  // No receipt is written until a go clears everything that was chosen.
  expect(readCacheReceipt()).toBeNull()

  vi.mocked(clearCacheItems).mockRejectedValueOnce(new Error('busy'))
  await clear()
  expect(page.text()).toContain('Clearing failed.')

  let wasBusy: unknown
  // Takes the last busy event at the moment the navigation starts; reading it after clear() would
  // not show the order of the two.
  router.beforeEach(() => void (wasBusy = page.emitted('busy')?.at(-1)?.[0]))
  vi.mocked(clearCacheItems).mockResolvedValueOnce([
    { key: 'tempFiles', ok: true, freedBytes: 512, remainingBytes: 0 },
  ])
  await clear()
  expect(clearCacheItems).toHaveBeenLastCalledWith(['tempFiles'])
  expect(wasBusy).toBe(false)
  expect(router.currentRoute.value.path).toBe('/settings/storage-result')
  // The receipt holds the last go alone, not the 2560 bytes freed before.
  expect(readCacheReceipt()?.items).toEqual([{ key: 'tempFiles', freedBytes: 512 }])
})

it('has no result to show before something was cleared', async () => {
  const { router } = await open('storage-result')
  expect(router.currentRoute.value.path).toBe('/settings/storage-clean')
})

it('remembers what the merchant chose, and everything for who has not', () => {
  expect(readCacheSelection()).toEqual(['webCache', 'tempFiles'])
  saveCacheSelection([])
  expect(readCacheSelection()).toEqual([])
  // Comes back in the fixed order, without the unknown name.
  visitStorage.write('tarvo-cache-selection-v1', '["tempFiles","webCache","other"]')
  expect(readCacheSelection()).toEqual(['webCache', 'tempFiles'])
  visitStorage.write('tarvo-cache-selection-v1', 'no list')
  expect(readCacheSelection()).toEqual(['webCache', 'tempFiles'])
})
