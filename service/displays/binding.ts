import type { Hono } from 'hono'
import type { BindingAttempt, DeviceLookup } from '@/devices/api'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { type Fields, readBody } from '../core/body'
import { mine, own } from '../core/owner'
import { SECOND } from '../core/time'
import { now, type World } from '../core/world'
import { displayOf } from './displays'
import type { Display } from './records'

const CODE_RULE = /^[\w-]{1,128}$/
const ATTEMPT_LIFE = 180_000
const REGISTRATION = 5 * SECOND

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

function readCode(code: string | undefined): string {
  return code && CODE_RULE.test(code) ? code : refuse(400, 'invalidRequest', { field: 'uniqueCode' })
}

/** A new display introduces itself to the service when it first gets online, which takes a moment. */
function isRegistered(world: World, { pairing, outages }: Display): boolean {
  if (pairing !== 'once online') return pairing !== 'unregistered'
  const [beforeFirstOnline] = outages ?? []
  return beforeFirstOnline !== undefined && now(world) >= beforeFirstOnline.to + REGISTRATION
}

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

function readDetails(body: Fields): Pick<Display, 'name' | 'orientation' | 'placement'> {
  const name = body.words('name')
  const placement = body.words('placement')
  if (!name || [...name].length > 30 || [...placement].length > 40) refuse(400, 'bindingInvalid')
  return { name, placement, orientation: body.choice('orientation', ['portrait', 'landscape'] as const) }
}

export function bindingRoutes(api: Hono<ServiceEnv>): void {
  api.get('/devices/lookup', (c) =>
    done(c, lookUp(c, findDisplay(c.get('world'), readCode(c.req.query('code'))))),
  )

  api.post('/devices/binding-attempts', async (c) => {
    const world = c.get('world')
    const uniqueCode = readCode((await readBody(c)).words('uniqueCode'))
    const display = findDisplay(world, uniqueCode)
    if (!display || display.accountId !== null)
      return refuse(404, 'notFound', { errorCode: 'device_not_found' })
    const id = crypto.randomUUID()
    const valid = world.state.bindingAttempts.filter(({ until }) => until > now(world))
    const until = now(world) + ATTEMPT_LIFE
    world.state.bindingAttempts = [...valid, { id, accountId: c.get('account').id, uniqueCode, until }]
    const attempt: BindingAttempt = { attemptId: id, terminalSupported: display.screenResolution !== '' }
    return done(c, attempt)
  })

  api.delete('/devices/binding-attempts/:attemptId', (c) => {
    const { state } = c.get('world')
    const given = mine(c, state.bindingAttempts).find(({ id }) => id === c.req.param('attemptId'))
    state.bindingAttempts = state.bindingAttempts.filter((attempt) => attempt !== given)
    return done(c)
  })

  api.post('/devices/bind', async (c) => {
    const world = c.get('world')
    const { state } = world
    const body = await readBody(c)
    const uniqueCode = readCode(body.words('uniqueCode'))
    const details = readDetails(body)

    const { id: storeId } = own(c, state.stores, body.raw('storeId'), () => refuseBinding('store_not_found'))
    const display = findDisplay(world, uniqueCode)
    if (!display || !isRegistered(world, display) || display.pairing === 'code changes') {
      return refuseBinding('device_not_found')
    }
    if (display.accountId !== null || display.pairing === 'taken meanwhile') {
      return refuseBinding('device_already_bound')
    }
    if (body.has('attemptId')) {
      const attempt = mine(c, state.bindingAttempts).find(({ id }) => id === body.words('attemptId'))
      if (attempt?.uniqueCode !== uniqueCode) refuseBinding('invalid_binding')
    }
    if (mine(c, state.displays).length >= world.features.deviceSlots)
      refuse(403, 'noDeviceSlot', { errorCode: 'device_quota_exceeded' })

    state.bindingAttempts = state.bindingAttempts.filter((attempt) => attempt.uniqueCode !== uniqueCode)
    Object.assign(display, details, { accountId: c.get('account').id, storeId })
    return done(c, displayOf(world, display))
  })
}
