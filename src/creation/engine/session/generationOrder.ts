import { sendOnce, type Attempt } from '@/core/async/sendOnce'
import { isId, isRecord } from '@/core/records'
import { MONTH, storedRecord } from '@/core/storage/storedRecord'
import { findGeneration, type GenerationTask, type GenTaskStatus } from '@/generation/api'
import { beginGeneration } from '@/generation/beginGeneration'

/** What the merchant has confirmed and pays for. Sent again with the same id, it is the same generation. */
export interface GenerationOrder extends Attempt {
  /** The ad's latest generation before it: whatever is newer is the answer to this order. */
  afterTaskId: number
  kind: 'generate' | 'layout'
  body: { requestId: string }
  adName: string
  templateKey?: string
}

function readOrder(value: unknown): GenerationOrder | null {
  if (!isRecord(value) || !isRecord(value.body) || typeof value.body.requestId !== 'string') return null
  const isKnown = value.kind === 'generate' || value.kind === 'layout'
  return isKnown ? (value as unknown as GenerationOrder) : null
}

/** A generation of the ad, whoever began it. */
export type FoundTask = Pick<GenerationTask, 'id' | 'errorMsg' | 'stage' | 'createdAt'> & {
  status: GenTaskStatus
}

/** Pays once for what an ad is to become. */
export function orderOnce(userId: number | undefined, adId: number) {
  return sendOnce({
    record: storedRecord({
      key: `creator-pending:${userId ?? 0}:${adId}`,
      read: readOrder,
      maxAge: MONTH,
    }),
    async send(order: GenerationOrder): Promise<FoundTask | null> {
      const { kind, body, adName, templateKey, afterTaskId } = order
      const isLayout = kind === 'layout'
      const task = await beginGeneration({ adId, adName, templateKey, request: body, isLayout })
      if (!task || task.taskId <= afterTaskId) return null
      const { taskId, status, stage, errorMsg } = task
      return { id: taskId, status, stage, errorMsg }
    },
    async find({ afterTaskId }) {
      const task = await findGeneration(adId)
      return task && isId(task.id) && task.id > afterTaskId ? task : null
    },
  })
}
