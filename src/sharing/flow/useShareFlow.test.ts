/*
 * Tests the share flow as a whole, from opening the sheet to the hand-off, with only its edges
 * replaced: the HTTP client, fetch, the native plugin, the platform checks and browser functions.
 * Each test adjusts the answers of the service, opens a target on the web, iOS or native path and
 * then acts as the merchant would. flushPromises lets the chained requests settle before the state
 * is examined. The expectations look at what the sheet would show and at what reached the edges.
 */
import { effectScope, type EffectScope } from 'vue'
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiClient } from '@/core/http/client'
import { ApiError } from '@/core/http/errors'
import * as clipboard from '@/core/platform/clipboard'
import * as platform from '@/core/platform/platform'
import * as plugin from '@/core/platform/sharePlugin'
import * as preload from '../files/preloadSharePicture'
import * as saving from '../files/saveFileLocally'
import type { ShareTarget } from '../target'
import { useShareFlow } from './useShareFlow'

const host = 'https://media.example.com'
const picture = { type: 'image', url: `${host}/tea.png` }
const film = { type: 'video', url: `${host}/tea.mp4`, mime: 'video/mp4', size: 9 }
/**
 * Builds the target that fits a medium of the list. Type and address are copied from it, as the
 * flow finds the medium by these two.
 */
const share = (medium: { type: string; url: string }): ShareTarget => ({
  kind: 'asset',
  adId: 5,
  mediaKind: medium.type === 'video' ? 'video' : 'image',
  mediaUrl: medium.url,
  title: 'Tea',
})
const template: ShareTarget = {
  kind: 'template',
  templateKey: 'image--a',
  orientation: 'vertical',
  title: '',
}

/**
 * Two ways to have no file: the first may pass and allows a retry, the second is final.
 */
const unavailable = { file: null, reason: 'share_unavailable' }
const unusable = { file: null, reason: 'source_unusable' }
const notFound = new ApiError('', { isTransportError: true, response: { status: 404, data: null } })

/** What the service answers, by the end of the path or the kind of a file. */
let answers: Record<string, unknown>
/**
 * Stands in for the plugin. Without further setup its functions return undefined, which the flow
 * takes as success, so tests only prepare failures and special answers.
 */
const phone = { openComposer: vi.fn(), saveToAlbum: vi.fn(), cancel: vi.fn(), addListener: vi.fn() }
const done = vi.fn()
const downloadEnded = vi.fn()
let scope: EffectScope

beforeEach(() => {
  // The mocks live as long as the module, so calls and prepared answers of one test would
  // otherwise reach the next.
  vi.resetAllMocks()
  // Built anew each time, because tests overwrite single entries.
  answers = {
    'share-items': { version: 'v1', items: [picture, film] },
    watermark: { file: { url: `${host}/marked.png` } },
    poster: { file: { url: `${host}/poster.png` } },
    'image--a': { link: `${host}/t`, poster: { url: `${host}/template.png` } },
  }
  vi.spyOn(apiClient, 'get').mockImplementation(async (path, options) => {
    // A request for a rendered file is found by its kind, such as "watermark", and others by the
    // last part of the path, such as "share-items" or the template's key "image--a".
    const answer = answers[String(options?.params?.kind ?? path.split('/').at(-1))]
    // An entry that is an Error makes the request fail, so a table row can describe a failure like
    // any other answer.
    if (answer instanceof Error) throw answer
    return { code: 0, message: '', data: answer as never }
  })
  vi.spyOn(saving, 'saveFileLocally').mockReturnValue()
  vi.stubGlobal('fetch', async (address: string, { signal }: RequestInit) => {
    signal?.addEventListener('abort', downloadEnded)
    // An address with "slow" leaves the download pending for good, and one with "lost" fails as
    // fetch does without a network.
    if (address.includes('slow')) await new Promise(() => {})
    if (address.includes('lost')) throw new TypeError()
    // The header is set empty on purpose: a Response made from text would otherwise declare
    // text/plain. The type then has to come from the extension in the address.
    return new Response('bytes', { headers: { 'Content-Type': '' } })
  })
  scope = effectScope()
})
afterEach(() => {
  // Ends the effects that the flow created, so they do not react during the next test.
  scope.stop()
  vi.unstubAllGlobals()
})

/**
 * Starts a flow on the wished path and returns it once the first loads have settled. "ios" counts
 * as a native platform too, and the second check tells it from "native".
 */
async function open(target: ShareTarget, path: 'web' | 'ios' | 'native' = 'web') {
  vi.spyOn(platform, 'isNativePlatform').mockReturnValue(path !== 'web')
  vi.spyOn(platform, 'isIOS').mockReturnValue(path === 'ios')
  vi.spyOn(plugin, 'nativeShareAvailable').mockReturnValue(true)
  vi.spyOn(plugin, 'loadNativeSharePlugin').mockReturnValue(phone)
  // Run inside the scope, so that afterEach can end what the flow sets up.
  const flow = scope.run(() => useShareFlow({ done }))
  if (!flow) throw new Error('no scope')
  flow.start(target)
  await flushPromises()
  return flow
}

// Each row gives a title, the target, the answers that differ from the usual ones, the expected
// text, and whether a retry is offered. Lasting causes, a changed ad or an unusable source, expect
// none.
it.each<[string, ShareTarget, Record<string, unknown>, string, boolean]>([
  ['a medium is no longer listed', share({ ...picture, url: '/old' }), {}, 'share.versionChanged', false],
  ['nothing is shared here', share(picture), { 'share-items': notFound }, 'share.shareUnsupported', true],
  ['the list fails', share(picture), { 'share-items': new Error() }, 'share.verifyFailed', true],
  ['no copy can be made now', share(picture), { watermark: unavailable }, 'share.copyBusy', true],
  ['no copy can ever be made', share(picture), { watermark: unusable }, 'share.sourceUnusable', false],
  ['a poster fails', share(film), { poster: new Error() }, 'share.posterFailed', true],
  ['a template’s poster fails', template, { 'image--a': new Error() }, 'share.posterFailed', true],
  [
    'a template’s poster cannot be fetched',
    template,
    { 'image--a': { poster: { url: `${host}/lost.png` } } },
    'share.prepareFailed',
    true,
  ],
])('says what is missing when %s', async (_, target, changed, key, canRetry) => {
  // Must come before open, which sends the first requests.
  Object.assign(answers, changed)
  const { blocker } = await open(target)
  expect(blocker.value).toMatchObject({ key, canRetry })
})

it('loads what failed once more, and offers it then', async () => {
  const { poster } = answers
  answers.poster = unavailable
  const { offer, blocker, retryAll } = await open(share(film))
  // The missing poster takes away the picture only; the film itself can still go to the platforms.
  expect(offer.value).toMatchObject({ platformsEnabled: true, showPicture: false })
  answers.poster = poster
  // The list is already there, so this asks for the missing poster alone and keeps the downloaded
  // film.
  retryAll()
  await flushPromises()
  expect([blocker.value, offer.value.pictureEnabled]).toEqual([null, true])
})

it('hands over the marked copy of a picture, and never the stored one', async () => {
  const { offer } = await open(share(picture))
  expect(offer.value.handoffItem?.url).toBe(`${host}/marked.png`)
  expect(offer.value.pictureItem).toMatchObject({ url: `${host}/poster.png`, caption: 'poster' })
})

it.each([
  ['web', { size: 301 * 1024 * 1024 }, ['share.videoTooLarge']],
  ['native', { mime: 'video/webm' }, ['share.videoFormatApp']],
] as const)('offers the cover of a film that cannot go itself (%s, %j)', async (path, change, notes) => {
  // Each row spoils the film in one way: 301 MiB is too much for the web, and WebM does not suit
  // the native path. The poster is a separate file and stays usable.
  answers['share-items'] = { items: [{ ...film, ...change }] }
  const flow = await open(share(film), path)
  expect(flow.notes.value).toEqual(notes)
  expect(flow.offer.value).toMatchObject({ showPlatforms: false, pictureEnabled: true })
})

it('ends a download with the sheet, and takes no late answer for the next one', async () => {
  const slow = { ...film, url: `${host}/slow.mp4` }
  answers['share-items'] = { items: [slow] }
  const { state, start, stop } = await open(share(slow))
  expect(state.mainFile?.step).toBe('loading')
  stop()
  // The address with "slow" keeps the download open, so the signal is the one thing that can end
  // it.
  expect(downloadEnded).toHaveBeenCalledOnce()
  // Two starts without a wait between them: the answer about the picture arrives when the template
  // is already open. Had it been accepted, work.step would not be "idle".
  start(share(picture))
  start(template)
  await flushPromises()
  expect(state.mainFile).toMatchObject({ url: `${host}/template.png`, step: 'ready' })
  expect(state.work.step).toBe('idle')
})

it('downloads nothing when the browser opens no window', async () => {
  const { state, choosePlatform } = await open(template)
  // A browser that blocks a window returns null from open. The flow must stop there, before it
  // saves the file.
  vi.stubGlobal('open', () => null)
  choosePlatform('x')
  expect(state.notice).toMatchObject({ key: 'share.popupBlocked', platform: 'x' })
  expect(saving.saveFileLocally).not.toHaveBeenCalled()

  const replace = vi.fn()
  // The page needs an opener that can be overwritten and a location with replace, as the flow uses
  // both.
  vi.stubGlobal('open', () => ({ opener: window, location: { replace } }))
  // No flush is needed: opening the page happens without any wait, as browsers demand.
  state.notice?.retry?.()
  expect(replace).toHaveBeenCalledWith('https://x.com/intent/post')
  expect(saving.saveFileLocally).toHaveBeenCalledOnce()
  expect(done).toHaveBeenCalledWith({ key: 'share.webHandoff', platform: 'x' })
})

it('shows a link that the clipboard refuses', async () => {
  vi.spyOn(clipboard, 'copyText').mockResolvedValue(false)
  const { state, copyLink } = await open(template)
  // The refused link is kept in manualLink, so the merchant can still copy it by hand.
  expect([await copyLink(), state.manualLink]).toEqual([false, `${host}/t`])
  expect(done).not.toHaveBeenCalled()
})

it('hands everything to the share sheet of an iPhone, once more after that was closed or failed', async () => {
  const shareFiles = vi.fn(async () => {})
  vi.stubGlobal('navigator', { share: shareFiles, canShare: () => true })
  const { state, openPicture, reopenPictureShare, backToMain, choosePlatform } = await open(template, 'ios')
  // Applies to the next call only; after it the mock succeeds again. The name of the exception
  // separates a sheet that was closed, which leaves no notice, from a real failure.
  shareFiles.mockRejectedValueOnce(new DOMException('', 'AbortError'))
  openPicture()
  await flushPromises()
  expect([state.picturePhase, state.notice]).toEqual(['aborted', null])
  reopenPictureShare()
  await flushPromises()
  expect([state.picturePhase, state.sharing]).toEqual(['handed', false])

  backToMain()
  shareFiles.mockRejectedValueOnce(new DOMException('', 'NotAllowedError'))
  choosePlatform('x')
  await flushPromises()
  expect(state.notice?.key).toBe('share.shareFailed')
  state.notice?.retry?.()
  await flushPromises()
  // The type comes from "template.png", as the response named none.
  expect(shareFiles).toHaveBeenLastCalledWith({ files: [expect.objectContaining({ type: 'image/png' })] })
  // Once, although two shares succeeded: the one from the picture pane ends in picturePhase
  // "handed" and does not finish the flow.
  expect(done).toHaveBeenCalledExactlyOnceWith({ key: 'share.handedSystem' })
})

/**
 * Imitates a rejection by the plugin, which carries its reason in code.
 */
const problem = (code: string) => Object.assign(new Error(code), { code })

// The last two columns say whether a retry and a fallback are expected. An unfamiliar code such as
// "ODD" is shown as UNKNOWN and may be tried again.
it.each([
  ['NOT_INSTALLED', 'share.errors.NOT_INSTALLED', false, true],
  ['DOWNLOAD_FAILED', 'share.errors.DOWNLOAD_FAILED', true, false],
  ['ODD', 'share.errors.UNKNOWN', true, false],
])('says what to do after %s', async (code, key, canRetry, canUseOthers) => {
  phone.openComposer.mockRejectedValueOnce(problem(code))
  const { state, choosePlatform } = await open(template, 'native')
  choosePlatform('red')
  await flushPromises()
  expect(state.notice).toMatchObject({ key, platform: 'red' })
  expect([Boolean(state.notice?.retry), Boolean(state.notice?.fallback)]).toEqual([canRetry, canUseOthers])

  // Each row has just one of the two callbacks, so one of these calls does nothing and the other
  // starts the second attempt.
  state.notice?.fallback?.()
  state.notice?.retry?.()
  await flushPromises()
  const platformNow = canUseOthers ? 'system' : 'red'
  expect(phone.openComposer).toHaveBeenLastCalledWith(expect.objectContaining({ platform: platformNow }))
  expect(done).toHaveBeenCalledOnce()
})

it('lets the merchant go on after a hand-off that was stopped or was too large', async () => {
  const { state, offer, notes, choosePlatform } = await open(share(film), 'native')
  phone.openComposer.mockRejectedValueOnce(problem('CANCELLED'))
  choosePlatform('x')
  // Pressed while the first hand-off is still busy, so it must be ignored; the single call below
  // proves it.
  choosePlatform('red')
  await flushPromises()
  expect(phone.openComposer).toHaveBeenCalledOnce()
  expect([state.notice, offer.value.platformsEnabled]).toEqual([null, true])

  // Works with the film because only a video that is too large blocks the platforms; a picture
  // would get a notice.
  phone.openComposer.mockRejectedValueOnce(problem('TOO_LARGE'))
  choosePlatform('x')
  await flushPromises()
  expect([state.notice, notes.value]).toEqual([null, ['share.videoTooLarge']])
})

it('sends nothing of an ad that has changed since the sheet opened', async () => {
  const { blocker, offer, choosePlatform } = await open(share(film), 'native')
  // Changed after opening. The film is still listed with the same address, so the new version
  // alone has to stop the hand-off.
  answers['share-items'] = { version: 'v2', items: [picture, film] }
  choosePlatform('x')
  await flushPromises()
  expect(blocker.value?.key).toBe('share.versionChanged')
  expect(offer.value.showPlatforms).toBe(false)
  expect(phone.openComposer).not.toHaveBeenCalled()
})

it('saves to the album only while the merchant waits for it', async () => {
  // Holds the end of the latest preload, so the test decides when the picture shows.
  let show = () => {}
  vi.spyOn(preload, 'preloadSharePicture').mockImplementation(
    () => new Promise((shown) => (show = () => shown(true))),
  )
  const { state, openPicture, backToMain } = await open(template, 'native')
  openPicture()
  await flushPromises()
  // The merchant leaves while the picture is still loading; showing it afterwards must no longer
  // reach the album.
  backToMain()
  show()
  await flushPromises()
  expect(phone.saveToAlbum).not.toHaveBeenCalled()

  // The second visit shows that the abandoned attempt has freed state.busy, as the saving could
  // not start otherwise.
  phone.saveToAlbum.mockResolvedValue({ duplicate: true })
  openPicture()
  await flushPromises()
  show()
  await flushPromises()
  expect(state.picturePhase).toBe('duplicate')
})
