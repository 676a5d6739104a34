/*
 * Turns the state of a share and the offer computed from it into message keys: what blocks the
 * share, what a film cannot do, and what is going on now. The functions here only read their
 * arguments, so useShareFlow can wrap the three exported ones in computed values that follow the
 * state. The blocker and the status are single messages, which makes the order of their checks the
 * order of importance. Notes can add up instead.
 */
import type { ShareOffer } from './offer'
import type { RenderedCopy, ShareMessage, ShareState } from './state'

/** Why something is missing, and whether it helps to try again. */
export interface ShareBlocker extends ShareMessage {
  canRetry: boolean
}

const final = (key: string): ShareBlocker => ({ key, canRetry: false })
const passing = (key: string): ShareBlocker => ({ key, canRetry: true })

/**
 * Only the failed step counts, so a copy still loading blocks nothing. An unusable source stays
 * unusable and gets no retry; an unavailable service reads as busy; every other failure, or none
 * given, falls through to the general text.
 */
function copyBlocker({ step, failure }: RenderedCopy, name: 'copy' | 'poster'): ShareBlocker | null {
  if (step !== 'failed') return null
  if (failure === 'source_unusable') return final('share.sourceUnusable')
  if (failure === 'share_unavailable') return passing(name === 'copy' ? 'share.copyBusy' : 'share.posterBusy')
  return passing(name === 'copy' ? 'share.copyFailed' : 'share.posterFailed')
}

function templateBlocker(
  { poster, mainFile }: ShareState,
  { posterProblem }: ShareOffer,
): ShareBlocker | null {
  // The offer's named problems come before the bare step, since a failed poster would otherwise
  // get the general text and a retry even where the template is gone. The reason no_cover is not
  // matched here: statusOf tells it.
  if (posterProblem === 'share_unavailable') return passing('share.posterBusy')
  if (posterProblem === 'template_unavailable') return final('share.templateUnavailable')
  if (poster.step === 'failed') return passing('share.posterFailed')
  // A lost main file counts only once the poster is ready.
  return poster.step === 'ready' && mainFile?.step === 'failed' ? passing('share.prepareFailed') : null
}

export function blockerOf(state: ShareState, offer: ShareOffer): ShareBlocker | null {
  const { target, work, copy, workPoster, mainFile, coverFile } = state
  if (target?.kind === 'template') return templateBlocker(state, offer)
  // Stands before the step of the work, so a changed work is reported as final even if loading it
  // failed too, which would offer a retry.
  if (offer.workChanged) return final('share.versionChanged')
  if (work.step === 'failed')
    return passing(work.failure === 'unsupported' ? 'share.shareUnsupported' : 'share.verifyFailed')
  // Work that is idle or loading is no blocker; statusOf speaks for the loading.
  if (work.step !== 'ready') return null

  const isImage = work.item?.type === 'image'
  // A film without a cover has a note of its own.
  const isCoverExpected = isImage || workPoster.failure !== 'source_unusable'
  // Either file may be null, which counts as not lost. This general message comes last below: if
  // an image's copy failed as source_unusable and its main file failed too, the answer is
  // share.sourceUnusable without a retry.
  const hasLostFile = mainFile?.step === 'failed' || coverFile?.step === 'failed'
  return (
    (isImage ? copyBlocker(copy, 'copy') : null) ??
    (isCoverExpected ? copyBlocker(workPoster, 'poster') : null) ??
    (hasLostFile ? passing('share.prepareFailed') : null)
  )
}

/** What a film cannot do, and what to do instead. */
export function notesOf(
  { work, videoBlocked, workPoster }: ShareState,
  { workChanged }: ShareOffer,
): string[] {
  // Past this point the work is a loaded film. A film that is too large and has no usable cover
  // gets two notes, while the two reasons of videoBlocked exclude each other.
  if (workChanged || work.step !== 'ready' || work.item?.type !== 'video') return []
  return [
    ...(videoBlocked === 'too_large' ? ['share.videoTooLarge'] : []),
    ...(videoBlocked === 'app_format' ? ['share.videoFormatApp'] : []),
    ...(workPoster.failure === 'source_unusable' ? ['share.pictureNone'] : []),
  ]
}

function progressText(isSaving: boolean, { loaded, total }: { loaded: number; total: number }): ShareMessage {
  // An unknown or zero total gives the text without a percentage and keeps the division below from
  // yielding NaN or Infinity.
  if (total <= 0) return { key: isSaving ? 'share.saving' : 'share.preparing' }
  // Rounding down holds back 100 until everything is loaded: 999 of 1000 gives 99. The cap covers
  // a total that was too low: 1100 of 1000 would be 110 and becomes 100.
  const percent = Math.min(100, Math.floor((loaded / total) * 100))
  return { key: isSaving ? 'share.savingPercent' : 'share.preparingPercent', percent }
}

function pictureText({ picturePhase, path }: ShareState): ShareMessage | null {
  // The silent phases are listed instead of left to a default, so that under strict null checks a
  // new phase without a case is a type error.
  switch (picturePhase) {
    case 'aborted':
      return path === 'ios' ? { key: 'share.savePictureHint' } : null
    case 'saved':
      return { key: 'share.saved' }
    case 'duplicate':
      return { key: 'share.savedDuplicate' }
    case 'downloaded':
      return { key: 'share.downloaded' }
    case 'handed':
      return { key: 'share.pictureHanded' }
    case 'none':
      return { key: 'share.pictureNone' }
    case 'idle':
    case 'working':
    case 'failed':
      return null
  }
}

/** The one line that tells what is going on. */
export function statusOf(state: ShareState, { posterProblem }: ShareOffer): ShareMessage | null {
  const { poster, work, copy, workPoster, mainFile, coverFile, busy } = state
  if (state.verify === 'checking' || work.step === 'loading') return { key: 'share.verifying' }
  if (busy) return progressText(busy.action === 'save', busy)
  if (state.shareHint) return state.shareHint
  // Returns even when there is no text, so loading that belongs to the main pane never shows in
  // the picture pane.
  if (state.pane === 'picture') return pictureText(state)
  if (poster.step === 'loading') return { key: 'share.posterLoading' }
  if (copy.step === 'loading') return { key: 'share.copyPreparing' }
  if (mainFile?.step === 'loading') return progressText(false, mainFile)
  if (workPoster.step === 'loading') return { key: 'share.posterPreparing' }
  if (coverFile?.step === 'loading') return { key: 'share.preparing' }
  // Reached only when nothing above is loading or busy, so the missing cover is told last.
  return posterProblem === 'no_cover' ? { key: 'share.noPoster' } : null
}
