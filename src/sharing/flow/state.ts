import type { SharePath, VideoBlock } from '../paths'
import type { SharePlatform } from '../platforms'
import type { RenderedFile, ShareItem, SharePoster } from '../records'
import type { ShareTarget } from '../target'

export type ShareStep = 'idle' | 'loading' | 'ready' | 'failed'

/** A file that the service renders for a medium. */
export interface RenderedCopy {
  step: ShareStep
  file: RenderedFile | null
  failure: '' | 'changed' | 'source_unusable' | 'share_unavailable' | 'failed'
}

/** A file on its way into the app, which hands it on. */
export interface DownloadSlot {
  url: string
  step: ShareStep
  file: File | null
  loaded: number
  total: number
}

/** What the native part is doing. */
export interface NativeOperation {
  action: 'handoff' | 'save'
  platform?: ShareReceiver
  requestId: string
  loaded: number
  total: number
}

/** "system" is the phone's own list of apps. */
export type ShareReceiver = SharePlatform | 'system'

export interface ShareMessage {
  /** Of the `share` texts. */
  key: string
  platform?: ShareReceiver
  percent?: number
}

/** How the last action went, with what the merchant can do about it. */
export interface ShareNotice extends ShareMessage {
  retry?: () => unknown
  /** Shares with the system's list of apps instead. */
  fallback?: () => unknown
  settings?: () => unknown
}

export type PicturePhase =
  'idle' | 'working' | 'saved' | 'duplicate' | 'downloaded' | 'handed' | 'aborted' | 'failed' | 'none'

/** Everything that the share sheet knows between opening and closing. */
export interface ShareState {
  target: ShareTarget | null
  path: SharePath
  /** Of a template. */
  poster: {
    step: ShareStep
    data: SharePoster | null
    failure: '' | 'template_unavailable' | 'share_unavailable'
  }
  /** The medium of an ad, as the service lists it. */
  work: {
    step: ShareStep
    failure: '' | 'changed' | 'unsupported' | 'failed'
    version: string
    attribution: 'ai' | 'app' | ''
    item: ShareItem | null
  }
  /** The marked copy of an image: the stored one never leaves. */
  copy: RenderedCopy
  workPoster: RenderedCopy
  /** Whether the ad is still the one that the sheet shows. */
  verify: 'idle' | 'checking' | 'ok' | 'changed' | 'failed'
  videoBlocked: VideoBlock | ''
  /** What a platform gets. */
  mainFile: DownloadSlot | null
  /** What the picture pane keeps, when that is another file. */
  coverFile: DownloadSlot | null
  busy: NativeOperation | null
  /** The system's share sheet is open. */
  sharing: boolean
  notice: ShareNotice | null
  manualLink: string
  pane: 'main' | 'picture'
  picturePhase: PicturePhase
  shareHint: ShareMessage | null
  pictureDownloaded: boolean
}

const noCopy = (): RenderedCopy => ({ step: 'idle', file: null, failure: '' })

export function emptyShare(path: SharePath = 'web'): ShareState {
  return {
    target: null,
    path,
    poster: { step: 'idle', data: null, failure: '' },
    work: { step: 'idle', failure: '', version: '', attribution: '', item: null },
    copy: noCopy(),
    workPoster: noCopy(),
    verify: 'idle',
    videoBlocked: '',
    mainFile: null,
    coverFile: null,
    busy: null,
    sharing: false,
    notice: null,
    manualLink: '',
    pane: 'main',
    picturePhase: 'idle',
    shareHint: null,
    pictureDownloaded: false,
  }
}
