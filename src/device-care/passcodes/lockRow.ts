import { asRecord, isId } from '@/core/records'
import type { CareRow } from '../useCareList'
import { lockStatus, type SettingsLock } from './settingsLock'

export type LockRow = CareRow<SettingsLock>

export const isSelectable = ({ state }: LockRow) => lockStatus(state) !== 'unsupported'

interface LockChoice {
  deviceId: number
  /** At which the merchant saw it. */
  revision: number
}

export const lockChoice = (row: LockRow): LockChoice | null =>
  isSelectable(row) ? { deviceId: row.id, revision: row.state.revision } : null

export function readLockChoice(value: unknown): LockChoice | null {
  const { deviceId, revision } = asRecord(value)
  return isId(deviceId) && Number.isSafeInteger(revision) && Number(revision) >= 0
    ? { deviceId, revision: Number(revision) }
    : null
}
