import { serviceErrorText, type ApiEnvelope } from '@/core/http/errors'
import { asRecord, isId, isRecord } from '@/core/records'
import { publishReviewErrorCode, reviewIdOfError, reviewOfResponse } from '@/playback/reviews/heldForReview'
import type { PublishedChange } from '../publishing'

/** What became of a change to what a display plays, as far as the phone can tell. */
export type SubmissionOutcome =
  | { kind: 'review'; reviewId: number; state: string }
  /** Done, with a record of the change. */
  | { kind: 'changed'; operationId: string }
  /** Done without a record; the task is 0 where the service does not name it. */
  | { kind: 'made'; scheduleId: number }
  /** A review already holds the same submission. */
  | { kind: 'duplicate'; reviewId: number; message: string }
  /** Nothing was done: the display is in another store, its tasks are others than planned, the task is gone, or else. */
  | { kind: 'moved' | 'stale' | 'gone' | 'refused'; message: string }
  /** It may be done or not: only the same request, sent again, may follow. */
  | { kind: 'unknown' }

export function submissionOutcome(sent: Promise<ApiEnvelope<PublishedChange>>): Promise<SubmissionOutcome> {
  return sent.then(({ data }) => outcomeOfAnswer(data), outcomeOfFailure)
}

export function outcomeOfAnswer(answer: PublishedChange | null | undefined): SubmissionOutcome {
  const review = reviewOfResponse(answer)
  if (review) return { kind: 'review', reviewId: review.id, state: review.state }
  if (answer?.operationId) return { kind: 'changed', operationId: answer.operationId }
  const scheduleId = Number(answer?.schedule?.id)
  return { kind: 'made', scheduleId: isId(scheduleId) ? scheduleId : 0 }
}

export function outcomeOfFailure(error: unknown): SubmissionOutcome {
  if (!hasClientErrorCode(error)) return { kind: 'unknown' }
  const message = refusalText(error)
  const reason = publishReviewErrorCode(error)
  const reviewId = reviewIdOfError(error)
  if (reason === 'publish_review_duplicate' && reviewId) return { kind: 'duplicate', reviewId, message }
  if (reason) return { kind: 'refused', message }
  if (errorCodeOf(error) === 'device_store_changed') return { kind: 'moved', message }
  switch (error.code) {
    case 409:
      return { kind: 'stale', message }
    case 404:
      return { kind: 'gone', message }
    default:
      return { kind: 'refused', message }
  }
}

/** The service refused the request, so nothing was done. After any other failure it may have been. */
export function hasClientErrorCode(error: unknown): error is { code: number } {
  return (
    isRecord(error) && Number.isInteger(error.code) && Number(error.code) >= 400 && Number(error.code) < 500
  )
}

export function isChangeNotFound(error: unknown): boolean {
  return isRecord(error) && error.code === 404 && errorCodeOf(error) === 'change_not_found'
}

/** The service's own words for a refusal; empty when it was in trouble itself or did not answer. */
export function refusalText(error: unknown): string {
  const { code } = asRecord(error)
  return Number.isInteger(code) && Number(code) < 500 ? serviceErrorText(error) : ''
}

export function errorCodeOf(error: unknown): unknown {
  return asRecord(asRecord(error).data).errorCode
}
