import { guessShareMime } from '../files/mediaTypes'
import { pathSupports } from '../paths'
import { sharedWork, type ShareMediaKind } from '../target'
import type { DownloadSlot, ShareState } from './state'

/** A file that can leave the app. */
export interface ShareableFile {
  url: string
  kind: ShareMediaKind
  mime: string
  caption?: 'poster'
}

/** What the sheet offers in a state: which files, which tiles, and which of them can be pressed. */
export interface ShareOffer {
  isWork: boolean
  /** The ad is no longer what the sheet shows. */
  workChanged: boolean
  /** What a platform gets. */
  handoffItem: ShareableFile | null
  /** What the picture pane keeps. */
  pictureItem: ShareableFile | null
  /** The app itself fetches the files before it can hand them on. */
  needsDownload: boolean
  pictureSlot: DownloadSlot | null
  /** A template's poster cannot be rendered now. */
  posterBusy: boolean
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
  if (!sharedWork(target) || !work.item) return null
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

function slotOf({ mainFile, coverFile }: ShareState, item: ShareableFile | null): DownloadSlot | null {
  if (!item) return coverFile ?? mainFile
  return [mainFile, coverFile].find((slot) => slot?.url === item.url) ?? null
}

const PICTURE_KEPT = ['saved', 'duplicate', 'downloaded']

export function offerOf(state: ShareState): ShareOffer {
  const { target, path, poster, work, copy, workPoster, verify, mainFile, busy, picturePhase } = state
  const isTemplate = target?.kind === 'template'
  const isWork = sharedWork(target) !== null
  const workChanged =
    isWork && [work.failure, copy.failure, workPoster.failure, verify].some((word) => word === 'changed')
  const hasPoster = Boolean(poster.data?.poster)
  const isTemplateBlocked = isTemplate && (poster.failure !== '' || (poster.data !== null && !hasPoster))
  const canPosterGoOut = !isTemplateBlocked && pathSupports(path, 'image')
  const isWorkThere = isWork && work.step === 'ready' && !workChanged

  const handoffItem = handoffOf(state)
  const pictureItem = pictureOf(state)
  const needsDownload = path === 'web' || path === 'ios'
  const pictureSlot = slotOf(state, pictureItem)

  const isMediumFree = work.item?.type === 'image' ? copy.failure === '' : state.videoBlocked === ''
  const canWorkGoOut = isWorkThere && work.item !== null && pathSupports(path, work.item.type) && isMediumFree
  const canCoverGoOut = isWorkThere && workPoster.failure === '' && pathSupports(path, 'image')

  // The native part checks the ad just before each action.
  const isVerified = verify === 'ok' || (path === 'native' && (verify === 'idle' || verify === 'failed'))
  const isReady = isTemplate ? poster.step === 'ready' && hasPoster : work.step === 'ready' && isVerified
  const isFree = !busy && !state.sharing

  return {
    isWork,
    workChanged,
    handoffItem,
    pictureItem,
    needsDownload,
    pictureSlot,
    posterBusy:
      isTemplate &&
      (poster.failure === 'share_unavailable' ||
        (poster.data !== null && !hasPoster && poster.data.reason === 'share_unavailable')),
    isFree,
    showPlatforms: isTemplate ? canPosterGoOut : canWorkGoOut,
    showPicture: isTemplate ? canPosterGoOut : canCoverGoOut,
    link: poster.data?.link ?? '',
    platformsEnabled:
      isReady && isFree && handoffItem !== null && (!needsDownload || mainFile?.step === 'ready'),
    pictureEnabled:
      isReady &&
      isFree &&
      (pictureItem !== null || !isWork) &&
      (!needsDownload || !pictureItem || pictureSlot?.step === 'ready'),
    cancellable: path === 'native' && busy?.action === 'handoff' && verify !== 'checking',
    pictureDone: [...PICTURE_KEPT, 'handed'].includes(picturePhase),
    pictureTargets: PICTURE_KEPT.includes(picturePhase) && (path === 'native' || path === 'web'),
  }
}
