import { sendOnce, type Outcome, type SendOnce } from '@/core/async/sendOnce'
import type { StoredRecord } from '@/core/storage/storedRecord'
import { getTaskChange } from '../changes/taskChange'
import { createDeviceTask, insertIntoSchedule, publishAd, type Published } from '../publishing'
import type { PendingChange } from './pendingChange'
import { hasClientErrorCode, isChangeNotFound, orDuplicate, type Duplicate } from './refusal'

/** What became of a change to what a display plays. */
export type Publication = Published | Duplicate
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

const send = (change: PendingChange): Promise<Publication> =>
  orDuplicate(post(change).then(({ data }) => data))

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
