import type { Attempt } from '@/core/async/sendOnce'
import { asRecord, asText, fromJson, isId, isRecord } from '@/core/records'
import { path } from '@/core/http/path'
import { phoneStorage } from '@/core/storage/phoneStorage'
import { MONTH, storedRecord, type StoredRecord } from '@/core/storage/storedRecord'
import { workStorage } from '@/core/storage/workStorage'
import { changeKeys } from './keptPublications'

/** A change to what a display plays, kept from before it is sent until its outcome is known. */
export interface PendingChange extends Attempt {
  kind: 'task' | 'insert' | 'publish'
  deviceId: number
  /** With the kind "insert": the task that takes the works. */
  scheduleId?: number
  /** With the kind "publish". */
  adId?: number
  /** That of the task. */
  name?: string
  /** Exactly as it was first sent. */
  body: PendingBody
  /** The address of the page that sent it. */
  returnTo: string
  /** Where that page keeps a copy of its own. */
  legacyKey: string
  /** The service looks at the content first. */
  review: boolean
  /** When the task must end, in ms, where the body does not tell it. */
  endsAt?: number
  /** The zone of its times, where it has any. */
  timeZone?: string
}

export interface PendingBody extends Record<string, unknown> {
  requestId: string
}

function readPendingChange(value: unknown): PendingChange | null {
  if (!isRecord(value) || !isId(value.deviceId) || typeof value.returnTo !== 'string') return null
  const { requestId } = asRecord(value.body)
  const isComplete =
    value.kind === 'task' ||
    (value.kind === 'insert' && isId(value.scheduleId)) ||
    (value.kind === 'publish' && isId(value.adId))
  return isComplete && typeof requestId === 'string' && requestId ? (value as unknown as PendingChange) : null
}

/** The change that was sent under this id. It goes together with the copy of its page. */
export function pendingChange(userId: number | undefined, requestId: string): StoredRecord<PendingChange> {
  const record = storedRecord({
    key: changeKeys(userId) + requestId,
    maxAge: MONTH,
    read(value) {
      const change = readPendingChange(value)
      return change?.body.requestId === requestId ? change : null
    },
  })
  // Another window may settle it, and leaves the copy of this one's page.
  const first = record.read()
  return {
    ...record,
    remove() {
      const { legacyKey = '' } = record.read() ?? first ?? {}
      record.remove()
      // The page may have begun another submission since.
      if (legacyKey && readCopy(legacyKey)?.requestId === requestId) workStorage().remove(legacyKey)
    },
  }
}

/** All that the phone keeps for this merchant, whichever window sent them. */
export function pendingChanges(userId: number | undefined): PendingChange[] {
  const start = changeKeys(userId)
  const ids = phoneStorage.keys(start).map((key) => key.slice(start.length))
  return ids.flatMap((id) => pendingChange(userId, id).read() ?? [])
}

/** A page's copy is the body alone or a record that holds it. */
function readCopy(key: string): PendingBody | null {
  const copy = asRecord(fromJson(workStorage().read(key)))
  const body = isRecord(copy.body) ? copy.body : copy
  return typeof body.requestId === 'string' && body.requestId ? (body as PendingBody) : null
}

/** A page that publishes. */
export interface Publisher {
  deviceId: number
  /** With the task whose content it changes. */
  scheduleId?: number
}

/** The last change that a page sent. Its own copy names the one that is kept with everything that is known of it. */
export function lastChange(userId: number | undefined, { deviceId, scheduleId }: Publisher) {
  const key = scheduleId
    ? `task-media-pending:${userId ?? 0}:${scheduleId}`
    : `device-task-unknown:${userId ?? 0}:${deviceId}`

  function read(): PendingChange | null {
    const body = readCopy(key)
    return body && (pendingChange(userId, body.requestId).read() ?? readAlone(body))
  }

  /**
   * Another window may have settled the change, and the copy is enough to ask about it. As it does not say when its task
   * must end, only one without an end can be sent again.
   */
  function readAlone(body: PendingBody): PendingChange | null {
    const device = path`/devices/${deviceId}`
    const page = { deviceId, legacyKey: key, review: false, endsAt: 1, body }
    return readPendingChange(
      scheduleId
        ? { ...page, kind: 'insert', scheduleId, returnTo: `${device}/tasks/${scheduleId}/media` }
        : { ...asRecord(fromJson(workStorage().read(key))), ...page, returnTo: `${device}/new-task` },
    )
  }

  return {
    /** Something was sent, even where it can no longer be read what. */
    exists: () => workStorage().read(key) !== null,
    read,
    write(change: PendingChange): boolean {
      const { kind, body } = change
      const copy = scheduleId ? body : { kind, scheduleId: change.scheduleId, body }
      workStorage().write(key, JSON.stringify(copy))
      return pendingChange(userId, body.requestId).write({ ...change, legacyKey: key })
    },
    remove(): void {
      const change = read()
      if (change) pendingChange(userId, change.body.requestId).remove()
      workStorage().remove(key)
    },
  }
}

/**
 * Whether a task that starts at once would still end when the merchant wants it to: the service counts its minutes
 * from the moment when it is asked.
 */
export function isInTime({ endsAt, body }: { endsAt?: number; body: object }, now = Date.now()): boolean {
  const minutes = Number(asRecord(body).durationMinutes)
  return !endsAt || !minutes || now + minutes * 60_000 <= endsAt
}

/** Its time has passed, so that nobody wants it any more. */
export function isOver({ endsAt, body }: { endsAt?: number; body: object }, now = Date.now()): boolean {
  const { startTime, durationMinutes, resolution } = asRecord(body)
  // A queued task waits for others, however long.
  const start = resolution === 'queue' ? NaN : Date.parse(asText(startTime).replace(' ', 'T'))
  return now > (endsAt ?? start + Number(durationMinutes) * 60_000)
}
