import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createMemoryHistory, createRouter } from 'vue-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { signInAs } from '@/core/stores/signInAs'
import { openPublications } from '@/playback/publications/openPublications'
import { loadBatchDraft, saveBatchDraft } from '../batch/batchDraft'
import { lastChange, pendingChanges, type PendingChange } from './pendingChange'
import PublicationFollower from './PublicationFollower'

enableAutoUnmount(afterEach)
const noAnswer = new ApiError('', { isTransportError: true })
const last = lastChange(7, { deviceId: 3 })
const MINUTE = 60_000
const change = (changes: Partial<PendingChange> = {}): PendingChange => ({
  kind: 'task',
  deviceId: 3,
  name: 'Tea',
  returnTo: '/',
  legacyKey: '',
  review: false,
  body: { requestId: 'r1' },
  certainFrom: Date.now() + MINUTE,
  ...changes,
})

/** What the service says when it is asked about anything. */
let answer: () => Promise<unknown>
const unheard = (errorCode = 'change_not_found') =>
  Promise.reject(new ApiError('', { code: 404, data: { errorCode } }))

async function startApp() {
  const routes = [{ path: '/:all(.*)*', component: { render: () => null } }]
  const router = createRouter({ history: createMemoryHistory(), routes })
  const layer = mount(PublicationFollower, { global: { plugins: [router] } })
  await flushPromises()
  return { layer, router }
}
const told = () => openPublications.value.map(({ name, state }) => [name, state])

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] })
  signInAs(7)
  answer = unheard
  vi.spyOn(apiClient, 'get').mockImplementation(async () => ({ data: await answer() }) as never)
  vi.spyOn(apiClient, 'post')
})
afterEach(() => {
  vi.useRealTimers()
  expect(apiClient.post).not.toHaveBeenCalled()
})

it.each([
  ['may still arrive', {}, unheard, [['Tea', 'unknown']], 1],
  ['never arrived', { certainFrom: 0 }, unheard, [['Tea', 'missing']], 1],
  ['may lie in a review', { certainFrom: 0, review: true }, unheard, [['Tea', 'unreviewed']], 1],
  ['cannot be asked about', {}, () => Promise.reject(noAnswer), [['Tea', 'unknown']], 1],
  ['got through', {}, () => Promise.resolve({ operationId: 'op' }), [], 0],
  ['never arrived, and its time is over', { certainFrom: 0, endsAt: 1 }, unheard, [], 0],
])('a publication without an answer that %s', async (_, changes, said, expected, kept) => {
  last.write(change(changes))
  answer = said
  await startApp()
  expect([told(), pendingChanges(7).length, Number(last.exists())]).toEqual([expected, kept, kept])
})

it('is told to its own merchant, and no longer than until it is settled', async () => {
  last.write(change())
  const { layer, router } = await startApp()
  answer = () => new Promise(() => {})
  last.remove()
  await router.push('/elsewhere')
  expect(told()).toEqual([])

  last.write(change())
  answer = unheard
  layer.unmount()
  signInAs(8)
  await startApp()
  expect(told()).toEqual([])
})

it('is told of a batch, too, which its page settles', async () => {
  const body = { batchId: 'b', name: 'Rice', items: [], targets: [], startNow: true, openEnded: true }
  saveBatchDraft(7, 'd', {
    source: '',
    targets: [],
    stage: 'review',
    planned: null,
    choices: {},
    rejected: null,
    draft: null,
    batchId: 'b',
    pending: { body },
  })
  answer = () => unheard('batch_not_found')
  const { router } = await startApp()
  expect(openPublications.value).toMatchObject([
    { name: 'Rice', state: 'missing', to: { path: '/devices/schedule/batch', query: { draft: 'd' } } },
  ])
  answer = () => Promise.resolve({ batchId: 'b', state: 'submitted', targets: [] })
  await router.push('/elsewhere')
  await flushPromises()
  expect([told(), loadBatchDraft(7, 'd')?.pending]).toEqual([[], null])
})
