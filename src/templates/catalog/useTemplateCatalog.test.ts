/*
 * Runs the catalog inside a kept-alive component against a fake `apiClient.get`, and the cache of
 * styles without a screen. Each test puts answers or errors into `rows` by path; counting the
 * calls of `get` then shows when something was really loaded.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { h, KeepAlive, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { useUserStore, type UserInfo } from '@/core/stores/user'
import { setTemplateRegion } from './region'
import { clearStyleTemplateCache, loadStyleTemplates } from './styles'
import { useTemplateCatalog, type TemplateCatalog } from './useTemplateCatalog'

const signIn = (id: number) =>
  useUserStore().signIn({ accessToken: 'a', refreshToken: 'r', user: { id } as UserInfo })
const rows: Record<string, object[] | Error> = {}
/**
 * Looks the path up at the time of the call, so a test can change an answer midway. A path without
 * an entry answers with an empty list.
 */
const get = vi.fn((path: string, _options?: object) => {
  const data = rows[path] ?? []
  return data instanceof Error ? Promise.reject(data) : Promise.resolve({ code: 0, message: '', data })
})

beforeEach(() => {
  vi.spyOn(apiClient, 'get').mockImplementation(get as never)
  get.mockClear()
  // Emptied in place, because `get` holds on to this very object.
  for (const path of Object.keys(rows)) Reflect.deleteProperty(rows, path)
  setTemplateRegion('auto')
  // The cache belongs to the module, so lists from one test would otherwise answer the next.
  clearStyleTemplateCache()
  signIn(1)
})

// A screen left mounted would react to the sign-ins and regions of later tests.
enableAutoUnmount(afterEach)

function openScreen() {
  let catalog: TemplateCatalog | undefined
  const shown = ref(true)
  const Screen = { name: 'Screen', setup: () => ((catalog = useTemplateCatalog()), () => h('p')) }
  // KeepAlive only deactivates the screen when `shown` turns false, so its state and watchers live
  // on as they do in the app.
  mount({ render: () => h(KeepAlive, () => (shown.value ? h(Screen) : null)) })
  if (!catalog) throw new Error('no screen')
  return { catalog, shown }
}

it('leaves the other sources standing when some fail, and knows the styles by itself', async () => {
  rows['/ad-style-templates'] = new Error('down')
  // For canvases a 404 means that there is no such list, so this must end as ready and not as
  // failed.
  rows['/canvas-templates'] = new ApiError('', {
    isTransportError: true,
    response: { status: 404, data: null },
  })
  rows['/video-script-templates'] = [{ id: 7, nameEnUS: 'Steam rising', scenes: ['sale', 'summer'] }]
  // "Sale" breaks the pattern for scene keys because of its capital and is dropped.
  rows['/template-scenes'] = [{ key: 'Sale' }, { key: 'sale', nameEnUS: 'Offers', nameAr: 'عروض' }]
  const { catalog } = openScreen()
  // Before any answer there are no cards, not even the app's own styles, but the five fallback
  // scenes are there.
  expect([catalog.loading.value, catalog.items.value.length, catalog.scenes.value.length]).toEqual([
    true,
    0,
    5,
  ])
  await flushPromises()
  // Both kinds of style ask the same path, so one error fails both.
  expect(catalog.failed.value).toEqual(['image', 'menu'])
  expect(catalog.states.canvas).toBe('ready')
  // 15 image styles and 14 menu styles from the app's tables, and the one video.
  expect(catalog.items.value).toHaveLength(15 + 14 + 1)
  const steam = catalog.items.value.find(({ key }) => key === 'video--7')
  if (!steam) throw new Error('no video')
  // The names of the scene follow the video's own; "summer" is in no list and adds nothing.
  expect(steam.aliases).toEqual(['Steam rising', 'Offers', 'عروض'])
  expect(catalog.sceneNames(steam)).toEqual(['Offers'])
})

it('loads once for each visit, and for another region or user', async () => {
  rows['/video-script-templates'] = [{ id: 7 }]
  const { catalog, shown } = openScreen()
  const loads = () => get.mock.calls.filter(([path]) => path === '/video-script-templates').length
  await flushPromises()
  expect(loads()).toBe(1)

  shown.value = false
  await nextTick()
  // Changed while the screen is hidden, which must not load anything until it is shown again.
  setTemplateRegion(' HK ')
  await flushPromises()
  expect(loads()).toBe(1)
  shown.value = true
  await flushPromises()
  expect(loads()).toBe(2)
  expect(get.mock.lastCall?.[1]).toMatchObject({ params: { region: 'hk', currency: 'HKD' } })

  rows['/video-script-templates'] = new Error('down')
  signIn(2)
  await flushPromises()
  // The first user's video is gone although the new load failed, because a change of user forgets
  // the rows first.
  expect([loads(), catalog.items.value.some(({ kind }) => kind === 'video')]).toEqual([3, false])
})

it('asks for a list of styles once, and again after a failure', async () => {
  rows['/ad-style-templates'] = new Error('down')
  // The second call comes before the first has failed, so both share one request.
  await Promise.allSettled([loadStyleTemplates('image'), loadStyleTemplates('image')])
  expect(get).toHaveBeenCalledTimes(1)
  rows['/ad-style-templates'] = []
  expect(await loadStyleTemplates('image')).toEqual([])
  await loadStyleTemplates('image')
  // One failed request and one that succeeded; the last call was answered from the cache, where an
  // empty list counts as an answer.
  expect(get).toHaveBeenCalledTimes(2)
  setTemplateRegion('eu')
  await loadStyleTemplates('image')
  // The region is part of the cache key, so the list kept for "auto" does not serve "eu".
  expect(get).toHaveBeenCalledTimes(3)
})
