import { sendOnce } from '@/core/async/sendOnce'
import { errorCode, isClientError } from '@/core/http/errors'
import type { StoredRecord } from '@/core/storage/storedRecord'
import { envelopeErrorCode, orDuplicate, type Duplicate } from '../submission/refusal'
import type { PendingBatch } from './batchDraft'
import { createTaskBatch, getTaskBatch, type TaskBatch } from './taskBatch'

/** What a submission has become. */
export type BatchAnswer = { kind: 'batch'; batch: TaskBatch } | Duplicate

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

const send = ({ body, timeZone }: PendingBatch): Promise<BatchAnswer> =>
  orDuplicate(createTaskBatch(body, timeZone).then(({ data: batch }) => ({ kind: 'batch', batch })))

/** Null when the service knows nothing of it. */
export async function findBatch(batchId: string): Promise<TaskBatch | null> {
  try {
    return (await getTaskBatch(batchId)).data
  } catch (error) {
    if (errorCode(error) === 404 && envelopeErrorCode(error) === 'batch_not_found') return null
    throw error
  }
}
