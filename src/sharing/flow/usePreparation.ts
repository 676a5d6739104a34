/*
 * Fills the share state in stages: first the template's poster or the ad's list of media, then the
 * rendered copies, then the downloads for paths on which the app needs the files itself. Each
 * stage writes its result to the state, and the next reads from it or from the offer computed from
 * it. All requests of one opening share the question isOpen, which they take before waiting and
 * ask before they write an answer to the shared state. load renews that question and end makes it
 * outdated.
 */
import type { ComputedRef } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { currentLocale } from '@/core/messages/catalog'
import {
  classifyShareError,
  getShareFile,
  getShareItems,
  getTemplateSharePoster,
  posterErrorReason,
} from '../api'
import { downloadShareFile, ShareTooLargeError } from '../files/downloadShareFile'
import { pathSupports, SHARE_VIDEO_MAX_BYTES, videoBlockReason } from '../paths'
import { sharedWork } from '../target'
import type { ShareableFile, ShareOffer } from './offer'
import type { DownloadSlot, ShareState } from './state'

/**
 * Loads what the service lets out and, where the app hands files on itself, fetches them before anybody presses a tile:
 * a browser opens windows and share sheets only within the press.
 */
export function usePreparation(state: ShareState, offer: ComputedRef<ShareOffer>) {
  const begin = latestWins()
  // Replaced by each load. Async functions copy it before they wait, since reading it afterwards
  // would give them the question of a newer opening.
  let isOpen = begin()
  let downloads = new AbortController()

  function load(): void {
    isOpen = begin()
    // An aborted controller stays aborted, so each opening needs a new one.
    downloads = new AbortController()
    if (state.target?.kind === 'template') void loadPoster()
    else void loadWork()
  }

  function end(): void {
    // Starts a run that nobody uses, which makes the answers still under way count as late.
    begin()
    downloads.abort()
  }

  async function loadPoster(): Promise<void> {
    const { target } = state
    if (target?.kind !== 'template') return
    const isCurrent = isOpen
    state.poster = { step: 'loading', data: null, failure: '' }
    try {
      const data = await getTemplateSharePoster(target, currentLocale())
      if (!isCurrent()) return
      state.poster = { step: 'ready', data, failure: '' }
    } catch (error) {
      if (isCurrent()) state.poster = { step: 'failed', data: null, failure: posterErrorReason(error) }
      return
    }
    // Has to follow the assignment of state.poster, because the offer takes the file to download
    // from there.
    prepareDownloads()
  }

  async function loadWork(): Promise<void> {
    const target = sharedWork(state.target)
    if (!target) return
    const isCurrent = isOpen
    const { work } = state
    Object.assign(work, { step: 'loading', failure: '' })
    try {
      const { version, attribution, items } = await getShareItems(target.adId)
      if (!isCurrent()) return
      // Both type and address must match what the merchant opened. If the medium was replaced,
      // nothing is found, and the sheet reports a change instead of sharing something else.
      const item = items.find(({ type, url }) => type === target.mediaKind && url === target.mediaUrl)
      if (!item) {
        Object.assign(work, { step: 'failed', failure: 'changed' })
        return
      }
      Object.assign(work, { step: 'ready', version, attribution, item })
      // The list was loaded just now, which is enough for the web and iOS. On the native path
      // "idle" leaves the check to the moment of the action.
      state.verify = state.path === 'native' ? 'idle' : 'ok'
      state.videoBlocked = item.type === 'video' ? videoBlockReason(item, state.path) : ''
    } catch (error) {
      if (!isCurrent()) return
      const reason = classifyShareError(error)
      const failure = reason === 'version_changed' ? 'changed' : reason || 'failed'
      Object.assign(work, { step: 'failed', failure })
      return
    }
    prepareFiles()
  }

  function prepareFiles(): void {
    // Tells what is worth asking for: a copy not yet requested, or one that failed for a passing
    // reason. "source_unusable" and "changed" are left alone, and so is a copy that is loading or
    // ready.
    const isMissing = (name: 'copy' | 'workPoster') => {
      const { step, failure } = state[name]
      return step === 'idle' || failure === 'share_unavailable' || failure === 'failed'
    }
    if (state.work.item?.type === 'image' && isMissing('copy')) void fetchCopy('copy')
    if (isMissing('workPoster')) void fetchCopy('workPoster')
    // Does not wait for the copies: a film can start downloading at once from its own address.
    // Each copy that arrives calls this again for its own file.
    prepareDownloads()
  }

  async function fetchCopy(name: 'copy' | 'workPoster'): Promise<void> {
    const target = sharedWork(state.target)
    const { version, item } = state.work
    if (!target || !item) return
    const isCurrent = isOpen
    state[name] = { step: 'loading', file: null, failure: '' }
    try {
      const wanted =
        name === 'copy'
          ? ({ kind: 'watermark' } as const)
          : ({ kind: 'poster', lang: currentLocale() } as const)
      const { file, reason } = await getShareFile(target.adId, { version, index: item.index, ...wanted })
      if (!isCurrent()) return
      // An answer without file or reason counts as "share_unavailable", which isMissing lets
      // through on a retry.
      state[name] = file
        ? { step: 'ready', file, failure: '' }
        : { step: 'failed', file, failure: reason ?? 'share_unavailable' }
    } catch (error) {
      if (!isCurrent()) return
      const failure = classifyShareError(error) === 'version_changed' ? 'changed' : 'failed'
      state[name] = { step: 'failed', file: null, failure }
    }
    prepareDownloads()
  }

  function prepareDownloads(): void {
    const { handoffItem, pictureItem, needsDownload } = offer.value
    if (!needsDownload) return
    if (handoffItem && pathSupports(state.path, handoffItem.kind)) fetchInto('mainFile', handoffItem)
    // A template has one file for both purposes, so it is fetched once, into mainFile. For an ad
    // the poster differs from the marked copy or the film and goes into coverFile.
    const isOtherFile = pictureItem !== null && pictureItem.url !== handoffItem?.url
    if (isOtherFile && pathSupports(state.path, 'image')) fetchInto('coverFile', pictureItem)
  }

  function fetchInto(name: 'mainFile' | 'coverFile', item: ShareableFile): void {
    const kept = state[name]
    // Makes repeated calls harmless: the same address that is loading or ready is kept, while a
    // failed one or another address gets a new slot.
    if (kept?.url === item.url && kept.step !== 'idle' && kept.step !== 'failed') return
    state[name] = { url: item.url, step: 'loading', file: null, loaded: 0, total: -1 }
    // Reads the slot back from the state: if the state is reactive, this is the proxy, and changes
    // made through it are noticed. The comparison with state.mainFile in download relies on the
    // same reference.
    void download(state[name], item)
  }

  async function download(slot: DownloadSlot, { url, kind }: ShareableFile): Promise<void> {
    const isCurrent = isOpen
    const isVideo = kind === 'video'
    try {
      slot.file = await downloadShareFile(url, kind, state.target?.title ?? '', {
        signal: downloads.signal,
        maxBytes: isVideo ? SHARE_VIDEO_MAX_BYTES : undefined,
        onProgress: (loaded, total) => isCurrent() && Object.assign(slot, { loaded, total }),
      })
      // Set after the file, so a slot that is "ready" has one.
      slot.step = 'ready'
    } catch (error) {
      if (!isCurrent()) return
      slot.step = 'failed'
      if (isVideo && error instanceof ShareTooLargeError) {
        state.videoBlocked = 'too_large'
        // The platforms lose the film, but the poster in coverFile can still be shared.
        if (state.mainFile === slot) state.mainFile = null
      }
    }
  }

  /** Once more for everything that failed and may come. */
  function retryAll(): void {
    // Covers failed downloads as well, since both ways end in prepareDownloads, which replaces
    // failed slots. An ad that has changed is not loaded again.
    if (state.target?.kind === 'template') void loadPoster()
    else if (state.work.step === 'failed' && state.work.failure !== 'changed') void loadWork()
    else if (state.work.step === 'ready') prepareFiles()
  }

  // Gives out a getter, because the variable holds another question after each load.
  return { load, end, retryAll, isOpen: () => isOpen }
}
