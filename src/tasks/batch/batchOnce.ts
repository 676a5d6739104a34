import { sendOnce } from '@/core/async/sendOnce'
import { clientErrorText } from '@/core/http/clientErrorText'
import { errorCode, isClientError } from '@/core/http/errors'
import { t } from '@/core/messages/catalog'
import type { StoredRecord } from '@/core/storage/storedRecord'
import { publishReviewErrorCode, reviewIdOfError } from '@/playback/reviews/heldForReview'
import { envelopeErrorCode } from '../submission/refusal'
import type { PendingBatch } from './batchDraft'
import { createTaskBatch, getTaskBatch, type TaskBatch } from './taskBatch'

/** What a submission has become: a batch, or nothing new, as a review holds the very same already. */
export type BatchAnswer =
  { kind: 'batch'; batch: TaskBatch } | { kind: 'duplicate'; reviewId: number; message: string }

/** Sends a batch so that no display gets its task twice. */
export const batchOnce = (record: StoredRecord<PendingBatch>) =>
  sendOnce({
    record,
    send,
    async find({ body }): Promise<BatchAnswer | null> {
      const batch = await findBatch(body.batchId)
      return batch && { kind: 'batch', batch }
    },
    isRefusal: isClientError,
  })

async function send({ body, timeZone }: PendingBatch): Promise<BatchAnswer> {
  try {
    return { kind: 'batch', batch: (await createTaskBatch(body, timeZone)).data }
  } catch (error) {
    const reviewId = publishReviewErrorCode(error) === 'publish_review_duplicate' ? reviewIdOfError(error) : 0
    if (!reviewId) throw error
    return { kind: 'duplicate', reviewId, message: clientErrorText(error, t('pr.duplicate')) }
  }
}

/** Null when the service knows nothing of it. */
export async function findBatch(batchId: string): Promise<TaskBatch | null> {
  try {
    return (await getTaskBatch(batchId)).data
  } catch (error) {
    if (errorCode(error) === 404 && envelopeErrorCode(error) === 'batch_not_found') return null
    throw error
  }
}
