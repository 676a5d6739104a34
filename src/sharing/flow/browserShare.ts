import { saveFileLocally } from '../files/saveFileLocally'
import { canShareFile } from '../paths'
import { publishPageUrl, type SharePlatform } from '../platforms'
import type { ShareMediaKind } from '../target'
import type { ShareMessage, ShareState } from './state'

type Outcome = 'shared' | 'aborted' | 'failed'

interface BrowserShareOptions {
  state: ShareState
  /** Each gives a question to ask after a wait: is the sheet still open, and the merchant where the action began? */
  opening: () => () => boolean
  here: () => () => boolean
  finish: (message: ShareMessage) => void
}

async function shareFile(file: File): Promise<Outcome> {
  try {
    await navigator.share({ files: [file] })
    return 'shared'
  } catch (error) {
    const { name } = Object(error) as { name?: unknown }
    return name === 'AbortError' ? 'aborted' : 'failed'
  }
}

/**
 * Hands on files that the app has fetched before: browsers open windows and the system's share sheet only within the
 * press of a button, so nothing here waits first.
 */
export function browserShare({ state, opening, here, finish }: BrowserShareOptions) {
  /** Null when nobody waits for the outcome any more. */
  async function systemShare(file: File, hint: ShareMessage): Promise<Outcome | null> {
    const isOpen = opening()
    const isHere = here()
    Object.assign(state, { sharing: true, shareHint: hint })
    const outcome = await shareFile(file)
    if (!isOpen()) return null
    state.sharing = false
    if (!isHere()) return null
    state.shareHint = null
    return outcome
  }

  async function shareWith(platform: SharePlatform, file: File, retry: () => unknown): Promise<void> {
    const outcome = await systemShare(file, { key: 'share.pickInSheet', platform })
    if (outcome === 'shared') finish({ key: 'share.handedSystem' })
    if (outcome === 'failed') state.notice = { key: 'share.shareFailed', retry }
  }

  /** Opens the platform's own page, and puts the file where the merchant can add it there. */
  function openPublishPage(
    platform: SharePlatform,
    file: File,
    kind: ShareMediaKind,
    retry: () => unknown,
  ): void {
    const page = window.open('about:blank', '_blank')
    if (!page) {
      state.notice = { key: 'share.popupBlocked', platform, retry }
      return
    }
    // Not by "noopener": the browser would then not tell whether it opened.
    page.opener = null
    page.location.replace(publishPageUrl(platform, kind))
    if (!state.pictureDownloaded) saveFileLocally(file)
    finish({ key: 'share.webHandoff', platform })
  }

  function handOff(platform: SharePlatform, file: File, kind: ShareMediaKind, retry: () => unknown): void {
    if (canShareFile(file)) void shareWith(platform, file, retry)
    else if (state.path === 'web') openPublishPage(platform, file, kind, retry)
    else state.notice = { key: 'share.systemUnsupported' }
  }

  async function sharePicture(file: File): Promise<void> {
    const isHere = here()
    if (!isHere()) return
    if (!canShareFile(file)) {
      Object.assign(state, { picturePhase: 'failed', notice: { key: 'share.systemUnsupported' } })
      return
    }
    Object.assign(state, { picturePhase: 'working', notice: null })
    const outcome = await systemShare(file, { key: 'share.savePictureHint' })
    if (!outcome) return
    state.picturePhase = outcome === 'shared' ? 'handed' : outcome
    if (outcome === 'failed') state.notice = { key: 'share.shareFailed', retry: () => sharePicture(file) }
  }

  return { handOff, sharePicture }
}
