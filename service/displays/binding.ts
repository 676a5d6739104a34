/*
 * Takes a new display into a merchant's account. The app looks its code up, may start an attempt
 * that is kept for a while, and then binds the display with name, place and store. Lookup and
 * binding share findDisplay and isRegistered, but binding checks everything again, since the
 * display may have changed hands in between. The display's accountId decides whose it is; null
 * means it is free.
 */
import type { Hono } from 'hono'
import type { BindingAttempt, DeviceBinding, DeviceLookup } from '@/devices/api'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { matching, record, text, whole } from '../core/checks'
import { mine, own } from '../core/owner'
import { readQuery } from '../core/query'
import { SECOND } from '../core/time'
import { now, type World } from '../core/world'
import { displayOf, hanging, name, placement } from './displays'
import type { Display } from './records'

/**
 * Letters, digits, underscore and hyphen, 1 to 128 of them; all routes here that take a code check
 * it this way.
 */
const uniqueCode = matching(/^[\w-]{1,128}$/)
/**
 * The attempt is optional: a display can be bound without one.
 */
const binding = record(
  { uniqueCode, name, placement, storeId: whole(1), orientation: hanging },
  { attemptId: text({ min: 1 }) },
)
/**
 * Three minutes in milliseconds.
 */
const ATTEMPT_LIFE = 180_000
const REGISTRATION = 5 * SECOND

/**
 * Pairs each error code with its HTTP status and the text to show, so a new code needs an entry
 * here before refuseBinding accepts it.
 */
const REFUSALS = {
  store_not_found: [404, 'notFound'],
  device_not_found: [404, 'notFound'],
  device_already_bound: [409, 'displayTaken'],
  invalid_binding: [400, 'bindingInvalid'],
} as const

/** The app reads these refusals from the body of a real HTTP error. */
function refuseBinding(errorCode: keyof typeof REFUSALS): never {
  const [status, text] = REFUSALS[errorCode]
  return refuse(status, text, { errorCode }, status)
}

function findDisplay(world: World, code: string): Display | undefined {
  return world.state.displays.find(({ uniqueCode }) => uniqueCode === code)
}

/** A new display introduces itself to the service when it first gets online, which takes a moment. */
function isRegistered(world: World, { pairing, outages }: Display): boolean {
  // Just two values hold a display back: 'unregistered' for good, 'once online' until its first
  // connection. With other values, or none, it counts as registered.
  if (pairing !== 'once online') return pairing !== 'unregistered'
  // The first outage is taken as the time before the first connection. If it ended at 10:00:00,
  // the display is registered from 10:00:05 on; with no outage recorded it is not.
  const [beforeFirstOnline] = outages ?? []
  return beforeFirstOnline !== undefined && now(world) >= beforeFirstOnline.to + REGISTRATION
}

/**
 * Ownership is asked before registration, so a display that belongs to someone is told as bound
 * whatever its pairing says. Another merchant's display gives away neither store nor format.
 */
function lookUp(c: Call, display: Display | undefined): DeviceLookup {
  if (!display) return { status: 'not_found' }
  const { accountId, storeId, orientation, screenResolution } = display
  if (accountId === c.get('account').id) {
    const store = c.get('world').state.stores.find(({ id }) => id === storeId)
    return { status: 'bound_to_you', storeName: store?.name ?? '' }
  }
  if (accountId !== null) return { status: 'bound' }
  if (!isRegistered(c.get('world'), display)) return { status: 'not_registered' }
  return { status: 'bindable', orientation: orientation || undefined, screenResolution }
}

export function bindingRoutes(api: Hono<ServiceEnv>): void {
  api.get('/devices/lookup', (c) => {
    const { code } = readQuery<{ code: string }>(c, { code: uniqueCode })
    return done(c, lookUp(c, findDisplay(c.get('world'), code)))
  })

  api.post('/devices/binding-attempts', async (c) => {
    const world = c.get('world')
    const sent = (await readBody(c)).as<{ uniqueCode: string }>(record({ uniqueCode }))
    const display = findDisplay(world, sent.uniqueCode)
    if (!display || display.accountId !== null)
      return refuse(404, 'notFound', { errorCode: 'device_not_found' })
    const id = crypto.randomUUID()
    // Expired attempts are cleared out whenever a new one starts; no timer is needed for it.
    const valid = world.state.bindingAttempts.filter(({ until }) => until > now(world))
    const until = now(world) + ATTEMPT_LIFE
    world.state.bindingAttempts = [...valid, { id, accountId: c.get('account').id, ...sent, until }]
    const attempt: BindingAttempt = { attemptId: id, terminalSupported: display.screenResolution !== '' }
    return done(c, attempt)
  })

  api.delete('/devices/binding-attempts/:attemptId', (c) => {
    const { state } = c.get('world')
    // Looked for among the caller's own attempts, so one of another account stays. An unknown id
    // removes nothing and is still answered as done.
    const given = mine(c, state.bindingAttempts).find(({ id }) => id === c.req.param('attemptId'))
    state.bindingAttempts = state.bindingAttempts.filter((attempt) => attempt !== given)
    return done(c)
  })

  api.post('/devices/bind', async (c) => {
    const world = c.get('world')
    const { state } = world
    const { uniqueCode: code, attemptId, ...details } = (await readBody(c)).as<DeviceBinding>(binding)
    // Everything up to the slot count only checks; the records change after the last refusal, so a
    // refused binding leaves them as they were.
    own(c, state.stores, details.storeId, () => refuseBinding('store_not_found'))
    const display = findDisplay(world, code)
    // A display whose pairing is 'code changes' can be found by lookup and is then refused here,
    // which lets the app meet a code that has run out. 'taken meanwhile' below does the same for a
    // display lost to someone else.
    if (!display || !isRegistered(world, display) || display.pairing === 'code changes') {
      return refuseBinding('device_not_found')
    }
    if (display.accountId !== null || display.pairing === 'taken meanwhile') {
      return refuseBinding('device_already_bound')
    }
    const attempt = mine(c, state.bindingAttempts).find(({ id }) => id === attemptId)
    // A given attempt must be the caller's own and made for this very code; a missing one is no
    // obstacle.
    if (attemptId !== undefined && attempt?.uniqueCode !== code) refuseBinding('invalid_binding')
    // With 5 slots and 5 displays the next one is refused. This goes out without an HTTP status of
    // its own, so the app finds the 403 in the body of a 200.
    if (mine(c, state.displays).length >= world.features.deviceSlots)
      refuse(403, 'noDeviceSlot', { errorCode: 'device_quota_exceeded' })

    // Drops attempts of other accounts for this code too, since the display is no longer free.
    state.bindingAttempts = state.bindingAttempts.filter((other) => other.uniqueCode !== code)
    // The code and the attempt were split off before, so details brings just name, place, store
    // and orientation. Setting accountId is what makes the display bound.
    Object.assign(display, details, { accountId: c.get('account').id })
    return done(c, displayOf(world, display))
  })
}
