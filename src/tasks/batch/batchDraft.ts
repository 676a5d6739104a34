import type { Attempt } from '@/core/async/sendOnce'
import { asRecord, asText, isId, isRecord, readEach } from '@/core/records'
import { newRequestId } from '@/core/requestId'
import { storedRecord, type StoredRecord } from '@/core/storage/storedRecord'
import { keptNames } from '@/core/storage/workStorage'
import { readKeptForm, type KeptForm } from '../form/keptForm'
import type { TimingBody } from '../form/timing'
import { batchKeys } from '../submission/keptPublications'
import { readRejectedTargets, type RejectedTarget } from './batchTargets'
import type { ConflictChoice } from './conflictChoice'
import type { BatchSubmission, BatchTarget } from './taskBatch'

const DAY = 86_400_000

/** A batch on its way from the choice of displays to its result. It outlives a reload and a look at another page. */
export interface BatchDraft {
  /** The address of the page where the displays were chosen. */
  source: string
  targets: readonly BatchTarget[]
  stage: 'form' | 'review' | 'rejected' | 'result'
  /** The times for which the displays were planned last. */
  planned: TimingBody | null
  /** By display. */
  choices: Readonly<Record<number, ConflictChoice>>
  /** Of the last submission; empty before the first. */
  batchId: string
  pending: PendingBatch | null
  rejected: readonly RejectedTarget[] | null
  draft: KeptForm | null
  /** It was discarded, or has been published: only its own address leads to it. */
  isDone?: boolean
  /** When it was written last. */
  updatedAt?: number
}

/** A submission that nobody knows the outcome of. */
export interface PendingBatch extends Attempt {
  body: BatchSubmission
  /** When its tasks must end, in ms, where the body only tells how many minutes they play from now. */
  endsAt?: number
  /** The zone of its times. */
  timeZone?: string
}

export function readTarget(value: unknown): BatchTarget | null {
  const { deviceId, storeId } = asRecord(value)
  return isId(deviceId) && isId(storeId) ? { deviceId, storeId } : null
}

/** The displays of a list, each once. */
function readTargets(value: unknown): BatchTarget[] {
  const targets = readEach(value, readTarget)
  return targets.filter(
    ({ deviceId }, place) => targets.findIndex((one) => one.deviceId === deviceId) === place,
  )
}

const STAGES = ['form', 'review', 'rejected', 'result'] as const

function readDraft(value: unknown): BatchDraft | null {
  if (!isRecord(value) || !Array.isArray(value.targets)) return null
  const { planned, choices, pending, rejected } = value
  return {
    source: asText(value.source) || '/devices/schedule',
    targets: readTargets(value.targets),
    stage: STAGES.find((stage) => stage === value.stage) ?? 'form',
    planned: isRecord(planned) ? (planned as unknown as TimingBody) : null,
    choices: asRecord(choices) as BatchDraft['choices'],
    batchId: asText(value.batchId),
    pending: isRecord(pending) && isRecord(pending.body) ? (pending as unknown as PendingBatch) : null,
    rejected: Array.isArray(rejected) ? readRejectedTargets(rejected) : null,
    draft: readKeptForm(value.draft),
    isDone: value.isDone === true,
    updatedAt: Number(value.updatedAt),
  }
}

const recordOf = (userId: number, id: string) =>
  storedRecord<BatchDraft>({
    key: batchKeys(userId) + id,
    storage: 'work',
    maxAge: DAY,
    read: readDraft,
  })

/** The id of the new draft, or null when the phone cannot keep it: a batch must find its outcome after a reload. */
export function createBatchDraft(
  userId: number,
  source: string,
  targets: readonly BatchTarget[],
): string | null {
  const id = newRequestId()
  const nothingYet = { planned: null, choices: {}, batchId: '', pending: null, rejected: null, draft: null }
  if (saveBatchDraft(userId, id, { source, targets, stage: 'form', ...nothingYet })) return id
  removeBatchDraft(userId, id)
  return null
}

export function loadBatchDraft(userId: number | undefined, id: unknown): BatchDraft | null {
  if (!userId || typeof id !== 'string' || !id) return null
  const draft = recordOf(userId, id).read()
  if (!draft) removeBatchDraft(userId, id)
  return draft
}

/** All that are kept for this merchant, by their ids. */
export function batchDrafts(userId: number): (readonly [id: string, draft: BatchDraft])[] {
  return keptNames(batchKeys(userId)).flatMap((id) => {
    const draft = loadBatchDraft(userId, id)
    return draft ? [[id, draft] as const] : []
  })
}

const inOrder = (targets: readonly BatchTarget[]) =>
  targets
    .map(({ deviceId, storeId }) => `${deviceId}:${storeId}`)
    .sort()
    .join()

/** The batch for the same displays that the merchant left last, unless it was discarded or published. */
export function unfinishedBatch(userId: number, targets: readonly BatchTarget[]): string | undefined {
  return batchDrafts(userId)
    .filter(([, { isDone, stage, pending, draft, targets: its }]) => {
      const isOpen = pending !== null || (!isDone && stage !== 'result' && draft?.selectedIds.length)
      return isOpen && inOrder(its) === inOrder(targets)
    })
    .sort(([, a], [, b]) => Number(a.updatedAt) - Number(b.updatedAt))
    .at(-1)?.[0]
}

/** False when a reload will find nothing of it. An older state would publish once more what was sent since. */
export function saveBatchDraft(userId: number, id: string, draft: BatchDraft): boolean {
  const record = recordOf(userId, id)
  if (record.write(draft)) return true
  record.remove()
  return record.write(draft)
}

export function removeBatchDraft(userId: number, id: string): void {
  recordOf(userId, id).remove()
}

/** The submission of a batch whose page is not open. */
export function pendingBatch(userId: number, id: string): StoredRecord<PendingBatch> {
  function write(pending: PendingBatch | null): boolean {
    const draft = loadBatchDraft(userId, id)
    return draft !== null && saveBatchDraft(userId, id, { ...draft, pending, isDone: !pending })
  }
  return { read: () => loadBatchDraft(userId, id)?.pending ?? null, write, remove: () => void write(null) }
}
