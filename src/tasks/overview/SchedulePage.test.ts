import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createRouter, createWebHistory, RouterView } from 'vue-router'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { messageCatalog } from '@/core/messages/catalog'
import { signInAs } from '@/core/stores/signInAs'
import type { OverviewDevice } from '@/playback/schedule/scheduleOverview'
import { createBatchDraft, loadBatchDraft, saveBatchDraft } from '../batch/batchDraft'
import SchedulePage from './SchedulePage.vue'

enableAutoUnmount(afterEach)
beforeEach(() => history.replaceState(null, ''))

const device = (id: number, more: Partial<OverviewDevice> = {}): OverviewDevice => ({
  id,
  name: `Screen ${id}`,
  uniqueCode: '',
  status: 'online',
  orientation: 'landscape',
  screenResolution: '',
  storeId: 1,
  storeName: 'Harbour',
  category: 'scheduled',
  ...more,
})

async function open(devices: readonly OverviewDevice[], address = '/devices/schedule') {
  signInAs(1)
  vi.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    const isOverview = path === '/schedule-overview'
    return { code: 0, message: '', data: isOverview ? { devices } : { list: [], total: 0 } } as never
  })
  const nowhere = { render: () => null }
  const router = createRouter({
    history: createWebHistory(),
    routes: [
      { path: '/devices/schedule', component: SchedulePage },
      { path: '/:elsewhere(.*)', component: nowhere },
    ],
  })
  await router.push(address)
  const page = mount(RouterView, {
    global: { plugins: [messageCatalog, router] },
    attachTo: document.body,
  })
  await flushPromises()
  const settle = async () => {
    await new Promise((done) => setTimeout(done, 20))
    await flushPromises()
  }
  return {
    page,
    router,
    settle,
    tick: (label: string) => page.get(`input[aria-label="Select device “${label}”"]`).trigger('click'),
    press: async (words: string) => {
      await page
        .findAll('button')
        .find((button) => button.text().includes(words))
        ?.trigger('click')
      await settle()
    },
    sum: () => page.get('.chosen').text(),
  }
}

it('takes the chosen displays along, whatever is listed by then', async () => {
  const others = [device(2, { category: 'empty' }), device(3, { storeId: 4, category: 'empty' })]
  const { router, settle, tick, press, sum } = await open(
    [device(1), ...others],
    '/devices/schedule?storeId=1',
  )
  await tick('Screen 2')
  await tick('Screen 1')
  await press('No tasks')
  expect(router.currentRoute.value.query).toEqual({ storeId: '1', status: 'empty' })
  expect(sum()).toBe('2 selected (including 1 outside this filter)')

  await press('Add ads')
  await settle()
  const { path, query } = router.currentRoute.value
  expect(path).toBe('/devices/schedule/batch')
  expect(loadBatchDraft(1, query.draft)).toMatchObject({
    source: '/devices/schedule?storeId=1&status=empty',
    targets: [
      { deviceId: 2, storeId: 1 },
      { deviceId: 1, storeId: 1 },
    ],
  })
})

it('leads back to the batch that was left unfinished for the same displays', async () => {
  const id = createBatchDraft(1, '', [{ deviceId: 1, storeId: 1 }]) ?? ''
  const left = loadBatchDraft(1, id)
  const times = { startMode: 'now', endMode: 'continuous', startAt: '', endAt: '' } as const
  const draft = { name: 'Tea', ...times, selectedIds: [5], seconds: {}, plays: {} }
  if (left) saveBatchDraft(1, id, { ...left, draft })
  const { router, tick, press, settle } = await open([device(1)])
  await tick('Screen 1')
  await press('Add ads')
  await settle()
  expect([router.currentRoute.value.query, history.state]).toMatchObject([
    { draft: id },
    { isUnfinished: true },
  ])
})

it('takes no more than fifty', async () => {
  const many = Array.from({ length: 51 }, (_, index) => device(index + 1))
  const { page, tick, sum } = await open(many)
  const addAds = () => page.get<HTMLButtonElement>('.ui-footer button').element
  await page.get('.choose-all input').trigger('click')
  expect([sum(), addAds().disabled]).toEqual(['51 selected', true])
  expect(page.get('[role=alert]').text()).toContain('up to 50 devices')
  await tick('Screen 1')
  expect([sum(), addAds().disabled]).toEqual(['50 selected', false])
})

it('finds the displays chosen on the way back, but for one that has changed its store', async () => {
  const first = await open([device(1), device(2)])
  await first.tick('Screen 1')
  await first.tick('Screen 2')
  first.page.unmount()

  const { page, tick, sum } = await open([device(1, { storeId: 4 }), device(2)])
  expect(sum()).toBe('1 selected')
  expect(page.text()).toContain('Some selected devices changed store')
  await tick('Screen 1')
  expect(page.text()).not.toContain('Some selected devices changed store')
})
