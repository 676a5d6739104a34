import { asRecord, fromJson, isRecord } from '@/core/records'
import { visitStorage } from '@/core/storage/phoneStorage'
import { storedRecord } from '@/core/storage/storedRecord'
import { reviewOfResponse } from '@/playback/reviews/heldForReview'
import { createDeviceTask, insertIntoSchedule, publishAd } from '../publishing'

/** A submission whose answer was lost, kept so that the very same request can be sent again. */
export interface PendingChange {
  kind: 'task' | 'insert' | 'publish'
  deviceId: number
  /** With the kind "insert": the task that takes the works. */
  scheduleId?: number
  /** With the kind "publish". */
  adId?: number
  /** Exactly as it was first sent. */
  body: PendingBody
  /** The address of the page that sent it. */
  returnTo: string
  /** Where that page keeps a copy of its own, as the body or as a record that holds it. */
  legacyKey: string
  /** The service looks at the content first. */
  review: boolean
  /** When the task must end, in ms, where the body only tells how many minutes it plays from now. */
  endsAt?: number
}

export interface PendingBody extends Record<string, unknown> {
  requestId: string
}

const KINDS: readonly unknown[] = ['task', 'insert', 'publish'] satisfies PendingChange['kind'][]

function pendingRecord(userId: number | undefined, requestId: string) {
  return storedRecord<PendingChange>({
    key: `task-change-pending:${userId ?? ''}:${requestId}`,
    storage: 'session',
    read: (value) =>
      isRecord(value) && KINDS.includes(value.kind) && asRecord(value.body).requestId === requestId
        ? (value as unknown as PendingChange)
        : null,
  })
}

export function savePendingChange(
  userId: number | undefined,
  requestId: string,
  change: PendingChange,
): void {
  pendingRecord(userId, requestId).write(change)
}

export function loadPendingChange(userId: number | undefined, requestId: string): PendingChange | null {
  return pendingRecord(userId, requestId).read()
}

/** With the copy of the page that sent it, unless that page has begun another submission since. */
export function clearPendingChange(userId: number | undefined, requestId: string): void {
  const record = pendingRecord(userId, requestId)
  const legacyKey = record.read()?.legacyKey
  record.remove()
  if (!legacyKey) return
  const copy = asRecord(fromJson(visitStorage.read(legacyKey)))
  const copiedId = asRecord(copy.body).requestId ?? copy.requestId
  if (copiedId === requestId) visitStorage.remove(legacyKey)
}

/** Sends it once more. A failure says nothing new about the first time: `outcomeOfFailure` tells them apart. */
export async function resubmitPendingChange(change: PendingChange) {
  const { data } = await sendChange(change)
  return {
    operationId: data?.operationId || change.body.requestId,
    review: reviewOfResponse(data),
  }
}

export function sendChange({ kind, deviceId, scheduleId = 0, adId = 0, body }: PendingChange) {
  switch (kind) {
    case 'task':
      return createDeviceTask(deviceId, body)
    case 'insert':
      return insertIntoSchedule(scheduleId, body)
    case 'publish':
      return publishAd(adId, body)
  }
}

/**
 * Whether a task that starts at once would still end when the merchant wants it to: the service counts its minutes
 * from the moment when it is asked.
 */
export function isInTime(
  { endsAt, body }: Pick<PendingChange, 'endsAt' | 'body'>,
  now = Date.now(),
): boolean {
  const minutes = Number(body.durationMinutes)
  return !endsAt || !minutes || now + minutes * 60_000 <= endsAt
}
