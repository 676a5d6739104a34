import { isId, isRecord } from '@/core/records'
import { visitStorage } from '@/core/storage/phoneStorage'
import { storedRecord } from '@/core/storage/storedRecord'
import type { PendingChange } from '../changes/pendingChange'
import type { AttemptRecord } from '../submission/attemptRecord'

export function attemptRecord(userId: number | undefined, deviceId: number): AttemptRecord {
  const key = `device-task-unknown:${userId ?? 0}:${deviceId}`
  return {
    key,
    ...storedRecord({ key, read: readAttempt, storage: 'session' }),
    exists: () => visitStorage.read(key) !== null,
  }
}

export function readAttempt(value: unknown): PendingChange | null {
  if (!isRecord(value) || !isRecord(value.body) || typeof value.body.requestId !== 'string') return null
  const isWhole = value.kind === 'task' || (value.kind === 'insert' && isId(value.scheduleId))
  return isWhole ? (value as unknown as PendingChange) : null
}
