/*
 * Drives the upload form from picking a file to the saved ad, against a small service kept in
 * memory behind the spied `post` and `get`. A save uploads the file, creates the ad and reads it
 * back, and each test puts failures into that path through queues of outcomes. Forms opened within
 * a test share one stored draft, so opening a second one stands for a reloaded page.
 */
import { effectScope, nextTick } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { findNewerWork } from '@/ads/newer/newerWork'
import { askInSheet } from '@/ui/sheets/askInSheet'
import type { Store } from '@/core/api/stores'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import { inspectUploadMedia } from './pickedMedia'
import { unfinishedUpload, uploadDraft } from './uploadDraft'
import { useUploadWork } from './useUploadWork'

vi.mock('@/ads/newer/newerWork')
vi.mock('@/ui/sheets/askInSheet')
// The rest of the module stays real, because `fileBaseName` from it gives a work its name. The
// inspection is replaced, so the one-letter test files count as pictures.
vi.mock('./pickedMedia', async (load) => ({ ...(await load<object>()), inspectUploadMedia: vi.fn() }))

const media = { kind: 'image' as const, url: 'blob:1', width: 1080, height: 1920, duration: 0 }
const photo = (name: string) => new File(['x'], name)
const envelope = (data: unknown) => ({ code: 0, message: '', data }) as never
const noAnswer = new ApiError('Network Error', { isTransportError: true })
const refusal = new ApiError('This name is taken。', { code: 409 })
const gone = new ApiError('Not found', { code: 404 })

/** The service keeps an ad for each request that it hears, and answers with these outcomes first. */
let uploads: unknown[]
/**
 * Each request takes the next outcome from its queue. An empty queue gives undefined, which means
 * success.
 */
let creations: unknown[]
let sent: Record<string, unknown>[]
let kept: { id: number }[]
beforeEach(() => {
  uploads = []
  creations = []
  sent = []
  kept = []
  useContextStore().upsertStore({ id: 4, name: 'Nathan Road' } as Store, true)
  vi.mocked(inspectUploadMedia).mockImplementation(async (file) => ({ media, file }))
  vi.spyOn(apiClient, 'post').mockImplementation(async (path, body) => {
    const outcome = (path === '/ads' ? creations : uploads).shift()
    if (path !== '/ads') {
      if (outcome) throw outcome
      return envelope({ url: 'https://media.example/1.jpg' })
    }
    const ad = body as Record<string, unknown>
    sent.push(ad)
    // A refused ad is thrown before it is kept. Any other failure is thrown after the push below,
    // so the ad exists although its answer is lost, and a second request would make a duplicate.
    // The first ad kept gets id 70.
    if (outcome === refusal || outcome === gone) throw outcome
    kept.push({ id: 70 + kept.length, ...ad })
    if (outcome) throw outcome
    return envelope(kept.at(-1))
  })
  // The list ignores its search parameters, so a test that cares about the store filter has to
  // look at the call itself.
  vi.spyOn(apiClient, 'get').mockImplementation(async (path) =>
    envelope(path === '/ads' ? { list: kept } : kept.find(({ id }) => path === `/ads/${id}`)),
  )
})

afterEach(() => vi.useRealTimers())

const openNewer = vi.fn()
/**
 * The composable sets up watchers and a dispose hook, so it runs inside an effect scope as it
 * would in a component.
 */
function open() {
  const work = effectScope().run(() => useUploadWork(uploadDraft(7, 'draft'), 0, openNewer))
  if (!work) throw new Error('no scope')
  return work
}

// The first save fails at the upload. No ad was asked for by then, so the form stays unlocked.
it('makes one ad of a picture, whatever gets lost on the way', async () => {
  vi.useFakeTimers()
  uploads = [noAnswer]
  creations = [noAnswer]
  const work = open()
  await work.pick(photo('Tea time.jpg'))
  await work.save()
  expect([work.saving.problem.value, work.saving.isLocked.value]).toEqual([
    t('creatorFlow.uploadSaveFailed'),
    false,
  ])
  // Now the upload succeeds and ad 70 is kept, but its answer is lost and the search for it fails
  // as well. Whether the ad exists is unclear, so the form locks: a changed work could become a
  // second ad.
  vi.mocked(apiClient.get).mockRejectedValueOnce(noAnswer)
  await work.save()
  expect([work.saving.isSaved.value, work.saving.isLocked.value]).toEqual([false, true])

  const reloaded = open()
  expect([reloaded.details.name.value, reloaded.saving.problem.value]).toEqual([
    'Tea time',
    t('creatorFlow.uploadSaveFailed'),
  ])
  // No file is picked here: the name and the uploaded picture come from the draft. The search
  // finds ad 70 by its media address, so `sent` stays at one request.
  const saving = reloaded.save()
  await vi.advanceTimersByTimeAsync(5000)
  await saving
  expect([reloaded.saving.isSaved.value, reloaded.saving.adId.value, sent.length]).toEqual([true, 70, 1])
  expect(sent[0]).toMatchObject({
    storeId: 4,
    aspectRatio: '1080:1920',
    coverUrl: 'https://media.example/1.jpg',
  })
  expect(open().picked.media.value).toBeNull()
})

// A refusal settles that no ad was made, so the form stays open for changes and can show the
// reason. The closing "。" is cut off because the reason goes into a sentence of the catalog.
it('repeats why the service refused a work, and asks anew for the one that was put right', async () => {
  creations = [refusal]
  const work = open()
  await work.pick(photo('Tea.jpg'))
  await work.save()
  expect(work.saving.problem.value).toBe(
    t('creatorFlow.uploadSaveFailedReason', { reason: 'This name is taken' }),
  )
  work.details.name.value = ' Iced tea '
  await work.save()
  expect(work.saving.isSaved.value).toBe(true)
  expect(sent.map(({ name }) => name)).toEqual(['Tea', 'Iced tea'])
})

it('names a store that a colleague has deleted, and saves the work in another', async () => {
  const work = open()
  await work.pick(photo('Tea.jpg'))
  // The 404 makes the form load the stores again, and the next `get` answers with store 5 alone.
  // Store 4 is then no longer a valid choice, so saving is blocked until another is chosen.
  creations = [gone]
  const others = { list: [{ id: 5, name: 'Tseung Kwan O' }], total: 1 }
  vi.mocked(apiClient.get).mockResolvedValueOnce(envelope(others))
  await work.save()
  expect([work.saving.problem.value, work.saving.canSave.value]).toEqual([t('prod.storeUnavailable'), false])
  work.details.storeId.value = 5
  await work.save()
  expect([work.saving.isSaved.value, sent.at(-1)?.storeId]).toEqual([true, 5])
})

// The upload is held open until `arrive` is called, so the question about leaving comes up while
// the save is still under way. It must come after `save`, which resets any earlier answer when it
// starts.
it.each([
  ['stops', true, 0],
  ['goes on', false, 1],
])('asks for no ad while the merchant thinks about leaving, and then %s', async (_, gives, ads) => {
  let arrive = () => {}
  vi.mocked(apiClient.post).mockImplementationOnce(async () => {
    await new Promise<void>((arrived) => (arrive = arrived))
    return envelope({ url: 'https://media.example/1.jpg' })
  })
  const work = open()
  await work.pick(photo('Tea.jpg'))
  const saving = work.save()
  let answer = (_gives: boolean) => {}
  const leaving = work.giveUp(() => new Promise((answered) => (answer = answered)))
  arrive()
  // Lets all settled promises run, so that the save gets past the upload and stops at the
  // unanswered question.
  await new Promise((later) => setTimeout(later))
  expect(sent).toEqual([])
  answer(gives)
  await saving
  expect([await leaving, sent.length, work.saving.isBusy.value]).toEqual([gives, ads, false])
  expect(unfinishedUpload(7, 0)).toBeUndefined()
})

it('brings a typed name back with the next upload, and the picture once it is uploaded', async () => {
  creations = [refusal]
  const work = open()
  await work.pick(photo('Tea.jpg'))
  await nextTick()
  // A name filled in from the file does not count as typed, and a picture with a local address
  // could not be shown after a reload, so there is nothing worth a draft yet.
  expect(unfinishedUpload(7, 0)).toBeUndefined()
  work.details.name.value = 'Iced tea'
  await nextTick()
  expect(unfinishedUpload(7, 0)).toMatchObject({ draftId: 'draft', name: 'Iced tea', storeId: 4 })
  expect(open().picked.media.value).toBeNull()
  // The ad is refused, but the picture was uploaded before that and can now be kept in the draft.
  await work.save()
  expect(open().picked.media.value?.url).toBe('https://media.example/1.jpg')
})

it('only reads again what stands otherwise than it was sent', async () => {
  const work = open()
  await work.pick(photo('Tea.jpg'))
  // The ad is created, but it reads back as "tea" instead of "Tea", so it does not count as saved.
  // Its id is known by then, so the second save skips the creation and reads once more: one ad
  // sent, two reads.
  const get = vi.mocked(apiClient.get).mockResolvedValueOnce(envelope({ id: 70, name: 'tea' }))
  await work.save()
  expect([work.saving.isSaved.value, work.saving.problem.value]).toEqual([
    false,
    t('creatorFlow.uploadSaveFailed'),
  ])
  await work.save()
  expect([work.saving.isSaved.value, sent.length, get.mock.calls.length]).toEqual([true, 1, 2])
})

// "Tea" is still the filled-in name when Lunch.jpg is picked, so it gives way. "Our own" differs
// from the last filled-in name and stays.
it('names a work after its file until the merchant does', async () => {
  const work = open()
  const names: string[] = []
  for (const file of ['Tea.jpg', 'Lunch.jpg', 'Dinner.jpg']) {
    if (file === 'Dinner.jpg') work.details.name.value = 'Our own'
    await work.pick(photo(file))
    names.push(work.details.name.value)
  }
  expect(names).toEqual(['Tea', 'Lunch', 'Our own'])
})

it('saves a new picture as the next version of an upload', async () => {
  const work = open()
  const creationUpload = { version: 2, media, parentAdId: 2, revision: 3 }
  expect(work.replace({ id: 9, name: 'Tea', adType: 'classic' })).toBe(false)
  // The new version names work 9 itself as its parent, not that work's own parent 2, and counts on
  // from revision 3 to 4.
  expect(work.replace({ id: 9, name: 'Tea', adType: 'upload', contentData: { creationUpload } })).toBe(true)
  await work.pick(photo('IMG_1.jpg'))
  await work.save()
  expect(sent[0]).toMatchObject({
    name: 'Tea',
    contentData: { creationUpload: { parentAdId: 9, revision: 4 } },
  })
})

it('leaves a work without a store in none, and finds it there after a lost answer', async () => {
  creations = [noAnswer]
  const work = open()
  work.replace({ id: 9, name: 'Tea', adType: 'upload', storeId: 0 })
  await work.pick(photo('IMG_1.jpg'))
  await work.save()
  expect([work.saving.isSaved.value, sent[0]?.storeId]).toEqual([true, 0])
  const [search] = vi.mocked(apiClient.get).mock.calls.filter(([path]) => path === '/ads')
  // Store 0 is left out of the search instead of being sent as a filter. A version may be saved
  // without a store, which a first upload may not.
  expect(search?.[1]?.params?.storeId).toBeUndefined()
})

const newer = { id: 12, name: 'Tea', adType: 'upload' }

it('asks once whether to follow a version that somebody has saved meanwhile, and not when it only repeats', async () => {
  // Version 12 is reported as newer until the form knows of it. The first question is closed
  // without a decision, so nothing is sent; the later answer is to go on with one's own.
  vi.mocked(findNewerWork).mockImplementation(async (_, known) => (known === newer.id ? null : newer))
  vi.mocked(askInSheet).mockResolvedValueOnce(undefined).mockResolvedValue('own')
  creations = [refusal, noAnswer]
  const work = open()
  work.replace({ id: 9, name: 'Tea', adType: 'upload' })
  await work.pick(photo('IMG_1.jpg'))
  await work.save()
  expect([sent.length, work.saving.isBusy.value]).toEqual([0, false])
  // The refused try asks the second time. From then on version 12 is known, so the count of
  // questions stays at two.
  for (const _try of ['refused', 'lost', 'answered']) await work.save()
  expect([work.saving.isSaved.value, vi.mocked(askInSheet).mock.calls.length]).toEqual([true, 2])
})

it('keeps the picture when the merchant goes on with the newer version', async () => {
  vi.mocked(findNewerWork).mockResolvedValue(newer)
  vi.mocked(askInSheet).mockResolvedValue('newer')
  const work = open()
  work.replace({ id: 9, name: 'Tea', adType: 'upload' })
  await work.pick(photo('IMG_1.jpg'))
  await work.save()
  expect(openNewer).toHaveBeenCalledWith(newer)
  expect(sent).toEqual([])
  // The name is still that of the replaced work and would not be kept for its own sake. The draft
  // exists because the picture was uploaded before the question came up.
  expect(unfinishedUpload(7, 9)).toMatchObject({ draftId: 'draft' })
})
