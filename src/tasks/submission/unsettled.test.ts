import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { h, shallowRef } from 'vue'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import { useContent, type Content } from '../form/useContent'
import { lastChange } from './pendingChange'
import UnsettledSubmission from './UnsettledSubmission.vue'
import { useExit } from './useExit'
import { useSubmission } from './useSubmission'

const { confirm } = vi.hoisted(() => ({ confirm: vi.fn() }))
vi.mock('vant', async (original) => ({ ...(await original<object>()), showToast: vi.fn() }))
vi.mock('@/ui/sheets/confirm', () => ({ useConfirmSheet: confirm }))

const sent = [{ adId: 8, imageSeconds: 10, videoPlays: 1 }]
const last = lastChange(7, { deviceId: 3 })
const noAnswer = new ApiError('', { isTransportError: true })
const refusal = (code: number, errorCode = '') => new ApiError('Too long.', { code, data: { errorCode } })

/** The service: what it answers to the same request, and whether it knows the change. */
let again: () => Promise<object>
let isKnown: boolean

enableAutoUnmount(afterEach)
beforeEach(() => {
  vi.useFakeTimers()
  signInAs(7)
  confirm.mockResolvedValue(true)
  isKnown = false
  again = () => Promise.resolve({ operationId: 'op' })
  vi.spyOn(apiClient, 'post').mockImplementation(async () => ({ data: await again() }) as never)
  vi.spyOn(apiClient, 'get').mockImplementation(async () => {
    if (!isKnown) throw refusal(404, 'change_not_found')
    return { data: { operationId: 'op' } } as never
  })
  // The answer was lost a moment ago.
  last.write({
    kind: 'task',
    deviceId: 3,
    returnTo: '/page',
    legacyKey: '',
    review: false,
    body: { requestId: 'r1', name: 'Tea', items: sent },
    certainFrom: Date.now() + 60_000,
  })
})
afterEach(() => vi.useRealTimers())

/** A page that publishes, with these works on it. */
async function open(works: readonly number[] = [], areComing = false) {
  const settled = vi.fn()
  let content: Content | undefined
  function bring(...ids: number[]): void {
    content?.take(ids.map((id) => ({ id, name: `Ad ${id}`, coverUrl: 'a.png' })))
    if (content && ids.length) content.form.name = 'Tea'
    if (content) content.isComing.value = false
  }
  const Page = {
    setup() {
      content = useContent(shallowRef(null))
      bring(...works)
      content.isComing.value = areComing
      const submission = useSubmission({ deviceId: 3 }, useExit(), content)
      const props = { submission, content, check: async () => true, settled }
      return () => (submission.isUnsettled.value ? h(UnsettledSubmission, props) : h('p', 'settled'))
    },
  }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/page', component: Page },
      { path: '/:all(.*)*', component: { render: () => h('p', 'elsewhere') } },
    ],
  })
  await router.push('/page')
  const page = mount(RouterView, { global: { plugins: [messageCatalog, router] } })
  await flushPromises()
  return {
    settled,
    bring,
    text: () => page.text(),
    address: () => router.currentRoute.value.path,
    has: (words: string) => page.findAll('button').some((button) => button.text() === words),
    press: async (words: string) => {
      await page
        .findAll('button')
        .find((button) => button.text() === words)
        ?.trigger('click')
      await flushPromises()
    },
    wait: async (seconds: number) => {
      await vi.advanceTimersByTimeAsync(seconds * 1000)
      await flushPromises()
    },
  }
}

it.each([
  ['an empty page', [], '/page'],
  ['the page that sent it', [8], '/devices/3/changes/op'],
  ['a page with something else on it', [9], '/page'],
])('is found by itself once it has arrived, from %s', async (_, works, address) => {
  const page = await open(works)
  expect(page.text()).toContain('Publish result is uncertain')
  isKnown = true
  await page.wait(6)
  expect([last.exists(), page.address()]).toEqual([false, address])
})

it('waits for the works that the page was opened with, and leads on from the same', async () => {
  isKnown = true
  const page = await open([], true)
  await page.wait(6)
  expect(page.address()).toBe('/page')
  page.bring(8)
  await page.wait(1)
  expect([last.exists(), page.address()]).toEqual([false, '/devices/3/changes/op'])
})

it('is kept when the service turns the repeat away unread', async () => {
  const page = await open()
  again = () => Promise.reject(refusal(429))
  await page.press('Retry submission')
  expect([last.exists(), page.text()]).toEqual([true, expect.stringContaining('Too long.')])
  again = () => Promise.resolve({ operationId: 'op' })
  await page.press('Retry submission')
  expect([last.exists(), page.address()]).toEqual([false, '/devices/3/changes/op'])
})

it('is over with its reason when the repeat was refused and the first can no longer arrive', async () => {
  const page = await open()
  again = () => Promise.reject(refusal(400))
  await page.press('Retry submission')
  expect(page.settled).not.toHaveBeenCalled()
  await page.wait(65)
  expect(page.settled).toHaveBeenCalledWith("The original submission didn't take effect: Too long.")
  expect(last.exists()).toBe(false)
})

it('gives way to another one only when it can no longer arrive and the merchant has looked', async () => {
  const page = await open()
  await page.press('Load and review device tasks')
  expect(page.has('Reviewed; configure again')).toBe(false)
  again = () => Promise.reject(noAnswer)
  await page.wait(65)
  await page.press('Reviewed; configure again')
  expect([last.exists(), page.text()]).toEqual([false, 'settled'])
})

it('that can no longer be read leaves only that look', async () => {
  sessionStorage.setItem('device-task-unknown:7:3', '{"kind":"task"}')
  const page = await open()
  expect(page.has('Retry submission')).toBe(false)
  await page.press('Load and review device tasks')
  expect(page.has('Reviewed; configure again')).toBe(true)
})
