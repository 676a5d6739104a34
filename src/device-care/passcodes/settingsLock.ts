import { asRecord, asText, isId, isRecord } from '@/core/records'

/** Whether a display asks for a passcode before its own settings open. The passcode itself is never part of it. */
export interface SettingsLock {
  deviceId: number
  /** Each change is made against one, and raises it by one. */
  revision: number
  /** What the display does now. */
  enabled: boolean
  supported: boolean
  /** What it has not confirmed yet. */
  pending: { enabled: boolean; source: 'merchant' | 'unbind' } | null
  /** After too many wrong passcodes none is checked before this moment. */
  lockedUntil: string | null
  online: boolean
}

export interface SettingsLockChange {
  enabled: boolean
  password?: string
  expectedRevision: number
  /** One of these where the display has a passcode. */
  currentPassword?: string
  accountPassword?: string
}

/** `deviceId` is missing where one display was asked about. */
export function readSettingsLock(value: unknown, deviceId = 0): SettingsLock | null {
  if (!isRecord(value) || !Number.isSafeInteger(value.revision)) return null
  const id = isId(value.deviceId) ? value.deviceId : deviceId
  if (!id) return null
  const { enabled, source } = asRecord(value.pending)
  return {
    deviceId: id,
    revision: Number(value.revision),
    enabled: value.enabled === true,
    supported: value.supported === true,
    pending: isRecord(value.pending)
      ? { enabled: enabled === true, source: source === 'unbind' ? 'unbind' : 'merchant' }
      : null,
    lockedUntil: asText(value.lockedUntil) || null,
    online: value.online === true,
  }
}

export type LockStatus = 'unsupported' | 'releasing' | 'pending' | 'protected' | 'unprotected'

export function lockStatus({ supported, pending, enabled }: SettingsLock): LockStatus {
  if (pending) return pending.source === 'unbind' ? 'releasing' : 'pending'
  if (!supported) return 'unsupported'
  return enabled ? 'protected' : 'unprotected'
}

/** It was unbound and has not forgotten its old passcode yet; a new one needs no proof. */
export const isLockReleasing = (lock: SettingsLock) => lockStatus(lock) === 'releasing'

/** No other change is taken until the display has confirmed this one, or the merchant has withdrawn it. */
export const hasMerchantPending = (lock: SettingsLock) => lockStatus(lock) === 'pending'

/** Whether a change has to be proven by the passcode in force, or by the account's password. */
export const needsProof = (lock: SettingsLock) => lock.enabled && !isLockReleasing(lock)

/** Whether a display comes and goes makes no difference to its passcode. */
export const isSameLock = (one: SettingsLock, other: SettingsLock) =>
  JSON.stringify({ ...one, online: other.online }) === JSON.stringify(other)

export const LOCK_FILTERS = ['all', 'pending', 'protected', 'unprotected', 'unsupported'] as const
export type LockFilter = (typeof LOCK_FILTERS)[number]

export function matchesLockFilter(lock: SettingsLock, filter: LockFilter): boolean {
  const status = lockStatus(lock)
  return filter === 'all' || filter === status || (filter === 'pending' && status === 'releasing')
}

/** The sentences that describe it. */
export function lockDescriptionKeys(lock: SettingsLock): string[] {
  const status = lockStatus(lock)
  if (status !== 'pending') return [`lock.desc.${status}`]
  return [
    lock.enabled ? 'lock.desc.pendingKeeps' : 'lock.desc.pendingNotYet',
    lock.online ? 'lock.desc.waitOnline' : 'lock.desc.waitOffline',
  ]
}

export const PASSCODE_MAX = 12
export const isValidPasscode = (text: string) => /^[0-9]{6,12}$/.test(text)

/** When a passcode is checked again, or null when one is. */
export function lockedUntil({ lockedUntil: until }: Pick<SettingsLock, 'lockedUntil'>, now: number) {
  return until !== null && Date.parse(until) > now ? until : null
}

/**
 * What became of a change without an answer, as a later reading tells. Passcodes are kept nowhere, so it cannot be sent
 * again to find out. The display may have confirmed it already.
 */
export function hasArrived(
  { expectedRevision, enabled }: Pick<SettingsLockChange, 'expectedRevision' | 'enabled'>,
  lock: SettingsLock,
): boolean {
  const isNext = lock.revision === expectedRevision + 1
  return isNext && !isLockReleasing(lock) && (lock.pending ?? lock).enabled === enabled
}
