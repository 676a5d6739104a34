import { path } from '@/core/http/path'
import { isRecord } from '@/core/records'
import { visitStorage } from '@/core/storage/phoneStorage'
import { storedRecord } from '@/core/storage/storedRecord'
import { loadPendingChange, type PendingBody } from '../changes/pendingChange'
import type { AttemptRecord } from '../submission/attemptRecord'

interface Task {
  deviceId: number
  scheduleId: number
}

/** Keeps the body alone; what else is known of the submission stands with the display's changes. */
export function attemptRecord(userId: number | undefined, { deviceId, scheduleId }: Task): AttemptRecord {
  const key = `task-media-pending:${userId ?? 0}:${scheduleId}`
  const bodies = storedRecord({ key, read: readBody, storage: 'session' })
  return {
    key,
    exists: () => visitStorage.read(key) !== null,
    read() {
      const body = bodies.read()
      if (!body) return null
      const returnTo = path`/devices/${deviceId}/tasks/${scheduleId}/media`
      const whole = { kind: 'insert', deviceId, scheduleId, body, returnTo, legacyKey: key } as const
      // Whether a review may hold it is not known then, so it counts as possible.
      return loadPendingChange(userId, body.requestId) ?? { ...whole, review: true }
    },
    write: ({ body }) => void bodies.write(body),
    remove: bodies.remove,
  }
}

function readBody(value: unknown): PendingBody | null {
  return isRecord(value) && typeof value.requestId === 'string' && value.requestId
    ? { ...value, requestId: value.requestId }
    : null
}
