import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog, t } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import TaskDetailPage from './TaskDetailPage.vue'

enableAutoUnmount(afterEach)

const noAnswer = new ApiError('', { isTransportError: true })
const refusal = (code: number, message = '') => new ApiError(message, { code, data: null })
const items = [1, 2, 3].map((index) => ({
  index,
  type: 'image',
  url: '',
  title: `Ad ${index}`,
  duration: 10,
  assetIds: [index * 10],
}))
const task = {
  id: 41,
  status: 'active',
  startTime: '2026-12-23T04:00:00Z',
  endTime: '2099-12-31T00:00:00Z',
  ad: { name: 'Lunch', assets: [{ id: 10 }, { id: 20 }, { id: 30 }] },
  delivery: { state: 'recovering', reason: 'device_offline', retryable: true, attemptId: 'a' },
}
const record = { task, items, editable: true, group: 'running' }

let answer: () => unknown
let reads: number
beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  reads = 0
  answer = () => record
  vi.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    if (!path.includes('/tasks/')) return { code: 0, message: '', data: { id: 21, name: 'Window' } } as never
    reads++
    return { code: 0, message: '', data: await answer() } as never
  })
})
afterEach(() => vi.useRealTimers())

const fail = (error: unknown) => () => {
  throw error
}

async function open() {
  signInAs(1)
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/devices/:id/tasks/:scheduleId', component: TaskDetailPage },
      { path: '/:elsewhere(.*)', component: { render: () => null } },
    ],
  })
  await router.push('/devices/21/tasks/41')
  const page = mount(RouterView, {
    global: { plugins: [messageCatalog, router], stubs: { transition: false } },
    attachTo: document.body,
  })
  await flushPromises()
  return {
    page,
    router,
    pass: async (time: number) => {
      await vi.advanceTimersByTimeAsync(time)
      await flushPromises()
    },
    press: async (words: string, among = 'button') => {
      const found = Array.from(document.querySelectorAll<HTMLElement>(among))
      const wordsOf = (one: HTMLElement) => `${one.getAttribute('aria-label')} ${one.textContent}`
      const button = found.findLast((one) => wordsOf(one).includes(words))
      if (!button) throw new Error(`no "${words}" among ${found.map((one) => one.textContent).join()}`)
      button.click()
      await vi.advanceTimersByTimeAsync(500)
      await flushPromises()
    },
  }
}

it('keeps what it knows through a failed read, and stops asking for a task that is gone', async () => {
  const { page, pass } = await open()
  answer = fail(noAnswer)
  await pass(15_000)
  expect(page.text()).toContain('Showing the last loaded record.')
  expect(page.text()).toContain('Lunch')
  answer = fail(refusal(404))
  await pass(15_000)
  expect(page.text()).toContain('Task unavailable')
  await pass(60_000)
  expect(reads).toBe(3)
})

it('shows and follows the task while the record of its display hangs', async () => {
  const get = vi.mocked(apiClient.get).getMockImplementation()
  vi.mocked(apiClient.get).mockImplementation((path, ...rest) =>
    path.includes('/tasks/') && get ? get(path, ...rest) : new Promise(() => {}),
  )
  const { page, pass } = await open()
  expect(page.text()).toContain('Lunch')
  await pass(15_000)
  expect(reads).toBe(2)
})

it('takes a record without a task for one that is gone', async () => {
  answer = () => ({ task: null })
  expect((await open()).page.text()).toContain('Task unavailable')
})

it('keeps what is typed about an item while others change the task, and saves it after a refusal', async () => {
  const { press, pass } = await open()
  await press('Edit ad 2')
  await press('Edit details', '[role=menuitem]')
  const name = document.querySelector<HTMLInputElement>('[role=dialog] input[type=text]')
  if (!name) throw new Error('no field')
  name.value = 'Typed'
  name.dispatchEvent(new Event('input'))
  const changed = { ...record, items: items.map((item) => ({ ...item, duration: 45 })) }
  answer = () => changed
  await pass(15_000)
  expect(name.value).toBe('Typed')
  const post = vi.spyOn(apiClient, 'post').mockResolvedValue({ code: 0, message: '', data: null })
  post.mockImplementationOnce(() => {
    const assets = [...task.ad.assets, { id: 40 }]
    answer = () => ({ ...changed, task: { ...task, ad: { assets } } })
    return Promise.reject(refusal(409, 'Look again.'))
  })
  await press('Save changes')
  expect(document.body.textContent).toContain('Look again.')
  await press('Save changes')
  const named = { assetIds: [20], title: 'Typed' }
  expect(post.mock.calls.map(([, body]) => body)).toEqual([
    { expectAssetIds: [10, 20, 30], ...named, imageSeconds: 45 },
    { expectAssetIds: [10, 20, 30, 40], ...named, imageSeconds: 45 },
  ])
})

it('saves what is typed about an item though the task cannot be read', async () => {
  const { press, pass } = await open()
  await press('Edit ad 2')
  await press('Edit details', '[role=menuitem]')
  const post = vi.spyOn(apiClient, 'post').mockResolvedValue({ code: 0, message: '', data: null })
  answer = () => new Promise(() => {})
  await press('Save changes')
  await pass(5000)
  expect(post).toHaveBeenCalledOnce()
})

const ended = { ...record, group: 'history' }

it.each([
  ['an answer that was lost', noAnswer, ended, 'Task stopped'],
  ['trouble that changed nothing', refusal(500, 'Trouble'), record, t('common.unconfirmed')],
  ['a refusal', refusal(409, 'Not now.'), record, 'Not now.'],
  ['a refusal without words', refusal(409), record, 'the task wasn’t changed'],
])('tells %s by what became of the task', async (_, error, stands, text) => {
  const { press, pass } = await open()
  vi.spyOn(apiClient, 'post').mockRejectedValue(error)
  await press('More task actions')
  await press('Stop playback', '[role=menuitem]')
  answer = () => stands
  await press('Confirm stop')
  await pass(3000)
  expect(document.body.textContent).toContain(text)
})

it('sends a task again that the display did not get', async () => {
  const { press, pass, page } = await open()
  const post = vi.spyOn(apiClient, 'post').mockRejectedValue(noAnswer)
  await press('Retry sending')
  await pass(3000)
  expect(page.text()).toContain(t('common.unconfirmed'))
  answer = () => ({ ...record, task: { ...task, delivery: { ...task.delivery, attemptId: 'b' } } })
  await press('Retry sending')
  expect(post).toHaveBeenLastCalledWith(
    '/devices/21/tasks/41/retry-delivery',
    { attemptId: 'a' },
    expect.anything(),
  )
  expect(page.text()).not.toContain(t('common.unconfirmed'))
})

it('leads to the place of an item when that is to be replaced', async () => {
  const { press, router } = await open()
  await press('Edit ad 3')
  await press('Change ad', '[role=menuitem]')
  expect(router.currentRoute.value.fullPath).toBe('/devices/21/tasks/41/media?replace=1&assetId=30')
})

it('goes on from the list when the row that had the focus is deleted', async () => {
  const { page, press } = await open()
  page.find<HTMLElement>('[aria-label^="Edit ad 3"]').element.focus()
  vi.spyOn(apiClient, 'post').mockResolvedValue({ code: 0, message: '', data: null })
  answer = () => ({ ...record, items: items.slice(0, 2) })
  await press('Edit ad 3')
  await press('Delete ad', '[role=menuitem]')
  await press('Confirm deletion')
  expect(document.activeElement).toBe(page.find('ol.card').element)
})
