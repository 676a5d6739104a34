/*
 * Opens the composable through a real router at different addresses and checks which work, problem
 * or unfinished drawing comes of each. The mocked client answers from a table of paths, and
 * drawings are written to the signed-in user's records before the page opens, since they are
 * looked up during loading. The last two tests also follow what happens when the address changes
 * under an open page.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, it, vi } from 'vitest'
import { createMemoryHistory, createRouter, RouterView } from 'vue-router'
import { createBlankCanvasDoc, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import type { Store } from '@/core/api/stores'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { useContextStore } from '@/core/stores/context'
import { signInAs } from '@/core/stores/signInAs'
import { drawingRecord } from './keptDrawing'
import { useOpenedWork } from './useOpenedWork'

const blank = createBlankCanvasDoc('horizontal')
const doc = { ...blank, layers: [{ ...createTextLayer(blank), role: 'storeName' as const }] }
const creation = { schemaVersion: 2, method: 'ai' }
const newest = {
  id: 12,
  name: 'Newest',
  versionCount: 2,
  coverUrl: 'https://a/12',
  contentData: { canvasEditor: { version: 1, doc } },
}
/**
 * Keyed by the exact path that is asked for; a path that is absent here fails. Ads 3, 12 and 14
 * share one drawing, so they differ for the tests only in their ids, names and versions.
 */
const records: Record<string, object> = {
  '/ads/3': {
    id: 3,
    name: 'Laid out',
    versionCount: 1,
    contentData: { canvasEditor: { version: 1, doc }, images: ['a', 'b'] },
  },
  '/ads/12': newest,
  // Of the very last one, only the brief has been changed.
  '/ads/3/versions': { list: [{ id: 13 }, newest, { id: 3 }], latestId: 13 },
  '/ads/12/versions': { list: [newest, { id: 3 }], latestId: 12 },
  '/ads/14': { ...newest, id: 14 },
  '/ads/14/versions': { list: [{ id: 15 }, { id: 14 }], latestId: 15 },
  '/ads/4': {
    id: 4,
    name: 'Two',
    contentData: { creation, generated: { imageUrls: ['https://a/1', 'https://a/2'] } },
  },
  '/ads/5': { id: 5, name: 'Film', contentData: { creation, generated: { videoUrls: ['https://a/1.mp4'] } } },
  '/canvas-templates/7': { id: 7, code: 'board', docJson: JSON.stringify(doc) },
  '/canvas-templates/10': { id: 10, code: 'other', docJson: JSON.stringify(doc) },
  '/canvas-templates/8': { id: 8, code: 'torn', docJson: '{' },
}
beforeEach(() => {
  useContextStore().storesLoaded = true
  vi.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    const data = records[path]
    // Ads fail with 500 and everything else with 404, because only a 404 counts as gone and takes
    // away the chance to retry.
    if (!data) throw new ApiError('', { code: path.startsWith('/ads') ? 500 : 404 })
    return { code: 0, message: '', data }
  })
})

/**
 * The address is set before mounting, so that the load which starts in setup already reads the
 * right query. The composable needs a component inside the router for its route.
 */
async function open(address: string) {
  let work: ReturnType<typeof useOpenedWork> | undefined
  const page = { setup: () => void (work = useOpenedWork()), render: () => null }
  const router = createRouter({ history: createMemoryHistory(), routes: [{ path: '/', component: page }] })
  await router.push(address)
  mount(RouterView, { global: { plugins: [router] } })
  await flushPromises()
  if (!work) throw new Error('no page')
  return { work, router }
}

// An ad in the address sets the template's id to 0, so template 7 is not even asked for in the
// first case. In the last, 1.5 and -3 are not plain digits, both ids become 0 and a blank canvas
// opens.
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

// Store 5 is the current one, yet the address names 6, which is looked up in the list first. The
// layer with the role storeName shows which of the two was used.
it('makes a new work for the store of the address, and not for the app’s current one', async () => {
  const context = useContextStore()
  context.upsertStore({ id: 6, name: 'Harbour' } as Store)
  context.upsertStore({ id: 5, name: 'Nathan Road' } as Store, true)
  const { work } = await open('/?templateId=7&storeId=6')
  expect(work.opened.value?.work).toMatchObject({ storeId: 6, doc: { layers: [{ text: 'Harbour' }] } })
})

// Ad 5 has just a film and template 8 has torn JSON: both are read but give no work. Ad 6 and
// template 9 are absent from the table, with 500 and 404, so only ad 6 can be tried again.
it.each([
  ['/?adId=5', 'canvasEd.unsupportedWork', false],
  ['/?adId=6', 'canvasEd.loadFailed', true],
  ['/?templateId=8', 'canvasEd.templateUnavailable', false],
  ['/?templateId=9', 'canvasEd.templateUnavailable', false],
])('says why %s does not open', async (address, problem, canRetry) => {
  const { work } = await open(address)
  expect([work.opened.value, work.problem.value, work.canRetry.value]).toEqual([null, problem, canRetry])
})

/**
 * Differs from the saved document in its background alone, which is enough for it to count as
 * unsaved.
 */
const drawn = { ...doc, background: '#0f172a' }
const drawing = { adId: 0, templateId: 7, versionCount: 0, doc: drawn, name: '', storeId: 5 }

// Template drawings are matched by template and store, those on an ad by its versions. The last
// case has the very document that ad 3 holds, so nothing in it is unsaved and its record is
// removed.
it.each([
  ['goes on with what was drawn', '/?templateId=7', drawing, 'opens'],
  ['goes on with it for its store', '/?templateId=7&storeId=5', drawing, 'opens'],
  ['offers it to whoever comes for another store', '/?templateId=7&storeId=6', drawing, 'is offered'],
  ['leaves it to its template', '/?templateId=10', drawing, 'is left alone'],
  ['goes on with an ad', '/?adId=3', { ...drawing, adId: 3, versionCount: 1 }, 'opens'],
  ['goes on with an ad of which only the brief is newer', '/?adId=14', { ...drawing, adId: 14 }, 'opens'],
  ['offers what was drawn on an earlier version', '/?adId=12', { ...drawing, adId: 3 }, 'is offered'],
  [
    'forgets what was saved all the same',
    '/?adId=3',
    { ...drawing, adId: 3, versionCount: 1, doc },
    'is gone',
  ],
])('%s', async (_, address, kept, outcome) => {
  signInAs(9)
  const record = drawingRecord(9, 'd1')
  record.write(kept)
  const { opened } = (await open(address)).work
  const { unfinished, drawingId } = opened.value ?? {}
  const isLeft = record.read() ? 'is left alone' : 'is gone'
  // A drawing that opens by itself lends its id to the opened work; one that is merely offered
  // leaves the work with a new id. With nothing unfinished, the record tells whether the drawing
  // was passed over or removed.
  expect(unfinished ? (drawingId === 'd1' ? 'opens' : 'is offered') : isLeft).toBe(outcome)
})

// Loading ad 3 finds 12 as the newer drawing, not 13, and rewrites just the adId of the query. The
// changed address starts a second load, hence the wait.
it('opens the version that was saved elsewhere since the merchant drew, and offers the drawing there', async () => {
  signInAs(9)
  drawingRecord(9, 'd1').write({ ...drawing, adId: 3 })
  const { work, router } = await open('/?adId=3&flow=lunch')
  await vi.waitFor(() => expect(work.opened.value?.work.parentAdId).toBe(12))
  expect(router.currentRoute.value.fullPath).toBe('/?adId=12&flow=lunch')
  expect(work.opened.value?.unfinished?.doc).toEqual(drawn)
})

it('lets the merchant choose among several pictures, and stays with a version that was saved', async () => {
  const { work, router } = await open('/?adId=4')
  expect([work.isChoosing.value, work.pictures.value]).toEqual([true, ['https://a/1', 'https://a/2']])
  work.openPicture(1)
  expect(work.opened.value?.work.doc.layers).toMatchObject([{ src: 'https://a/2' }])
  const opened = work.opened.value
  // Has to be set before the address changes: the watcher skips loading only for an ad id equal to
  // this one. Otherwise the open work would be replaced by a freshly loaded one.
  work.savedId.value = 3
  await router.replace('/?adId=3')
  await flushPromises()
  expect(work.opened.value).toBe(opened)
})
