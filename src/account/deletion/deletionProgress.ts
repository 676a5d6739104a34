import { isRecord } from '@/core/records'
import { storedRecord, userKey, type StoredRecord } from '@/core/storage/storedRecord'
import { readMethod, type DeletionMethod } from './deletionStatus'

/** How far a merchant has come with deleting the account. What proves the owner is never stored. */
export interface DeletionProgress {
  method: DeletionMethod
  /** When the last code was sent, and when the next one may be. */
  sentAt?: number
  resendAt?: number
  /** How long the code is valid. */
  minutes?: number
  maskedEmail?: string
}

const numberOf = (value: unknown) => (typeof value === 'number' ? value : undefined)

function read(value: unknown): DeletionProgress | null {
  const method = isRecord(value) && readMethod(value.method)
  if (!method) return null
  const { sentAt, resendAt, minutes, maskedEmail } = value
  return {
    method,
    sentAt: numberOf(sentAt),
    resendAt: numberOf(resendAt),
    minutes: numberOf(minutes),
    maskedEmail: typeof maskedEmail === 'string' ? maskedEmail : undefined,
  }
}

export function deletionProgressOf(userId: number | undefined): StoredRecord<DeletionProgress> {
  return storedRecord({ key: userKey('tarvo-account-deletion-v1', userId), storage: 'session', read })
}

/** The verification has begun: the owner can go on with it after a reload. */
export function hasBegun(progress: DeletionProgress | null, method: DeletionMethod): boolean {
  return progress?.method === method && (method !== 'email' || progress.sentAt !== undefined)
}
