import type { Hono } from 'hono'
import type { SettingsLock as ListedLock, SettingsLockChange } from '@/device-care/passcodes/settingsLock'
import { isPassword, hashPassword } from '../account/passwords'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { flag, matching, record, text, whole } from '../core/checks'
import { mine } from '../core/owner'
import { readQuery } from '../core/query'
import { isoTime, MINUTE, SECOND } from '../core/time'
import { now, type World } from '../core/world'
import { isTooOld } from './appVersions'
import { ownDisplay } from './displays'
import { afterOnline } from './onlineTime'
import { offlineSince } from './playback'
import type { Display, SettingsLock } from './records'

const CONFIRMATION = 4 * SECOND
const MOST_TRIES = 5
const LOCKOUT = 15 * MINUTE

const change = record(
  { enabled: flag, expectedRevision: whole() },
  { password: text(), currentPassword: text({ max: 12 }), accountPassword: text({ max: 64 }) },
)

const STATUSES = {
  settings_unsupported: 409,
  settings_changed: 409,
  settings_pending: 409,
  settings_unchanged: 409,
  settings_not_pending: 409,
  settings_locked: 423,
  // A 401 would sign the merchant out.
  settings_password_invalid: 422,
  account_password_invalid: 422,
  invalid_settings_password: 400,
  invalid_settings_change: 400,
} as const

/** With what the display has confirmed by now. */
function lockOf(world: World, display: Display): SettingsLock {
  const { settingsLocks } = world.state
  let lock = settingsLocks.find(({ displayId }) => displayId === display.id)
  if (!lock) {
    const none = { revision: 0, passcodeHash: null, pending: null, wrongTries: 0, lockedUntil: 0 }
    lock = { displayId: display.id, ...none }
    settingsLocks.push(lock)
  }
  const { pending } = lock
  if (pending && afterOnline(display, pending.since, CONFIRMATION) <= now(world))
    Object.assign(lock, { passcodeHash: pending.passcodeHash, pending: null })
  return lock
}

function listedLock(world: World, display: Display): ListedLock {
  const { revision, passcodeHash, pending, lockedUntil } = lockOf(world, display)
  return {
    deviceId: display.id,
    revision,
    enabled: passcodeHash !== null,
    supported: !isTooOld(display),
    pending: pending && { enabled: pending.passcodeHash !== null, source: pending.source },
    lockedUntil: lockedUntil > now(world) ? isoTime(lockedUntil) : null,
    online: offlineSince(world, display) === null,
  }
}

/** The app reads why from the body of a real HTTP error, with the state that the change met. */
function refuseChange(c: Call, display: Display, errorCode: keyof typeof STATUSES): never {
  const status = listedLock(c.get('world'), display)
  const until = errorCode === 'settings_locked' ? { lockedUntil: status.lockedUntil } : {}
  const code = STATUSES[errorCode]
  return refuse(code, 'settingsLockRefused', { errorCode, status, ...until }, code)
}

/** By the passcode in force, or by the account's password where that is forgotten. */
async function verify(c: Call, display: Display, sent: SettingsLockChange): Promise<void> {
  const world = c.get('world')
  const lock = lockOf(world, display)
  const { currentPassword, accountPassword } = sent
  if ((currentPassword === undefined) === (accountPassword === undefined))
    refuseChange(c, display, 'invalid_settings_change')
  if (accountPassword !== undefined) {
    const isOwner = await isPassword(accountPassword, c.get('account').passwordHash)
    return isOwner ? undefined : refuseChange(c, display, 'account_password_invalid')
  }
  if (lock.lockedUntil > now(world)) refuseChange(c, display, 'settings_locked')
  if (await isPassword(currentPassword ?? '', lock.passcodeHash)) return
  if (++lock.wrongTries < MOST_TRIES) refuseChange(c, display, 'settings_password_invalid')
  Object.assign(lock, { wrongTries: 0, lockedUntil: now(world) + LOCKOUT })
  refuseChange(c, display, 'settings_locked')
}

/** A display that goes to somebody else forgets its passcode, once it hears of that. */
export function releaseLock(world: World, display: Display): void {
  const lock = lockOf(world, display)
  if (lock.passcodeHash === null && lock.pending === null) return
  lock.revision++
  lock.pending = { passcodeHash: null, source: 'unbind', since: now(world) }
}

export function settingsLockRoutes(api: Hono<ServiceEnv>): void {
  api.get('/devices/settings-locks', (c) => {
    const world = c.get('world')
    return done(
      c,
      mine(c, world.state.displays).map((display) => listedLock(world, display)),
    )
  })

  api.get('/devices/:id{[0-9]+}/settings-lock', (c) => done(c, listedLock(c.get('world'), ownDisplay(c))))

  api.put('/devices/:id{[0-9]+}/settings-lock/password', async (c) => {
    const world = c.get('world')
    const display = ownDisplay(c)
    const sent = (await readBody(c)).as<SettingsLockChange>(change)
    const lock = lockOf(world, display)
    if (isTooOld(display)) refuseChange(c, display, 'settings_unsupported')
    if (lock.pending?.source === 'merchant') refuseChange(c, display, 'settings_pending')
    if (sent.expectedRevision !== lock.revision) refuseChange(c, display, 'settings_changed')
    if (sent.enabled ? !/^[0-9]{6,12}$/.test(sent.password ?? '') : sent.password !== undefined)
      refuseChange(c, display, sent.enabled ? 'invalid_settings_password' : 'invalid_settings_change')
    const isProtected = lock.passcodeHash !== null && lock.pending === null
    if (!isProtected && !sent.enabled) refuseChange(c, display, 'settings_unchanged')
    if (isProtected) await verify(c, display, sent)

    const passcodeHash = sent.enabled ? hashPassword(sent.password ?? '') : null
    lock.revision++
    lock.pending = { passcodeHash, source: 'merchant', since: now(world) }
    Object.assign(lock, { wrongTries: 0, lockedUntil: 0 })
    return done(c, listedLock(world, display))
  })

  api.delete('/devices/:id{[0-9]+}/settings-lock/pending', (c) => {
    const world = c.get('world')
    const display = ownDisplay(c)
    const { expectedRevision } = readQuery<{ expectedRevision: string }>(c, {
      expectedRevision: matching(/^\d{1,15}$/),
    })
    const lock = lockOf(world, display)
    if (lock.pending?.source !== 'merchant') refuseChange(c, display, 'settings_not_pending')
    if (Number(expectedRevision) !== lock.revision) refuseChange(c, display, 'settings_changed')
    lock.revision++
    lock.pending = null
    return done(c, listedLock(world, display))
  })
}
