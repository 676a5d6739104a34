import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import { lastChange, type PendingChange } from '../submission/pendingChange'
import type { TaskChange } from './taskChange'
import TaskChangePage from './TaskChangePage.vue'

enableAutoUnmount(afterEach)

const answer = (data: unknown) => ({ code: 0, message: '', data }) as never
const refusal = (code: number, errorCode = '') => new ApiError('Too full.', { code, data: { errorCode } })
const noAnswer = new ApiError('', { isTransportError: true })

const change: TaskChange = {
  operationId: 'r1',
  kind: 'task',
  phase: 'played',
  createdAt: '2026-12-23T06:12:00Z',
  restorable: true,
  tasks: [],
  affected: [],
}
const copy: PendingChange = {
  kind: 'task',
  deviceId: 21,
  body: { requestId: 'r1' },
  returnTo: '/devices/21/new-task',
  legacyKey: '',
  review: false,
}
const sent = lastChange(1, { deviceId: 21 })

/** What the service knows, by the end of the path; anything else is no change at all. */
let known: Record<string, unknown>
const get = () =>
  vi.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    const data = known[path.split('/').at(-1) ?? '']
    if (!data) throw refusal(404, 'change_not_found')
    return answer(data)
  })

async function open(pending?: Partial<PendingChange>) {
  signInAs(1)
  if (pending) {
    sent.write({ ...copy, ...pending })
  }
  const nowhere = { render: () => null }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/devices/:id/changes/:operationId', component: TaskChangePage },
      { path: '/:elsewhere(.*)', component: nowhere },
    ],
  })
  await router.push('/devices/21/changes/r1?unknown=1')
  const page = mount(RouterView, {
    global: { plugins: [messageCatalog, router], stubs: { transition: false } },
    attachTo: document.body,
  })
  await flushPromises()
  return {
    page,
    address: () => router.currentRoute.value.fullPath,
    press: async (words: string) => {
      const buttons = Array.from(document.querySelectorAll('button'))
      const button = buttons.find(({ textContent }) => textContent.includes(words))
      if (!button)
        throw new Error(`no button "${words}" among ${buttons.map((one) => one.textContent).join()}`)
      button.click()
      await new Promise((done) => setTimeout(done, 20))
      await flushPromises()
    },
  }
}

beforeEach(() => {
  known = {}
  get()
})

it('finds a submission that got through although its answer was lost', async () => {
  known = { r1: change }
  const { page } = await open({})
  expect(page.text()).toContain('Device reported playing the new content')
  expect(sent.exists()).toBe(false)
})

it.each([null, {}])('an answer that holds %j is none, and takes nothing away', async (data) => {
  vi.mocked(apiClient.get).mockResolvedValue(answer(data))
  const { page } = await open({})
  expect(page.text()).toContain('Submission result pending')
  expect(sent.exists()).toBe(true)
})

it('sends a lost submission again and shows what it became', async () => {
  const { press, address, page } = await open({})
  const post = vi.spyOn(apiClient, 'post').mockImplementation(async () => {
    known = { r1: change }
    return answer({ operationId: 'r1' })
  })
  await press('Retry change')
  expect(post).toHaveBeenCalledTimes(1)
  expect(address()).toBe('/devices/21/changes/r1')
  expect(page.text()).toContain('Device reported playing')
})

it('finds what another try did although its answer was lost too', async () => {
  const { press, page } = await open({})
  vi.spyOn(apiClient, 'post').mockImplementation(async () => {
    known = { r1: change }
    throw noAnswer
  })
  await press('Retry change')
  expect(page.text()).toContain('Device reported playing')
  expect(sent.exists()).toBe(false)
})

it.each([
  [noAnswer, '/devices/21/changes/r1?unknown=1', true],
  [refusal(400), '/devices/21/new-task', false],
  [refusal(409, 'publish_review_duplicate'), '/devices/21/new-task', false],
  [
    new ApiError('', { code: 409, data: { errorCode: 'publish_review_duplicate', reviewId: 7 } }),
    '/publish-reviews/7?deviceId=21',
    false,
  ],
])('goes on from failure %# of another try', async (failure, target, isKept) => {
  const { press, address } = await open({})
  vi.spyOn(apiClient, 'post').mockRejectedValue(failure)
  await press('Retry change')
  expect(address()).toBe(target)
  expect(sent.exists()).toBe(isKept)
})

it.each([
  ['it may still arrive', { certainFrom: Date.now() + 60_000 }, 'Submission result pending'],
  ['a review may hold it', { review: true }, 'Review submission unconfirmed'],
])('lets the page that sent it ask first while %s', async (_, changes, title) => {
  const { press, address, page } = await open(changes)
  expect(page.text()).toContain(title)
  await press('Back to review')
  expect(address()).toBe('/devices/21/new-task')
  expect(sent.exists()).toBe(true)
})

it('plans again in place of a task that would end too late, unless a review may hold it', async () => {
  const late = { endsAt: Date.now() + 60_000, body: { requestId: 'r1', durationMinutes: 30 } }
  const { page, press } = await open(late)
  expect(page.text()).not.toContain('Retry change')
  await press('Back to review')
  expect(sent.exists()).toBe(false)
  page.unmount()
  expect((await open({ ...late, review: true })).page.text()).toContain('Retry submission')
})

it('tries the displays one after another and stops at the first that fails', async () => {
  const task = (scheduleId: number) => ({
    deviceId: 21,
    scheduleId,
    delivery: { retryable: true, attemptId: 'a' },
  })
  known = { r1: { ...change, phase: 'recovering', restorable: true, tasks: [task(1), task(2), task(3)] } }
  const { press, page } = await open()
  expect(page.text()).toContain('Preview restoring schedule')
  const post = vi.spyOn(apiClient, 'post').mockResolvedValueOnce(answer({})).mockRejectedValue(noAnswer)
  await press('Retry on device')
  expect(post.mock.calls.map(([path]) => path)).toEqual([
    '/devices/21/tasks/1/retry-delivery',
    '/devices/21/tasks/2/retry-delivery',
  ])
})

it('knows a change as cancelled although the answer that said so was lost', async () => {
  known = { r1: { ...change, phase: 'pending_effect', cancellable: true } }
  const { press, page } = await open()
  vi.spyOn(apiClient, 'post').mockImplementation(async () => {
    known = { r1: { ...change, phase: 'cancelled' } }
    throw noAnswer
  })
  await press('Cancel pending change')
  await press('Cancel change')
  expect(page.text()).toContain('Cancelled, change not applied')
  expect(document.body.textContent).toContain('This change was cancelled.')
})

it('restores under one id, through a lost answer and a plan that is out of date', async () => {
  known = { r1: change, 'restore-plan': { restorable: true, token: 'p', items: [] } }
  const { press, address } = await open()
  const post = vi
    .spyOn(apiClient, 'post')
    .mockRejectedValueOnce(noAnswer)
    .mockRejectedValueOnce(refusal(409, 'restore_stale'))
    .mockResolvedValue(answer({ operationId: 'r2' }))
  await press('Preview restoring schedule')
  await press('Confirm restore')
  await press('Retry submission')
  expect(document.body.textContent).toContain('The impact was recalculated.')
  await press('Confirm restore')
  const ids = post.mock.calls
    .filter(([path]) => path.endsWith('/restore'))
    .map(([, body]) => (body as { requestId: string }).requestId)
  expect([ids.length, new Set(ids).size]).toEqual([3, 1])
  expect(address()).toBe('/devices/21/changes/r2')
})
