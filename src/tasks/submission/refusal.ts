import { errorCode } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import { publishReviewErrorCode } from '@/playback/reviews/heldForReview'
import { errorCodeOf, refusalText } from '../changes/outcome'

/** Why the service did nothing. */
export interface Refusal {
  /** The display hangs in another store, its tasks are others than planned, the task has ended, or anything else. */
  kind: 'moved' | 'stale' | 'gone' | 'refused'
  text: string
}

export function readRefusal(error: unknown): Refusal {
  const text = refusalText(error) || t('nt.publishFailed')
  if (publishReviewErrorCode(error)) return { kind: 'refused', text }
  if (errorCodeOf(error) === 'device_store_changed') return { kind: 'moved', text }
  const code = errorCode(error)
  if (code === 409) return { kind: 'stale', text }
  return { kind: code === 404 ? 'gone' : 'refused', text }
}
