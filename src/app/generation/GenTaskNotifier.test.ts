import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { apiClient } from '@/core/http/client'
import { holdInert } from '@/core/inert'
import { messageCatalog } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import { saveCharacterJob } from '@/generation/characterJob'
import { useGenTasksStore } from '@/generation/genTasks'
import GenTaskNotifier from './GenTaskNotifier.vue'

const router = createRouter({
  history: createMemoryHistory(),
  routes: [{ path: '/:page(.*)*', component: { render: () => null } }],
})

const show = () => mount(GenTaskNotifier, { global: { plugins: [router, messageCatalog] } })

/** What the service answers; a path without an answer finds no signal. */
let answers: Record<string, unknown>
let userId = 0

beforeEach(() => {
  vi.useFakeTimers()
  answers = {}
  vi.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    if (!answers[path]) throw new Error('no signal')
    return { code: 0, message: '', data: answers[path] as never }
  })
  signInAs(++userId)
})
afterEach(() => void vi.useRealTimers())

it('shows two notices at a time, each for the ten seconds in which it can be seen', async () => {
  const app = document.body.appendChild(Object.assign(document.createElement('div'), { id: 'app' }))
  const store = useGenTasksStore()
  const notifier = show()
  const shown = () => notifier.findAll('.notice').map((notice) => notice.text())
  const names = ['Lunch', 'Tea time', 'Supper']
  names.forEach((adName, index) => store.track({ taskId: 3 - index, adId: 42, adName }))
  await vi.advanceTimersByTimeAsync(500)
  expect(shown()).toEqual([])

  store.settle(3, 'done')
  await vi.advanceTimersByTimeAsync(3000)
  store.settle(2, 'failed', 'HTTP 429')
  await vi.advanceTimersByTimeAsync(1)
  store.settle(1, 'done')
  await flushPromises()
  expect(shown()).toEqual([
    'Lunch7sGeneration complete · Tap to view',
    expect.stringMatching(/^Tea time10sToo many requests · Retry in a few seconds/),
  ])

  const uncover = holdInert()
  await vi.advanceTimersByTimeAsync(60_000)
  uncover()
  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  await vi.advanceTimersByTimeAsync(60_000)
  visibility.mockRestore()
  await vi.advanceTimersByTimeAsync(7000)
  expect(shown()).toEqual([expect.stringMatching(/^Tea time3s/), expect.stringMatching(/^Supper10s/)])
  await vi.advanceTimersByTimeAsync(10_000)
  expect([shown(), store.visibleTasks]).toEqual([[], []])
  app.remove()
})

it.each([
  ['ad', '.notice__open', '/ad/42?flow=lunch'],
  ['character', '.notice__open', '/characters'],
  ['ad', '.notice__close', '/devices'],
] as const)('a tap on the notice of a %s at %s leads to %s', async (kind, target, place) => {
  await router.push('/devices')
  const store = useGenTasksStore()
  const notifier = show()
  history.replaceState(null, '', '?flow=lunch')
  store.track({ taskId: 1, adId: 42, kind })
  history.replaceState(null, '', '/')
  store.settle(1, 'done')
  await flushPromises()
  await notifier.get(target).trigger('click')
  await flushPromises()
  expect(router.currentRoute.value.fullPath).toBe(place)
  expect(store.visibleTasks).toEqual([])
})

it('a double tap closes one notice, not the one that takes its place as well', async () => {
  const store = useGenTasksStore()
  const notifier = show()
  for (const taskId of [1, 2]) store.track({ taskId, adId: 42, status: 'done' })
  await flushPromises()
  for (const _ of ['first half', 'second half']) {
    await notifier.get('.notice__close').trigger('click')
    await vi.advanceTimersByTimeAsync(100)
  }
  expect(store.visibleTasks).toHaveLength(1)
})

it.each([
  ['is saved', [{ id: 3, url: '/a.png' }], 'Character generated · Saved to my favorite characters'],
  ['cannot be saved', null, 'Generation complete · Tap to view'],
])('says of a character that %s no more than that', async (_, personal, text) => {
  answers = {
    '/ads/tasks/1': { status: 'done', resultData: { imageUrls: ['/a.png'] } },
    '/characters': personal && { personal },
  }
  const job = {
    taskId: 1,
    adId: 42,
    startedAt: 1,
    name: '',
    style: '',
    prompt: '',
    photos: [],
    official: null,
  }
  saveCharacterJob(userId, job)
  const store = useGenTasksStore()
  const notifier = show()
  store.track({ taskId: 1, adId: 42, kind: 'character' })
  store.settle(1, 'done')
  await vi.advanceTimersByTimeAsync(300)
  expect(notifier.get('.notice__text').text()).toBe(text)
})
