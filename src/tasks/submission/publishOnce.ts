import { sendOnce, type Outcome, type SendOnce } from '@/core/async/sendOnce'
import { clientErrorText } from '@/core/http/clientErrorText'
import { t } from '@/core/messages/catalog'
import type { StoredRecord } from '@/core/storage/storedRecord'
import { publishReviewErrorCode, reviewIdOfError } from '@/playback/reviews/heldForReview'
import { getTaskChange } from '../changes/taskChange'
import { createDeviceTask, insertIntoSchedule, publishAd, type Published } from '../publishing'
import type { PendingChange } from './pendingChange'
import { hasClientErrorCode, isChangeNotFound } from './refusal'

/** What became of a change to what a display plays. */
export type Publication = Published | { kind: 'duplicate'; reviewId: number; message: string }
export type PublishOutcome = Outcome<PendingChange, Publication>
export type PublishOnce = SendOnce<PendingChange, Publication>

/** Sends a change so that customers never see it twice. */
export const publishOnce = (record: StoredRecord<PendingChange>): PublishOnce =>
  sendOnce({ record, send, find, isRefusal: hasClientErrorCode })

function post({ kind, deviceId, scheduleId = 0, adId = 0, body, timeZone }: PendingChange) {
  switch (kind) {
    case 'task':
      return createDeviceTask(deviceId, body, timeZone)
    case 'insert':
      return insertIntoSchedule(scheduleId, body)
    case 'publish':
      return publishAd(adId, body)
  }
}

async function send(change: PendingChange): Promise<Publication> {
  try {
    return (await post(change)).data
  } catch (error) {
    const reviewId = publishReviewErrorCode(error) === 'publish_review_duplicate' ? reviewIdOfError(error) : 0
    if (!reviewId) throw error
    return { kind: 'duplicate', reviewId, message: clientErrorText(error, t('pr.duplicate')) }
  }
}

/** A change that waits for its review is found by sending it again, and not by this. */
async function find({ body }: PendingChange): Promise<Publication | null> {
  try {
    const { data } = await getTaskChange(body.requestId)
    return { kind: 'changed', operationId: data.operationId }
  } catch (error) {
    if (isChangeNotFound(error)) return null
    throw error
  }
}
