import { asRecord, fromJson, isRecord } from '@/core/records'
import { phoneStorage, visitStorage } from './phoneStorage'
import { workStorage } from './workStorage'

/** After which nobody waits for an answer any more. */
export const MONTH = 30 * 86_400_000

interface RecordRules<T> {
  key: string
  /** A valid record out of whatever was stored, or null. */
  read: (value: unknown) => T | null
  /** The phone, this visit, or the place of unfinished work. */
  storage?: 'local' | 'session' | 'work'
  /** Stamped on each write and asked for on each read. */
  version?: number
  /** Milliseconds since the last write after which the record counts as gone. */
  maxAge?: number
}

export interface StoredRecord<T> {
  read(): T | null
  /** False when the phone refuses to keep it beyond this visit. */
  write(value: T): boolean
  remove(): void
}

export function userKey(prefix: string, userId: number | undefined): string {
  return `${prefix}:${userId ?? 0}`
}

/** Removes all that the phone keeps for a user: their id is the first number in the names of such records. */
export function forgetRecordsOf(userId: number, isKept: (key: string) => boolean): void {
  for (const storage of [visitStorage, phoneStorage, workStorage()]) {
    for (const key of storage.keys('')) {
      const owner = key.split(':').find((part) => /^\d+$/.test(part))
      if (Number(owner) === userId && !isKept(key)) storage.remove(key)
    }
  }
}

/** Of the phone's records that have an age, those that were last written long ago are gone at the next start. */
export function forgetOldRecords(): void {
  for (const key of phoneStorage.keys('')) {
    const { updatedAt } = asRecord(fromJson(phoneStorage.read(key)))
    if (typeof updatedAt === 'number' && Date.now() - updatedAt > MONTH) phoneStorage.remove(key)
  }
}

const places = { local: () => phoneStorage, session: () => visitStorage, work: workStorage }

/** One record in the phone's storage. What does not read is absent. */
export function storedRecord<T>({
  key,
  read,
  storage = 'local',
  version,
  maxAge,
}: RecordRules<T>): StoredRecord<T> {
  const store = places[storage]()

  function isCurrent(value: unknown): boolean {
    if (version === undefined && maxAge === undefined) return true
    if (!isRecord(value) || (version !== undefined && value.version !== version)) return false
    return (
      maxAge === undefined || (typeof value.updatedAt === 'number' && Date.now() - value.updatedAt <= maxAge)
    )
  }

  return {
    read() {
      try {
        const value: unknown = JSON.parse(store.read(key) ?? 'null')
        return isCurrent(value) ? read(value) : null
      } catch {
        return null
      }
    },
    write(value) {
      const stamps = {
        ...(version === undefined ? {} : { version }),
        ...(maxAge === undefined ? {} : { updatedAt: Date.now() }),
      }
      const stamped = Object.keys(stamps).length ? { ...value, ...stamps } : value
      return store.write(key, JSON.stringify(stamped))
    },
    remove() {
      store.remove(key)
    },
  }
}
