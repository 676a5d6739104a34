import { guessShareMime } from '../files/mediaTypes'
import { pathSupports } from '../paths'
import type { ShareMediaKind } from '../target'
import type { DownloadSlot, ShareState } from './state'

/** A file that can leave the app. */
export interface ShareableFile {
  url: string
  kind: ShareMediaKind
  mime: string
  caption?: 'poster'
}

/** Why a template has no poster; empty while it may still come, and once it is there. */
type PosterProblem = '' | 'template_unavailable' | 'share_unavailable' | 'no_cover'

/** What the sheet offers in a state: which files, which tiles, and which of them can be pressed. */
export interface ShareOffer {
  /** The ad is no longer what the sheet shows. */
  workChanged: boolean
  /** What a platform gets. */
  handoffItem: ShareableFile | null
  /** What the picture pane keeps. */
  pictureItem: ShareableFile | null
  /** The app itself fetches the files before it can hand them on. */
  needsDownload: boolean
  /** The picture item on its way into the app. */
  pictureSlot: DownloadSlot | null
  posterProblem: PosterProblem
  /** Nothing is on its way out of the app. */
  isFree: boolean
  showPlatforms: boolean
  showPicture: boolean
  link: string
  platformsEnabled: boolean
  pictureEnabled: boolean
  cancellable: boolean
  pictureDone: boolean
  /** The picture pane offers the platforms. */
  pictureTargets: boolean
}

function handoffOf({ target, poster, work, copy, videoBlocked }: ShareState): ShareableFile | null {
  if (target?.kind === 'template') {
    const file = poster.data?.poster
    return file ? { url: file.url, kind: 'image', mime: file.mime } : null
  }
  if (!work.item) return null
  const { type, url, mime } = work.item
  // A picture never leaves in its stored form.
  if (type === 'image') return copy.file && { url: copy.file.url, kind: 'image', mime: copy.file.mime }
  return videoBlocked ? null : { url, kind: 'video', mime: mime || guessShareMime(url, 'video') }
}

function pictureOf(state: ShareState): ShareableFile | null {
  if (state.target?.kind === 'template') return handoffOf(state)
  const { file } = state.workPoster
  return file && { url: file.url, kind: 'image', mime: file.mime, caption: 'poster' }
}

function posterProblemOf({ poster: { data, failure } }: ShareState): PosterProblem {
  if (!data || data.poster) return failure
  return data.reason ?? 'no_cover'
}

interface Ways {
  showPlatforms: boolean
  showPicture: boolean
  /** They can be used as soon as the files are there. */
  isReady: boolean
}

const NO_WAYS: Ways = { showPlatforms: false, showPicture: false, isReady: false }

function templateWays(state: ShareState): Ways {
  const isOffered = posterProblemOf(state) === '' && pathSupports(state.path, 'image')
  return { showPlatforms: isOffered, showPicture: isOffered, isReady: Boolean(state.poster.data?.poster) }
}

function workWays({ path, work, copy, workPoster, verify, videoBlocked }: ShareState): Ways {
  if (work.step !== 'ready' || !work.item) return NO_WAYS
  const { type } = work.item
  const isBlocked = type === 'image' ? copy.failure !== '' : videoBlocked !== ''
  return {
    showPlatforms: !isBlocked && pathSupports(path, type),
    showPicture: workPoster.failure === '' && pathSupports(path, 'image'),
    // The native part checks the ad just before each action.
    isReady: verify === 'ok' || (path === 'native' && verify !== 'checking'),
  }
}

function waysOf(state: ShareState, workChanged: boolean): Ways {
  if (state.target?.kind === 'template') return templateWays(state)
  return workChanged ? NO_WAYS : workWays(state)
}

const PICTURE_KEPT = ['saved', 'duplicate', 'downloaded']

export function offerOf(state: ShareState): ShareOffer {
  const { path, poster, work, copy, workPoster, verify, busy, picturePhase } = state
  const workChanged = [work.failure, copy.failure, workPoster.failure, verify].includes('changed')
  const { showPlatforms, showPicture, isReady } = waysOf(state, workChanged)

  const handoffItem = handoffOf(state)
  const pictureItem = pictureOf(state)
  const needsDownload = path === 'web' || path === 'ios'
  const slots = [state.mainFile, state.coverFile]
  const pictureSlot = slots.find((slot) => slot && slot.url === pictureItem?.url) ?? null
  const isFree = !busy && !state.sharing
  const canUse = (item: ShareableFile | null, slot: DownloadSlot | null) =>
    isReady && isFree && item !== null && (!needsDownload || slot?.step === 'ready')

  return {
    workChanged,
    handoffItem,
    pictureItem,
    needsDownload,
    pictureSlot,
    posterProblem: posterProblemOf(state),
    isFree,
    showPlatforms,
    showPicture,
    link: poster.data?.link ?? '',
    platformsEnabled: canUse(handoffItem, state.mainFile),
    pictureEnabled: canUse(pictureItem, pictureSlot),
    cancellable: path === 'native' && busy?.action === 'handoff' && verify !== 'checking',
    pictureDone: [...PICTURE_KEPT, 'handed'].includes(picturePhase),
    pictureTargets: PICTURE_KEPT.includes(picturePhase) && (path === 'native' || path === 'web'),
  }
}
