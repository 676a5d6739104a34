import { expect, it } from 'vitest'
import {
  hasArrived,
  isValidPasscode,
  lockDescriptionKeys,
  lockStatus,
  matchesLockFilter,
  readSettingsLock,
  type SettingsLock,
} from './settingsLock'

const lock = (given: Partial<SettingsLock> = {}): SettingsLock => ({
  deviceId: 21,
  revision: 4,
  enabled: false,
  supported: true,
  pending: null,
  lockedUntil: null,
  online: true,
  ...given,
})
const setting = { enabled: true, source: 'merchant' } as const
const turningOff = { enabled: false, source: 'merchant' } as const
const release = { enabled: false, source: 'unbind' } as const

it.each<[Partial<SettingsLock>, string, string]>([
  [{}, 'unprotected', 'unprotected'],
  [{ enabled: true }, 'protected', 'protected'],
  [{ enabled: true, supported: false }, 'unsupported', 'unsupported'],
  [{ pending: setting, supported: false }, 'pending', 'pendingNotYet waitOnline'],
  [{ pending: turningOff, enabled: true, online: false }, 'pending', 'pendingKeeps waitOffline'],
  [{ pending: release, supported: false }, 'releasing', 'releasing'],
])('%o is %s', (given, status, sentences) => {
  expect(lockStatus(lock(given))).toBe(status)
  expect(lockDescriptionKeys(lock(given))).toEqual(sentences.split(' ').map((name) => `lock.desc.${name}`))
  const filter = status === 'releasing' ? 'pending' : status
  const others = ['pending', 'protected', 'unprotected', 'unsupported'] as const
  expect(others.filter((one) => matchesLockFilter(lock(given), one))).toEqual([filter])
})

it.each([
  ['nothing came', { revision: 4 }, false],
  ['it waits for the display', { revision: 5, pending: setting }, true],
  ['the display has confirmed it', { revision: 5, enabled: true }, true],
  ['somebody else turned protection off', { revision: 5, pending: turningOff, enabled: true }, false],
  ['the display was unbound', { revision: 5, pending: release, enabled: true }, false],
  ['more has changed since', { revision: 6, pending: setting }, false],
])('after a lost answer a reading tells that %s', (_, read, arrived) => {
  expect(hasArrived({ enabled: true, expectedRevision: 4 }, lock(read))).toBe(arrived)
})

it.each(['', '12345', '1234567890123', '123 456', '١٢٣٤٥٦'])('"%s" is no passcode', (text) => {
  expect(isValidPasscode(text)).toBe(false)
})

it('takes a pending change of an unknown source for the merchant’s own', () => {
  const read = readSettingsLock({ ...lock(), pending: { enabled: true, source: 'support' } })
  expect(read && lockStatus(read)).toBe('pending')
})
