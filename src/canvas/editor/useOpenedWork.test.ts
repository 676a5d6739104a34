import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'
import { createBlankCanvasDoc, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import type { Store } from '@/core/api/stores'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { useContextStore } from '@/core/stores/context'
import { useOpenedWork } from './useOpenedWork'

const blank = createBlankCanvasDoc('horizontal')
const doc = { ...blank, layers: [{ ...createTextLayer(blank), role: 'storeName' }] }
const creation = { schemaVersion: 2, method: 'ai' }
const records: Record<string, object> = {
  '/ads/3': {
    id: 3,
    name: 'Laid out',
    contentData: { canvasEditor: { version: 1, doc }, images: ['a', 'b'] },
  },
  '/ads/4': {
    id: 4,
    name: 'Two',
    contentData: { creation, generated: { imageUrls: ['https://a/1', 'https://a/2'] } },
  },
  '/ads/5': { id: 5, name: 'Film', contentData: { creation, generated: { videoUrls: ['https://a/1.mp4'] } } },
  '/canvas-templates/7': { id: 7, code: 'board', docJson: JSON.stringify(doc) },
  '/canvas-templates/8': { id: 8, code: 'torn', docJson: '{' },
}
beforeEach(() => {
  useContextStore().storesLoaded = true
  vi.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    const data = records[path]
    if (!data) throw new ApiError('', { code: path.startsWith('/ads') ? 500 : 404 })
    return { code: 0, message: '', data }
  })
})

async function open(address: string) {
  let work: ReturnType<typeof useOpenedWork> | undefined
  const page = { setup: () => void (work = useOpenedWork()), render: () => null }
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: page }] })
  await router.push(address)
  mount(page, { global: { plugins: [router] } })
  await flushPromises()
  if (!work) throw new Error('no page')
  return { work, router }
}

it.each([
  [
    'a work as it was laid out, whatever template is named too',
    '/?adId=3&templateId=7',
    'Laid out',
    'horizontal',
  ],
  ['a template', '/?templateId=7', 'board', 'horizontal'],
  ['a blank canvas for what names nothing', '/?adId=1.5&templateId=-3', '', 'vertical'],
])('opens %s', async (_, address, name, orientation) => {
  const { work } = await open(address)
  expect(work.opened.value?.work).toMatchObject({ workName: name, doc: { orientation } })
  expect(work.isChoosing.value).toBe(false)
})

it('makes a new work for the store of the address, and not for the app’s current one', async () => {
  const context = useContextStore()
  context.upsertStore({ id: 6, name: 'Harbour' } as Store)
  context.upsertStore({ id: 5, name: 'Nathan Road' } as Store, true)
  const { work } = await open('/?templateId=7&storeId=6')
  expect(work.opened.value?.work).toMatchObject({ storeId: 6, doc: { layers: [{ text: 'Harbour' }] } })
})

it.each([
  ['/?adId=5', 'canvasEd.unsupportedWork', false],
  ['/?adId=6', 'canvasEd.loadFailed', true],
  ['/?templateId=8', 'canvasEd.templateUnavailable', false],
  ['/?templateId=9', 'canvasEd.templateUnavailable', false],
])('says why %s does not open', async (address, problem, canRetry) => {
  const { work } = await open(address)
  expect([work.opened.value, work.problem.value, work.canRetry.value]).toEqual([null, problem, canRetry])
})

it('lets the merchant choose among several pictures, and stays with a version that was saved', async () => {
  const { work, router } = await open('/?adId=4')
  expect([work.isChoosing.value, work.pictures.value]).toEqual([true, ['https://a/1', 'https://a/2']])
  work.openPicture(1)
  expect(work.opened.value?.work.doc.layers).toMatchObject([{ src: 'https://a/2' }])
  const opened = work.opened.value
  work.savedId.value = 3
  await router.replace('/?adId=3')
  await flushPromises()
  expect(work.opened.value).toBe(opened)
})
