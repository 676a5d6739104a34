import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Ad } from '@/core/api/adRecord'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import { useGenTasksStore } from '@/generation/genTasks'
// The page fetches it with the first press, which takes its time on a busy machine.
import '@/ui/UiImageViewer.vue'
import AdDetailPage from './AdDetailPage.vue'
import { canSetPlayback, canTakeOffline, editWay } from './adWays'

enableAutoUnmount(afterEach)

const creation = { creation: { schemaVersion: 2, method: 'template' } }
const upload = { creationUpload: { version: 2, media: { kind: 'video', url: 'u.mp4' } } }
const playback = { state: 'none' }

it.each<[string, Partial<Ad>, string]>([
  ['a creation', { status: 'reviewing', contentData: creation }, '/create/template, play'],
  [
    'an upload',
    { adType: 'upload', status: 'published', contentData: upload, playback },
    '/create/upload, play',
  ],
  [
    'a creation with its pictures',
    { contentData: { ...creation, generated: { imageUrls: ['a.png'] } } },
    '/create/canvas, play',
  ],
  ['an earlier work under review', { status: 'reviewing', contentData: {} }, ''],
  ['an earlier work that plays', { status: 'published', playback }, 'play'],
  ['an earlier work without a summary', { status: 'published' }, 'offline'],
  ['an earlier work that has ended', { status: 'expired' }, 'play'],
])('offers for %s what can be done with it', (_, changes, ways) => {
  const work = { id: 5, name: 'Lunch', ...changes }
  const offered = [editWay(work)?.to.path, canTakeOffline(work) && 'offline', canSetPlayback(work) && 'play']
  expect(offered.filter(Boolean).join(', ')).toBe(ways)
})

let answers: Record<string, unknown>
beforeEach(() => {
  localStorage.clear()
  const ad = { id: 5, name: 'Lunch', status: 'draft', contentData: creation }
  answers = { '/ads/5': ad }
  vi.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    if (!(path in answers)) throw new ApiError('', { code: 404 })
    return { code: 0, message: '', data: await answers[path] } as never
  })
})

async function open(address: string) {
  signInAs(1)
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [
      { path: '/ad/:id', component: AdDetailPage },
      { path: '/:elsewhere(.*)', component: { render: () => null } },
    ],
  })
  await router.push(address)
  const page = mount(RouterView, {
    global: { plugins: [messageCatalog, router], stubs: { transition: false } },
    attachTo: document.body,
  })
  await flushPromises()
  return { page, router }
}

it('opens the choice of a display for who comes to play the ad, and only once', async () => {
  const { router } = await open('/ad/5?play=1&storeId=2')
  await vi.waitFor(() => expect(document.querySelector('[role=dialog]')?.textContent).toContain('device'))
  expect(router.currentRoute.value.fullPath).toBe('/ad/5?storeId=2')
})

it('enlarges the picture that was pressed', async () => {
  const contentData = { generated: { imageUrls: ['a.png', 'b.png', 'c.png'] } }
  answers['/ads/5'] = { id: 5, name: 'Lunch', contentData }
  const { page } = await open('/ad/5')
  await page.get('[aria-label="Zoom in · Lunch · 2 / 3"]').trigger('click')
  await vi.waitFor(() => expect(document.querySelector('[aria-label=Lunch]')?.textContent).toContain('2 / 3'))
})

it('tells of a failed generation until that is closed', async () => {
  answers['/ads/5/active-generation'] = { id: 9, status: 'failed', errorMsg: 'HTTP 429' }
  const { page } = await open('/ad/5')
  expect(page.text()).toContain('Too many requests')
  await page.get('[aria-label="Close"]').trigger('click')
  expect(page.text()).not.toContain('Too many requests')
  page.unmount()
  expect((await open('/ad/5')).page.text()).not.toContain('Too many requests')
})

it('goes on telling of a failure that the merchant saw happen once its notice has gone', async () => {
  answers['/ads/5/active-generation'] = { id: 9, status: 'processing' }
  const { page } = await open('/ad/5')
  expect(page.text()).toContain('AI is creating')
  const tasks = useGenTasksStore()
  tasks.settle(9, 'failed', 'HTTP 429')
  await flushPromises()
  tasks.dismiss(9)
  await flushPromises()
  expect(page.text()).toContain('Too many requests')
})

it('shows the newest version to whoever comes back from saving it', async () => {
  const work = (id: number, versionCount: number) => ({ id, name: `Version ${id}`, versionCount })
  Object.assign(answers, {
    '/ads/5': work(5, 1),
    '/ads/9': work(9, 2),
    '/ads/5/versions': { list: [], latestId: 9 },
  })
  // The address bar keeps what belongs to an entry of the history.
  history.replaceState({}, '')
  const { page } = await open('/ad/5')
  expect(page.text()).toContain('Version 5')
  page.unmount()
  answers['/ads/5'] = work(5, 2)
  expect((await open('/ad/5')).router.currentRoute.value.path).toBe('/ad/9')
})

it('leads on to a newer version that is not finished, and shows the finished one', async () => {
  const work = (id: number, versionNo: number, coverUrl = '') => ({
    id,
    versionNo,
    versionCount: 2,
    name: `Version ${id}`,
    status: 'draft',
    coverUrl,
    contentData: creation,
  })
  answers['/ads/5'] = work(5, 1, 'a.png')
  answers['/ads/5/versions'] = { list: [{ ...work(9, 2), latestGenStatus: 'failed' }, work(5, 1, 'a.png')] }
  const { page, router } = await open('/ad/5')
  expect(page.text()).toContain('New version: Generation failed')
  await page.get('.ui-notice button').trigger('click')
  await flushPromises()
  expect(router.currentRoute.value.path).toBe('/ad/9')
})

it('shows an ad that did not come as soon as the network is back, and what is made of it', async () => {
  const ad = answers['/ads/5']
  delete answers['/ads/5']
  answers['/ads/5/active-generation'] = { id: 9, status: 'processing' }
  const { page } = await open('/ad/5')
  answers['/ads/5'] = ad
  window.dispatchEvent(new Event('online'))
  await flushPromises()
  expect(page.text()).toContain('AI is creating')
})

it('shows whoever comes back to the app what became of the ad, even if it is gone', async () => {
  const { page } = await open('/ad/5')
  const comeBack = async () => {
    document.dispatchEvent(new Event('visibilitychange'))
    const isReloading = page.find('.is-reloading').exists()
    await flushPromises()
    return [isReloading, page.text().includes('This ad is unavailable')]
  }
  answers['/ads/5'] = { id: 5, name: 'Supper', status: 'offline' }
  expect(await comeBack()).toEqual([false, false])
  expect(page.text()).toContain('Withdrawn')
  answers['/ads/5'] = Promise.reject(new ApiError('', { isTransportError: true }))
  expect(await comeBack()).toEqual([false, false])
  delete answers['/ads/5']
  expect(await comeBack()).toEqual([false, true])
})

it.each([
  ['in its place', [41], 'Play this version'],
  ['where the merchant says', [42, 41], 'Play this version · Evening'],
])('goes into the task that plays an earlier version, %s', async (_, ids, words) => {
  const outdated = ids.map((scheduleId) => ({
    scheduleId,
    deviceId: 21,
    adId: 4,
    onScreen: true,
    taskName: scheduleId === 41 ? 'Evening' : 'Lunch',
  }))
  const tasks = [{ scheduleId: 43, deviceId: 22, adId: 5, taskName: 'Morning' }, ...outdated]
  const contentData = { ...creation, generated: { imageUrls: ['a.png'] } }
  answers['/ads/5'] = { id: 5, status: 'published', contentData, playback: { state: 'active', tasks } }
  const { page, router } = await open('/ad/5')
  expect(page.text()).toContain('Earlier version playing')
  const press = async (label: string) => {
    const buttons = Array.from(document.querySelectorAll('button'))
    buttons.find(({ textContent }) => textContent?.trim().startsWith(label))?.click()
    await flushPromises()
  }
  await press('Play this version')
  if (ids.length > 1) await press(words)
  expect(router.currentRoute.value.fullPath).toBe('/devices/21/tasks/41/media?replace=1&adId=5')
})

it('says so where an address names no ad', async () => {
  expect((await open('/ad/none')).page.text()).toContain('This ad is unavailable')
})

it.each([
  ['all are gone', [], 'Schedule withdrawn'],
  ['one still stands', [42], '1 schedule couldn’t be withdrawn'],
])('withdraws its schedules, loses an answer and finds that %s', async (_, standing, words) => {
  const waiting = (scheduleId: number) => ({ scheduleId, deviceId: 21, direct: true, started: false })
  const work = (ids: number[]) => ({
    id: 5,
    name: 'Lunch',
    status: 'published',
    playback: { state: 'active', tasks: ids.map(waiting) },
  })
  answers['/ads/5'] = work([41, 42])
  const { page } = await open('/ad/5')
  vi.spyOn(apiClient, 'post').mockImplementation(async () => {
    answers['/ads/5'] = work(standing)
    throw new ApiError('', { isTransportError: true })
  })
  vi.useFakeTimers()
  await page.get('.withdraw').trigger('click')
  await vi.advanceTimersByTimeAsync(500)
  document.querySelector<HTMLElement>('[data-confirm-action]')?.click()
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  expect(document.body.textContent).toContain(words)
})
