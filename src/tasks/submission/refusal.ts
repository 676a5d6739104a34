import { clientErrorText } from '@/core/http/clientErrorText'
import { errorCode } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { asRecord, asText, isRecord } from '@/core/records'
import { publishReviewErrorCode, reviewIdOfError } from '@/playback/reviews/heldForReview'

/** The service refused the request, so nothing was done. After any other failure it may have been. */
export function hasClientErrorCode(error: unknown): error is { code: number } {
  return (
    isRecord(error) && Number.isInteger(error.code) && Number(error.code) >= 400 && Number(error.code) < 500
  )
}

export function isChangeNotFound(error: unknown): boolean {
  return isRecord(error) && error.code === 404 && envelopeErrorCode(error) === 'change_not_found'
}

/** Why the service refused something, in its own word; empty where it gives none. */
export function envelopeErrorCode(error: unknown): string {
  return asText(asRecord(asRecord(error).data).errorCode)
}

/** Nothing new came of a submission, as a review holds the very same already. */
export interface Duplicate {
  kind: 'duplicate'
  reviewId: number
  message: string
}

export async function orDuplicate<T>(answer: Promise<T>): Promise<T | Duplicate> {
  try {
    return await answer
  } catch (error) {
    const reviewId = publishReviewErrorCode(error) === 'publish_review_duplicate' ? reviewIdOfError(error) : 0
    if (!reviewId) throw error
    return { kind: 'duplicate', reviewId, message: clientErrorText(error, t('pr.duplicate')) }
  }
}

/** Why the service did nothing. */
export interface Refusal {
  /**
   * The display hangs in another store, its tasks are others than planned, something is gone, a work among it, or
   * anything else.
   */
  kind: 'moved' | 'stale' | 'gone' | 'work' | 'refused'
  text: string
}

export function readRefusal(error: unknown): Refusal {
  const text = clientErrorText(error, t('nt.publishFailed'))
  if (publishReviewErrorCode(error)) return { kind: 'refused', text }
  if (envelopeErrorCode(error) === 'device_store_changed') return { kind: 'moved', text }
  const code = errorCode(error)
  if (code === 404 || envelopeErrorCode(error) === 'publish_source_deleted') return { kind: 'gone', text }
  return { kind: code === 409 ? 'stale' : 'refused', text }
}
