/*
 * Shows the versions page in an in-memory router with a stubbed HTTP client, and compares its
 * cards as lines of text. A test opens the page with a queue of list answers and so decides what
 * each request sees. Copying goes through the page's button and then the confirm sheet, which is
 * looked up in the document instead of the page.
 */
import { enableAutoUnmount, flushPromises, mount, type VueWrapper } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import type { Ad } from '@/core/api/adRecord'
import type { AdVersions } from '@/core/api/ads'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import AdVersionsPage from './AdVersionsPage.vue'

enableAutoUnmount(afterEach)

/**
 * Enough for `isCurrentRecord`; with the empty `contentData` of version 1 the copy button is
 * missing.
 */
const current = { creation: { schemaVersion: 2 } }
const version = (id: number, versionNo: number, more: Partial<Ad> = {}): Ad => ({
  id,
  versionNo,
  name: '',
  coverUrl: 'a.png',
  contentData: current,
  ...more,
})

async function open(adId: number, ...answers: AdVersions[]) {
  // Each request takes the next answer off the queue; one request too many gets `undefined` as its
  // data.
  vi.spyOn(apiClient, 'get').mockImplementation(
    async () => ({ code: 0, message: '', data: answers.shift() }) as never,
  )
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/ad/:id/versions', component: AdVersionsPage }],
  })
  await router.push(`/ad/${adId}/versions`)
  const page = mount({ template: '<RouterView />' }, { global: { plugins: [router, messageCatalog] } })
  await flushPromises()
  const cards = () =>
    page
      .findAll('li')
      .map((card) => [...card.findAll('h2, .badge, button')].map((part) => part.text()).join(', '))
  return { page, cards }
}

it('offers every earlier version that has media and that this release can copy', async () => {
  const list = [
    version(9, 4, { liveScheduleCount: 1 }),
    version(8, 3, { contentData: { creationUpload: { version: 2 } } }),
    version(7, 2),
    version(6, 1, { contentData: {} }),
    version(5, 0, { coverUrl: '' }),
  ]
  // Version 4 is the latest, version 1 has no current record and version 0 has no cover, so these
  // three cannot be copied. "Viewing" follows the address: 7 is the id of version 2.
  expect((await open(7, { list, latestId: 9 })).cards()).toEqual([
    'Version 4, Latest, Playing or scheduled, View details',
    'Version 3, View details, Use this version',
    'Version 2, Viewing, View details, Use this version',
    'Version 1, View details',
    'Version 0, View details',
  ])
})

it('says so when there is nothing earlier', async () => {
  const { page, cards } = await open(9, { list: [version(9, 1)] })
  expect(cards()).toEqual(['Version 1, Latest, Viewing, View details'])
  expect(page.text()).toContain('No earlier versions yet')
})

const useEarlier = (page: VueWrapper) =>
  page
    .findAll('button')
    .find((button) => button.text() === 'Use this version')
    ?.trigger('click')

async function confirm() {
  document.querySelector<HTMLElement>('[data-confirm-action]')?.click()
  await flushPromises()
}

it('makes a version the newest once the merchant has agreed, and only once when the answer is lost', async () => {
  const before = { list: [version(9, 2), version(8, 1)] }
  const after = { list: [version(10, 3), ...before.list] }
  // The answers serve the first load, the look for a copy and the reload. Id 10 is not among the
  // known ids 9 and 8 but has the same cover as 8, so it counts as the copy.
  const { page, cards } = await open(9, before, after, after)
  const post = vi.spyOn(apiClient, 'post').mockRejectedValue(new ApiError('', { isTransportError: true }))
  await useEarlier(page)
  await flushPromises()
  expect(post).not.toHaveBeenCalled()
  await confirm()
  await confirm()
  expect(post.mock.calls.map((call) => call.slice(0, 2))).toEqual([['/ads/8/versions', {}]])
  expect(cards()[0]).toBe('Version 3, Latest, View details')
})
