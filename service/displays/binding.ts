import type { Hono } from 'hono'
import { done, readBody, refuse, type Call, type Fields, type ServiceEnv } from '../core/answers'
import { displayOf } from './displays'
import type { Display } from './records'
import { now, type World } from '../core/world'

const CODE_RULE = /^[\w-]{1,128}$/
const ATTEMPT_LIFE = 180_000

/** The app reads these refusals from the body of a real HTTP error. */
const refuseBinding = (status: 400 | 404 | 409, errorCode: string): never =>
  refuse(status, status === 409 ? 'displayTaken' : 'notFound', { errorCode }, status)

function findDisplay(world: World, code: string): Display | undefined {
  return world.state.displays.find(({ uniqueCode }) => uniqueCode === code)
}

function readCode(code: string | undefined): string {
  return code && CODE_RULE.test(code) ? code : refuse(400, 'invalidRequest', { field: 'uniqueCode' })
}

function lookUp(c: Call, display: Display | undefined) {
  if (!display) return { status: 'not_found' }
  const { accountId, storeId, orientation, screenResolution, pairing } = display
  if (accountId === c.get('account').id) {
    const store = c.get('world').state.stores.find(({ id }) => id === storeId)
    return { status: 'bound_to_you', storeName: store?.name ?? '' }
  }
  if (accountId !== null) return { status: 'bound' }
  if (pairing === 'unregistered') return { status: 'not_registered' }
  return { status: 'bindable', orientation, screenResolution }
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
    const attempt = {
      id: crypto.randomUUID(),
      accountId: c.get('account').id,
      uniqueCode,
      until: now(world) + ATTEMPT_LIFE,
    }
    const others = world.state.bindingAttempts.filter(({ until }) => until > now(world))
    world.state.bindingAttempts = [...others, attempt]
    return done(c, { attemptId: attempt.id, terminalSupported: display.screenResolution !== '' })
  })

  api.delete('/devices/binding-attempts/:attemptId', (c) => {
    const { state } = c.get('world')
    const isNamed = (id: string, accountId: number) =>
      id === c.req.param('attemptId') && accountId === c.get('account').id
    state.bindingAttempts = state.bindingAttempts.filter(({ id, accountId }) => !isNamed(id, accountId))
    return done(c)
  })

  api.post('/devices/bind', async (c) => {
    const world = c.get('world')
    const { state } = world
    const accountId = c.get('account').id
    const body = await readBody(c)
    const uniqueCode = readCode(body.words('uniqueCode'))
    const details = readDetails(body)

    const storeId = Number(body.raw('storeId'))
    const isOwnStore = state.stores.some((store) => store.id === storeId && store.accountId === accountId)
    if (!isOwnStore) refuseBinding(404, 'store_not_found')
    const display = findDisplay(world, uniqueCode)
    if (!display || display.pairing === 'unregistered' || display.pairing === 'code changes') {
      return refuseBinding(404, 'device_not_found')
    }
    if (display.accountId !== null || display.pairing === 'taken meanwhile') {
      return refuseBinding(409, 'device_already_bound')
    }
    if (body.has('attemptId')) {
      const id = body.words('attemptId')
      const isHeld = state.bindingAttempts.some(
        (attempt) =>
          attempt.id === id && attempt.accountId === accountId && attempt.uniqueCode === uniqueCode,
      )
      if (!isHeld) refuseBinding(400, 'invalid_binding')
    }
    const bound = state.displays.filter((one) => one.accountId === accountId).length
    if (bound >= world.features.deviceSlots)
      refuse(403, 'noDeviceSlot', { errorCode: 'device_quota_exceeded' })

    state.bindingAttempts = state.bindingAttempts.filter((attempt) => attempt.uniqueCode !== uniqueCode)
    Object.assign(display, details, { accountId, storeId })
    return done(c, displayOf(world, display))
  })
}
