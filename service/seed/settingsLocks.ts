import { HOUR, MINUTE } from '../core/time'
import type { SettingsLock } from '../displays/records'

/** "Window left", "Counter" and every fourth display of the mall ask for the same passcode. */
export function seedSettingsLocks(start: number, passcodeHash: string): SettingsLock[] {
  const lock = (displayId: number, given: Partial<SettingsLock> = {}): SettingsLock => ({
    displayId,
    revision: 1,
    passcodeHash,
    pending: null,
    wrongTries: 0,
    lockedUntil: 0,
    ...given,
  })
  const since = start - HOUR
  return [
    lock(21),
    lock(23),
    ...Array.from({ length: 12 }, (_, index) => lock(504 + index * 4)),
    // Both are offline, and have not heard of it.
    lock(507, { passcodeHash: null, pending: { passcodeHash, source: 'merchant', since } }),
    lock(514, { revision: 2, pending: { passcodeHash: null, source: 'unbind', since } }),
    lock(502, { lockedUntil: start + 10 * MINUTE }),
  ]
}
