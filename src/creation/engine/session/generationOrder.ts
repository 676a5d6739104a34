import { sendOnce, type Attempt, type Outcome } from '@/core/async/sendOnce'
import { isNonRetryableError } from '@/core/http/errors'
import { asRecord, isId, isRecord } from '@/core/records'
import { MONTH, storedRecord } from '@/core/storage/storedRecord'
import { findGeneration, type GenerationTask, type GenTaskStatus } from '@/generation/api'
import { beginGeneration } from '@/generation/beginGeneration'

/** What the merchant has confirmed and pays for. Sent again with the same id, it is the same generation. */
export interface GenerationOrder extends Attempt {
  /** The ad's latest generation before it: whatever is newer is the answer to this order. */
  afterTaskId: number
  kind: 'generate' | 'layout'
  /** For the service; of a talk, also where in it the result is to stand. */
  body: { requestId: string; conversationId?: string; messageId?: string }
  adName: string
  templateKey?: string
  /** The display's task that it is for; empty for none. The answer may find the merchant at another one. */
  flow: string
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

/** FNV-1a in 64 bits: a long brief has room in an id. */
function digest(text: string): string {
  let hash = 0xcbf29ce484222325n
  for (const byte of new TextEncoder().encode(text))
    hash = BigInt.asUintN(64, (hash ^ BigInt(byte)) * 0x100000001b3n)
  return hash.toString(36)
}

/** The same brief has the same id on every phone and in every window, so that it is paid once. */
export const orderId = (adId: number, afterTaskId: number, input: string) =>
  `ad-${adId}-${afterTaskId}-${digest(input)}`

const isSameOrder = (one: GenerationOrder | null, other: GenerationOrder | null) =>
  one?.body.requestId === other?.body.requestId

/** Pays once for what an ad is to become. */
export function orderOnce(userId: number | undefined, adId: number) {
  const refusals = storedRecord({
    key: `creator-refusals:${userId ?? 0}:${adId}`,
    read: (value) => ({ count: Number(asRecord(value).count) || 0 }),
    maxAge: MONTH,
  })
  /** How often the service has said no. It may say so again to the same id: what is ordered next has another. */
  const refused = () => refusals.read()?.count ?? 0

  const stored = storedRecord({
    key: `creator-pending:${userId ?? 0}:${adId}`,
    read: readOrder,
    maxAge: MONTH,
  })
  const once = sendOnce<GenerationOrder, FoundTask>({
    record: {
      ...stored,
      // What another window has ordered since is not settled with it.
      remove: () => void (isSameOrder(stored.read(), once.open.value) && stored.remove()),
    },
    async send({ kind, body, adName, templateKey, flow, afterTaskId }) {
      const isLayout = kind === 'layout'
      const order = { adId, adName, templateKey, flow, request: body, isLayout }
      const task = await beginGeneration(order).catch((error) => {
        // Without the merchant's consent nothing was sent.
        const isHeard = !asRecord(asRecord(error).data).local
        if (isHeard && isNonRetryableError(error)) refusals.write({ count: refused() + 1 })
        throw error
      })
      if (!task || task.taskId <= afterTaskId) return null
      const { taskId, status, stage, errorMsg } = task
      return { id: taskId, status, stage, errorMsg }
    },
    async find({ afterTaskId }) {
      const task = await findGeneration(adId)
      return task && isId(task.id) && task.id > afterTaskId ? task : null
    },
  })

  /** True where another window has ordered something else of the ad: that comes to its end before anything is sent. */
  function takeUpOther(isOwn: (order: GenerationOrder) => boolean): boolean {
    const kept = stored.read()
    if (!kept || isOwn(kept)) return false
    once.open.value = kept
    return true
  }

  return {
    ...once,
    refused,
    takeUpOther,
    async submit(order: GenerationOrder): Promise<Outcome<GenerationOrder, FoundTask>> {
      return takeUpOther((kept) => isSameOrder(kept, order)) ? { kind: 'unknown' } : once.submit(order)
    },
  }
}
