/*
 * Saves through the real composable against a small service held in memory, and counts the ads
 * that come of it when answers are lost, refused or overtaken by somebody else's version. The
 * mocked post and get take their failures from queues that a test fills beforehand, and put new
 * ads into kept. Tests then compare the ids, parents and revisions there, and the number of
 * uploaded pictures. Opening a second page within a test finds the pending save that the first one
 * left, as after a reload.
 */
import { effectScope } from 'vue'
import { showToast } from 'vant'
import { beforeEach, expect, it, vi } from 'vitest'
import { createArtworkDoc, createBlankCanvasDoc } from '@/ads/canvas/newCanvasDoc'
import type { Ad } from '@/core/api/adRecord'
import type { Store } from '@/core/api/stores'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { newRequestId } from '@/core/requestId'
import { useContextStore } from '@/core/stores/context'
import { blankWork } from './openedWork'
import { pendingSave } from './pendingSave'
import { useCanvas } from './useCanvas'
import { useSaving } from './useSaving'
import { useWorkDetails } from './useWorkDetails'

vi.mock('vant', async (load) => ({ ...(await load<object>()), showToast: vi.fn() }))

const envelope = (data: unknown) => ({ code: 0, message: '', data }) as never
/**
 * Leaves open whether the ad was made, unlike the two below, which are definite answers.
 */
const noAnswer = new ApiError('Network Error', { isTransportError: true })
const refusal = new ApiError('No such store.', { code: 400 })
const gone = new ApiError('', { code: 404 })

interface KeptAd {
  id: number
  requestId: string
  parentAdId?: number
  coverUrl: string
  contentData: { creationUpload: { revision: number } }
}

/** The service keeps one ad for each request. What it answers first can be set. */
let stores: Store[]
let kept: KeptAd[]
/** What somebody else has saved. */
let newer: Ad[]
/**
 * One entry is taken for each request to make an ad, and an empty queue means success.
 */
let creations: unknown[]
let readings: unknown[]
let pictures: number
beforeEach(() => {
  kept = []
  newer = []
  creations = []
  readings = []
  pictures = 0
  vi.mocked(showToast).mockClear()
  const context = useContextStore()
  stores = [{ id: 5, name: 'Nathan Road' } as Store, { id: 6, name: 'Harbour' } as Store]
  // Store 5 becomes the current one, so a test that expects storeId 0 also shows that it was not
  // filled in.
  for (const store of stores) context.upsertStore(store, store.id === 5)
  vi.spyOn(apiClient, 'post').mockImplementation(async (path, body) => {
    if (path !== '/ads') return envelope({ url: `https://media.example/${++pictures}.png` })
    const failure = creations.shift()
    // A refusal or a 404 is thrown before anything is kept. A lost answer is thrown further down,
    // after the ad was stored, so the service then has an ad that the page knows nothing of.
    if (failure === refusal || failure === gone) throw failure
    const sent = body as KeptAd
    // A request id that was seen before gives back its first ad, so sending again with the same id
    // makes no second one.
    let ad = kept.find(({ requestId }) => requestId === sent.requestId)
    // Ids count up from 70, so 70 and 71 in the expectations are the first and second ad that a
    // test has made.
    if (!ad) kept.push((ad = { ...sent, id: 70 + kept.length }))
    if (failure) throw failure
    return envelope(ad)
  })
  vi.spyOn(apiClient, 'get').mockImplementation(async (path) => {
    if (path === '/ads') return envelope({ list: kept })
    // Newest first, with the ads of somebody else among the page's own, whichever ad is asked
    // about.
    if (path.endsWith('/versions')) return envelope({ list: [...newer, ...kept].sort((a, b) => b.id - a.id) })
    if (path === '/stores') return envelope({ list: stores, total: stores.length })
    const failure = readings.shift()
    if (failure) throw failure
    return envelope(kept.find(({ id }) => path === `/ads/${id}`))
  })
})

const openNewer = vi.fn()
/**
 * Every call has a new drawing id unless one is given, while the pending save is found by user 7
 * and the parent ad. Two calls for the same parent therefore share it.
 */
function open(work = blankWork(), drawingId = newRequestId()) {
  const page = effectScope().run(() => {
    const canvas = useCanvas(work.doc)
    canvas.controller.value = {
      // Reads the document at the time of saving, so a test draws by assigning canvas.doc.value.
      getDoc: () => canvas.doc.value,
      exportPng: async () => ({ blob: new Blob(['png']) }),
      markSaved() {},
    } as never
    const details = useWorkDetails(work)
    const { save } = useSaving(
      { work, drawingId },
      canvas,
      details,
      pendingSave(7, { adId: work.parentAdId, templateId: 0 }),
      openNewer,
    )
    return { canvas, details, save }
  })
  if (!page) throw new Error('no scope')
  return page
}

const versions = () =>
  kept.map(({ id, parentAdId, contentData }) => [id, parentAdId, contentData.creationUpload.revision])

// In both cases the service has kept ad 70 although save() gives 0. The second page, with the same
// blank work, gets that ad back and uploads no second picture.
it.each([
  ['the answer was lost', () => (creations = [noAnswer])],
  ['the new ad could not be read', () => (readings = [noAnswer])],
])('makes one version of what is saved again after %s', async (_, fail) => {
  fail()
  expect(await open().save()).toBe(0)
  expect(showToast).toHaveBeenLastCalledWith(t('common.unconfirmed'))
  // As after a reload.
  expect(await open().save()).toBe(70)
  expect(showToast).toHaveBeenLastCalledWith(t('canvasEd.saved'))
  expect([versions(), pictures]).toEqual([[[70, undefined, 1]], 1])
})

// The drawing id is the same on both pages, which ties the changed document to the unanswered
// save. It becomes 71, a child of 70 with revision 2, and not an unrelated ad.
it.each([
  ['at once', false],
  ['after the drawing was opened again', true],
])('follows a version whose answer was lost, when more is changed %s', async (_, isOpenedAgain) => {
  creations = [noAnswer]
  const page = open(blankWork(), 'drawing')
  await page.save()
  const { canvas, save } = isOpenedAgain ? open(blankWork(), 'drawing') : page
  canvas.doc.value = createBlankCanvasDoc('vertical', '#0f172a')
  expect(await save()).toBe(71)
  expect(versions()).toEqual([
    [70, undefined, 1],
    [71, 70, 2],
  ])
})

async function choose(words: string): Promise<void> {
  // The dialog appears only after the newer versions have been asked for, so the button is looked
  // for until it is there.
  const find = () => [...document.querySelectorAll('button')].find((one) => one.textContent?.trim() === words)
  ;(await vi.waitUntil(find)).click()
}

it('asks before it follows an old version, and about each newer one only once', async () => {
  const madeElsewhere = (id: number, versionNo: number): Ad => ({
    id,
    versionNo,
    name: '',
    coverUrl: 'a.png',
  })
  newer = [madeElsewhere(41, 4)]
  // The refusal makes the first save fail after the question was answered. The second then
  // succeeds without a dialog, which shows that the answer about 41 is remembered.
  creations = [refusal]
  const { details, save } = open({ ...blankWork(), parentAdId: 40, revision: 3 })
  const refused = save()
  await choose('Keep the earlier one')
  expect([await refused, await save()]).toEqual([0, 70])

  // 75 is newer than the 70 just saved, so there is a new question, and the new name gives the
  // page something to save. Choosing the other version ends the save with 0 and keeps no further
  // ad.
  newer.push(madeElsewhere(75, 6))
  details.name.value = 'Lunch'
  const given = save()
  await choose('Use version 6')
  expect(await given).toBe(0)
  expect(openNewer).toHaveBeenCalledWith(newer[1])
  expect(versions()).toEqual([[70, 40, 3]])
})

// Another drawing id and another name set this work apart from the unanswered one. It gets a
// request of its own and has no parent, though the pending save is found under the same key.
it('begins another ad on a page that is opened anew, though an earlier one had no answer', async () => {
  creations = [noAnswer]
  await open().save()
  expect(await open({ ...blankWork(), workName: 'Lunch' }).save()).toBe(71)
  expect(versions()).toEqual([
    [70, undefined, 1],
    [71, undefined, 1],
  ])
})

// The 404 costs one save. After it the parent is dropped, so the next begins at revision 1, with a
// store and without one.
it.each([0, 5])(
  'begins a new ad when the one that was opened in store %i has been deleted meanwhile',
  async (storeId) => {
    creations = [gone]
    const { save } = open({ ...blankWork(), sourceAdId: 40, parentAdId: 40, revision: 3, storeId })
    expect([await save(), await save()]).toEqual([0, 70])
    expect(versions()).toEqual([[70, undefined, 1]])
  },
)

// The same 404 as for a deleted ad, but here the list of stores no longer has 6. The store is
// cleared to 0, although 5 is the current one, and saving works again once the merchant chooses.
it('tells of a store that has been deleted meanwhile, and puts no other one in its place', async () => {
  creations = [gone]
  const { details, save } = open({ ...blankWork(), parentAdId: 40, revision: 3, storeId: 6 })
  stores = stores.filter(({ id }) => id !== 6)
  expect(await save()).toBe(0)
  expect(showToast).toHaveBeenLastCalledWith(t('prod.storeUnavailable'))
  expect(details.storeId.value).toBe(0)
  details.chooseStore(5)
  expect(await save()).toBe(70)
})

// Here the first attempt has a definite end, so the next one is a new request with a picture of
// its own, two in all. A refusal kept nothing and the retry gets 70; an ad that is gone when it is
// read has used up 70, so the retry gets 71.
it.each([
  ['refused', 'No such store.', () => (creations = [refusal]), [[70, undefined, 1]]],
  [
    'deleted at once',
    t('canvasEd.saveFailed'),
    () => (readings = [gone]),
    [
      [70, undefined, 1],
      [71, undefined, 1],
    ],
  ],
])('sends anew what was %s, and says why', async (_, told, fail, made) => {
  fail()
  const { save } = open()
  expect(await save()).toBe(0)
  expect(showToast).toHaveBeenLastCalledWith(told)
  expect(await save()).toBe(made.length + 69)
  expect([versions(), pictures]).toEqual([made, 2])
})

// An ad in another store cannot continue ad 40, so the first save has no parent and starts at
// revision 1. The second has the new ad 70 as its parent, which shows that the page took over the
// saved copy.
it('begins anew in another store, and goes on from there', async () => {
  const { details, canvas, save } = open({ ...blankWork(), parentAdId: 40, revision: 3, storeId: 5 })
  details.chooseStore(6)
  expect(details.isChanged.value).toBe(true)
  await save()
  expect(showToast).toHaveBeenLastCalledWith(t('canvasEd.savedCopy'))
  expect(details.isChanged.value).toBe(false)
  canvas.doc.value = createBlankCanvasDoc('vertical', '#0f172a')
  await save()
  expect(versions()).toEqual([
    [70, undefined, 1],
    [71, 70, 2],
  ])
})

// A turned canvas loses its parent and has its new format added to the name. A picture out of
// several has a source ad but no parent to begin with, and keeps its name.
it.each([
  ['turned', { parentAdId: 40, revision: 3 }, 'horizontal', 'Lunch · 16:9'],
  ['one of several pictures', {}, 'vertical', 'Lunch'],
] as const)(
  'makes an ad of its own of what was %s, also without a store',
  async (_, lineage, orientation, name) => {
    const { canvas, details, save } = open({ ...blankWork(), ...lineage, sourceAdId: 40, workName: 'Lunch' })
    canvas.doc.value = createBlankCanvasDoc(orientation)
    await save()
    expect(showToast).toHaveBeenLastCalledWith(t('canvasEd.savedNew'))
    expect(kept).toMatchObject([{ name, storeId: 0 }])
    expect(details.storeId.value).toBe(0)
    expect(versions()).toEqual([[70, undefined, 1]])
  },
)

it('saves who was faster than the canvas as soon as that is drawn', async () => {
  const { canvas, save } = open()
  const { controller } = canvas
  const drawn = controller.value
  // Takes the canvas away before save() is called and gives it back afterwards, so the save can
  // finish only by waiting for the controller.
  controller.value = undefined
  const saved = save()
  controller.value = drawn
  expect(await saved).toBe(70)
})

it('keeps no work with a picture that only this phone has', async () => {
  const { save } = open({ ...blankWork(), doc: createArtworkDoc({ src: 'blob:picture' }) })
  expect(await save()).toBe(0)
  expect(showToast).toHaveBeenCalledWith(t('canvasEd.uploadFailed'))
  // The save stops at the layer's local source, before even the cover is uploaded.
  expect(pictures).toBe(0)
})
