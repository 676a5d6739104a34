/*
 * Carries out the two native actions, handing a file to an app and saving a picture to the album,
 * through the share plugin. Both follow one path: they refuse while state.busy is set, occupy it
 * under a new request id, check that the ad is unchanged, call the plugin and free state.busy at
 * the end. Progress events and cancelling find their operation by that id. After each wait, isHere
 * decides whether the outcome may still be written to the state. Failures become a notice whose
 * callbacks start the action again.
 */
import { openAppSettings } from '@/core/platform/appSettings'
import {
  loadNativeSharePlugin,
  nativeErrorCode,
  type NativeShareCode,
  type ShareProgress,
} from '@/core/platform/sharePlugin'
import { classifyShareError, getShareItems } from '../api'
import { preloadSharePicture } from '../files/preloadSharePicture'
import { sharedWork } from '../target'
import type { ShareableFile } from './offer'
import type { ShareMessage, ShareReceiver, ShareState } from './state'

/** Where another try changes nothing. */
const NO_RETRY_CODES: readonly NativeShareCode[] = [
  'TOO_LARGE',
  'NOT_INSTALLED',
  'UNSUPPORTED_MEDIA',
  'INVALID_ARGUMENT',
]

/**
 * Counts across the module, so two ids made within the same millisecond still differ: the first
 * ends in "-1", the 36th in "-10", being base 36.
 */
let lastRequest = 0
const newShareRequestId = () => `share-${Date.now().toString(36)}-${(++lastRequest).toString(36)}`

interface NativeShareOptions {
  state: ShareState
  /** Gives the question whether the merchant is still where the action began. */
  here: () => () => boolean
  finish: (message: ShareMessage) => void
}

/** The Android app's own part loads the file by its address; the app tells it what to do and hears how far it is. */
export function nativeShare({ state, here, finish }: NativeShareOptions) {
  // Holds the promise and not the handle, so that stop can also remove a listener whose
  // registration is still under way.
  let listener: ReturnType<typeof listen> | undefined

  async function listen() {
    try {
      return await loadNativeSharePlugin().addListener('progress', onProgress)
    } catch {
      // It works without showing how far it is.
      return undefined
    }
  }

  // Drops events of a request that is no longer the busy one. A missing or zero total becomes -1,
  // the mark for an unknown size, so nobody divides by zero.
  function onProgress({ requestId, loaded, total }: ShareProgress): void {
    if (!state.busy || state.busy.requestId !== requestId) return
    state.busy.loaded = typeof loaded === 'number' ? loaded : 0
    state.busy.total = typeof total === 'number' && total > 0 ? total : -1
  }

  function start(): void {
    listener = listen()
  }

  // Cancels first, while state.busy still names the request. The handle may be undefined, as
  // listen swallows a failed registration.
  function stop(): void {
    cancel()
    void listener?.then((handle) => handle?.remove()).catch(() => {})
    listener = undefined
  }

  /** The operation itself ends a moment later, with a code of its own. */
  function cancel(): void {
    if (!state.busy) return
    // Read now, because state.busy may be null by the time the callback below runs.
    const { requestId } = state.busy
    // It may have ended meanwhile.
    void Promise.resolve()
      .then(() => loadNativeSharePlugin().cancel({ requestId }))
      .catch(() => {})
  }

  /** Asks whether the ad is still the one that the sheet shows. Null when nobody waits for the answer. */
  async function verifyWork(isHere: () => boolean): Promise<'ok' | 'changed' | 'failed' | null> {
    // Answers "ok" at once where there is no ad to compare. A stored "ok" or "changed" is reused;
    // after "failed" the service is asked again.
    const target = sharedWork(state.target)
    if (!target || state.verify === 'ok') return 'ok'
    if (state.verify === 'changed') return 'changed'
    state.verify = 'checking'
    const result = await compareWork(target.adId)
    if (!isHere()) return null
    return (state.verify = result)
  }

  async function compareWork(adId: number): Promise<'ok' | 'changed' | 'failed'> {
    // Taken before the wait, so the answer is compared with what the sheet showed when the check
    // began. Version, type and address must all agree: the same address under "v2" instead of "v1"
    // counts as changed.
    const { version, item } = state.work
    try {
      const now = await getShareItems(adId)
      const same = now.items.find(({ index }) => index === item?.index)
      const isSame = now.version === version && same?.type === item?.type && same?.url === item?.url
      return isSame ? 'ok' : 'changed'
    } catch (error) {
      return classifyShareError(error) === 'version_changed' ? 'changed' : 'failed'
    }
  }

  async function handOff(platform: ShareReceiver, item: ShareableFile): Promise<void> {
    const isHere = here()
    if (state.busy || !isHere()) return
    const requestId = newShareRequestId()
    Object.assign(state, { notice: null, shareHint: null })
    // Set before the first wait, so a second press in the meantime ends at the check above.
    state.busy = { action: 'handoff', platform, requestId, loaded: 0, total: -1 }
    try {
      const verified = await verifyWork(isHere)
      if (verified === 'failed') {
        state.notice = { key: 'share.verifyFailed', retry: () => handOff(platform, item) }
      }
      // "changed" needs no notice here: verifyWork has stored it in state.verify, from which
      // offerOf derives workChanged.
      if (verified !== 'ok') return
      const { url, kind: mediaKind, mime } = item
      const title = state.target?.title ?? ''
      const file = { url, mediaKind, mime, title }
      const sent = await loadNativeSharePlugin().openComposer({ platform, ...file, requestId })
      if (!isHere()) return
      const isSystem = platform === 'system' || sent?.via === 'chooser'
      finish(isSystem ? { key: 'share.handedSystem' } : { key: 'share.handedOff', platform })
    } catch (error) {
      if (isHere()) handOffFailed(nativeErrorCode(error), platform, item)
    } finally {
      // Frees the state only if it still holds this request, and not another one's entry.
      if (state.busy?.requestId === requestId) state.busy = null
    }
  }

  // For "x", NOT_INSTALLED gives its own error text, no retry, and a fallback to the system's
  // list. The same code for "system" gives "share.systemUnsupported" without a fallback, which
  // would only repeat the attempt.
  function handOffFailed(code: NativeShareCode, platform: ShareReceiver, item: ShareableFile): void {
    if (code === 'CANCELLED') return
    if (code === 'TOO_LARGE' && item.kind === 'video') {
      // This hides the platform tiles through workWays, so a notice is not needed.
      state.videoBlocked = 'too_large'
      return
    }
    const isSystem = platform === 'system'
    const isRefused = code === 'NOT_INSTALLED' || code === 'UNSUPPORTED_MEDIA'
    state.notice = {
      key: isRefused && isSystem ? 'share.systemUnsupported' : `share.errors.${code}`,
      platform,
      retry: NO_RETRY_CODES.includes(code) ? undefined : () => handOff(platform, item),
      fallback: isRefused && !isSystem ? () => handOff('system', item) : undefined,
    }
  }

  async function saveToAlbum(item: ShareableFile): Promise<void> {
    const isHere = here()
    if (state.busy || !isHere()) return
    const requestId = newShareRequestId()
    const retry = () => saveToAlbum(item)
    Object.assign(state, { notice: null, picturePhase: 'working' })
    state.busy = { action: 'save', requestId, loaded: 0, total: -1 }
    try {
      const verified = await verifyWork(isHere)
      if (!verified) return
      if (verified !== 'ok') {
        state.picturePhase = 'failed'
        state.notice =
          verified === 'failed' ? { key: 'share.verifyFailed', retry } : { key: 'share.versionChanged' }
        return
      }
      // The result of the preload is ignored: a picture that fails to show, or takes longer than 8
      // seconds, delays the saving but does not prevent it.
      const { url, mime } = item
      await preloadSharePicture(url)
      // Whoever has left meanwhile wants nothing in the album.
      if (!isHere()) return
      const saved = await loadNativeSharePlugin().saveToAlbum({ url, mime, requestId })
      if (isHere()) state.picturePhase = saved?.duplicate === true ? 'duplicate' : 'saved'
    } catch (error) {
      if (isHere()) saveFailed(nativeErrorCode(error), retry)
    } finally {
      if (state.busy?.requestId === requestId) state.busy = null
    }
  }

  // Cancelling counts as the merchant's choice and leaves no notice. PERMISSION_DENIED offers both
  // the settings and a retry, for use after the permission was given.
  function saveFailed(code: NativeShareCode, retry: () => unknown): void {
    state.picturePhase = code === 'CANCELLED' ? 'aborted' : 'failed'
    if (code === 'CANCELLED') return
    state.notice = {
      key: code === 'UNSUPPORTED_MEDIA' ? 'share.saveUnsupported' : `share.errors.${code}`,
      retry: NO_RETRY_CODES.includes(code) ? undefined : retry,
      settings: code === 'PERMISSION_DENIED' ? openAppSettings : undefined,
    }
  }

  return { start, stop, cancel, handOff, saveToAlbum }
}
