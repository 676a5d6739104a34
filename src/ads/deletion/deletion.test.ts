import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { readAdReferences } from '@/core/api/ads'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import { useGenTasksStore } from '@/generation/genTasks'
import AdDeleteSheet from './AdDeleteSheet.vue'
import { adReferenceLinks, checkAdReferences } from './references'

enableAutoUnmount(afterEach)

const notOffered = new ApiError('', { isTransportError: true, response: { status: 404, data: null } })
const noSuchAd = new ApiError('', { code: 404 })
const noAnswer = new ApiError('', { isTransportError: true })

/** Answers by method; what is an error is refused. */
function serve(answers: Record<string, unknown[]>) {
  const asked: string[] = []
  for (const method of ['get', 'delete'] as const) {
    vi.spyOn(apiClient, method).mockImplementation(async (path: string) => {
      asked.push(`${method} ${path}`)
      const data = answers[method]?.shift()
      if (data instanceof Error) throw data
      return { code: 0, message: '', data } as never
    })
  }
  return asked
}

it('leads to whatever needs an ad', () => {
  const task = { scheduleId: 4, name: 'Lunch', deviceId: 7, deviceName: 'Window' }
  const reviews = [0, 5].map((reviewId) => ({ reviewId, name: 'Offer', deviceIds: [7] }))
  const told = (references: object) =>
    adReferenceLinks(readAdReferences(references)).map(({ name, detail, to }) => [name, detail, to])
  expect(told({ schedules: [task, null], reviews })).toEqual([
    ['Lunch', 'Window', '/devices/7/tasks/4'],
    ['Offer', 'Under content review', '/publish-reviews/5'],
  ])
  expect(told({ deviceIds: [7] })).toEqual([
    ['Device 7', '', { path: '/devices/7', query: { view: 'tasks' } }],
  ])
})

const NOW = Date.parse('2026-12-23T12:00:00Z')
const later = '2026-12-24T12:00:00Z'

it.each([
  ['waits', { status: 'pending', endTime: later }, true],
  ['is over', { status: 'active', endTime: '2026-12-23T11:00:00Z' }, false],
  ['was cancelled', { status: 'cancelled', endTime: later }, false],
  ['has an end that nobody can read', { status: 'active', endTime: '' }, true],
  ['has played once and was to', { status: 'active', endTime: later, loopMode: 'once', playCount: 1 }, false],
  [
    'has played as often as it was to',
    { status: 'active', endTime: later, loopMode: 'count', maxPlayCount: 3, playCount: 3 },
    false,
  ],
  [
    'plays without a limit',
    { status: 'active', endTime: later, loopMode: 'count', maxPlayCount: 0, playCount: 9 },
    true,
  ],
])('asks the ad itself where the service cannot tell: a task that %s', async (_, task, inUse) => {
  const schedules = [{ id: 4, deviceId: 7, device: { name: 'Window' }, ...task }]
  serve({ get: [notOffered, { id: 5, name: 'Lunch', schedules, playback: { state: 'none' } }] })
  expect((await checkAdReferences(5, NOW)).inUse).toBe(inUse)
})

const free = { name: 'Lunch', inUse: false, schedules: [], reviews: [] }
const inUse = { ...free, schedules: [{ scheduleId: 4, name: 'Noon', deviceId: 7, deviceName: 'Window' }] }

async function openSheet(answers: Record<string, unknown[]>) {
  const asked = serve(answers)
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/:all(.*)*', component: {} }],
  })
  const sheet = mount(AdDeleteSheet, {
    props: { show: true, ad: { id: 5, name: 'Lunch' } },
    global: { plugins: [messageCatalog, router] },
    attachTo: document.body,
  })
  await flushPromises()
  const panel = () => document.querySelector('.ui-sheet__panel')
  const button = (name: string) =>
    [...(panel()?.querySelectorAll('button') ?? [])].find(({ textContent }) => textContent === name)
  /** Half a second after what it shows has changed, or so many milliseconds. */
  async function press(name: string, after = 500): Promise<void> {
    await new Promise(requestAnimationFrame)
    const tap = new MouseEvent('click', { bubbles: true })
    Object.defineProperty(tap, 'timeStamp', { value: performance.now() + after })
    button(name)?.dispatchEvent(tap)
    await flushPromises()
  }
  return { sheet, asked, press, button, text: () => panel()?.textContent ?? '' }
}

it('deletes an ad that nothing uses, and no notice leads to what was made of it', async () => {
  const { sheet, asked, press } = await openSheet({ get: [free], delete: [null] })
  const generations = useGenTasksStore()
  generations.track({ taskId: 7, adId: 5, status: 'done' })
  await press('Move to recycle bin')
  expect(asked).toEqual(['get /ads/5/references', 'delete /ads/5'])
  expect(sheet.emitted()).toMatchObject({ deleted: [[5]], 'update:show': [[false]] })
  expect(generations.visibleTasks).toEqual([])
})

it('deletes nothing when "Check again" is tapped twice', async () => {
  const { asked, press } = await openSheet({ get: [noAnswer, free] })
  await press('Check again')
  await press('Move to recycle bin', 200)
  expect(asked).toEqual(['get /ads/5/references', 'get /ads/5/references'])
})

it('tells what a display began to play while the question stood', async () => {
  const refusal = new ApiError('', { code: 409, data: { reason: 'ad_in_use', ...inUse } })
  const { sheet, press, text } = await openSheet({ get: [free, free, free], delete: [refusal] })
  await press('Move to recycle bin')
  expect(text()).toMatch(/Can’t delete this ad yet.*found while deleting.*Noon/)
  await press('Check again')
  expect(text()).toContain('Move this ad to the recycle bin?')
  expect(sheet.emitted('deleted')).toBeUndefined()
})

it('knows an ad as deleted although the answer that said so was lost', async () => {
  const { sheet, press } = await openSheet({ get: [free, noSuchAd], delete: [noAnswer] })
  await press('Move to recycle bin')
  expect(sheet.emitted('deleted')).toEqual([[5]])
})

it.each([
  ['"Check again"', 'Check again', 'deleted'],
  ['"Cancel"', 'Cancel', 'missing'],
])('finds out on %s that a deletion went through late', async (_, button, event) => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const { sheet, press, text } = await openSheet({ get: [free, free, free, noSuchAd], delete: [noAnswer] })
  await press('Move to recycle bin')
  await vi.advanceTimersByTimeAsync(3000)
  vi.useRealTimers()
  expect(text()).toContain('Couldn’t confirm')
  await press(button)
  await sheet.setProps({ show: !sheet.emitted('update:show') })
  await flushPromises()
  expect(sheet.emitted(event)).toEqual([[5]])
})

it('offers no deletion while nobody knows what uses the ad, and none of an ad that is gone', async () => {
  const { sheet, press, button, text } = await openSheet({ get: [noAnswer, noSuchAd] })
  expect(text()).toContain('can’t be checked right now')
  expect(button('Move to recycle bin')).toBeUndefined()
  await press('Check again')
  expect(button('Check again')).toBeUndefined()
  expect(sheet.emitted('missing')).toEqual([[5]])
})
