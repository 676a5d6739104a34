import type { Hono } from 'hono'
import { done, refuse, type ServiceEnv } from '../core/answers'
import { Fields, readBody } from '../core/body'
import { isoTime, SECOND } from '../core/time'
import {
  DEFAULT_FEATURES,
  now,
  SWITCHED_ANSWERS,
  type Features,
  type Refused,
  type Switch,
  type World,
  type Worlds,
} from '../core/world'
import { offlineSince } from '../displays/playback'
import { controlPage } from './controlPage'
import { turnOff } from './switches'

const isFeature = (name: string): name is keyof Features => name in DEFAULT_FEATURES

function readAnswer(body: Fields): Switch['answer'] {
  const given = body.raw('answer')
  if (typeof given !== 'object' || given === null) return body.choice('answer', SWITCHED_ANSWERS)
  const { code = 400, message = '', data = null, status = 200 } = given as Partial<Refused>
  return { code, message, data, status }
}

function status(world: World) {
  return {
    world: world.id,
    time: isoTime(now(world)),
    features: world.features,
    displaysOffline: world.state.displays
      .filter((display) => display.offlineSince !== null)
      .map(({ id, name }) => ({ id, name })),
    switches: world.switches.map(({ method, path, answer }) => ({ method, path, answer })),
  }
}

/** For tests and for people trying the app; no merchant's phone calls these. */
export function controlRoutes(service: Hono<ServiceEnv>, worlds: Worlds): void {
  service.get('/service', (c) => c.html(controlPage))
  service.get('/service/status', (c) => done(c, status(c.get('world'))))
  service.get('/service/codes', (c) => done(c, c.get('world').codes))
  service.post('/service/reset', (c) => done(c, status(worlds.reset(c.get('world').id))))

  service.post('/service/clock', async (c) => {
    const world = c.get('world')
    world.state.clockAhead += (await readBody(c)).integer('forward') * SECOND
    return done(c, status(world))
  })

  // What a display knows of itself, for the phone's stand-in to show some of them nearby.
  service.get('/service/displays', (c) =>
    done(
      c,
      c.get('world').state.displays.map((display) => ({
        id: display.id,
        uniqueCode: display.uniqueCode,
        serialHash: display.serialHash,
        isBound: display.accountId !== null,
        isOnline: display.offlineSince === null,
        isAskedToListen: (display.listeningUntil ?? 0) > now(c.get('world')),
      })),
    ),
  )

  service.post('/service/displays', async (c) => {
    const world = c.get('world')
    const body = await readBody(c)
    const display = world.state.displays.find(({ id }) => id === body.integer('id'))
    if (!display) return refuse(404, 'notFound')
    if (body.has('storeId')) {
      display.storeId = body.integer('storeId')
      return done(c, status(world))
    }
    const from = offlineSince(world, display)
    const isOnline = body.raw('online') === true
    if (isOnline && from !== null) display.outages = [...(display.outages ?? []), { from, to: now(world) }]
    display.offlineSince = isOnline ? null : (from ?? now(world))
    return done(c, status(world))
  })

  service.post('/service/switches', async (c) => {
    const world = c.get('world')
    const body = await readBody(c)
    if (body.has('feature')) {
      const feature = body.text('feature')
      if (!isFeature(feature)) return refuse(400, 'invalidRequest')
      const value = body.raw('value')
      if (typeof value !== typeof DEFAULT_FEATURES[feature]) return refuse(400, 'invalidRequest')
      Object.assign(world.features, { [feature]: value })
      return done(c, status(world))
    }

    const path = body.has('path') ? body.text('path', { min: 1 }) : '**'
    const method = body.has('method') ? body.text('method').toUpperCase() : '*'
    const isSame = (other: Switch) =>
      (path === '**' || other.path === path) && (method === '*' || other.method === method)
    turnOff(world, isSame)
    if (body.raw('answer') !== 'off') {
      const after = body.has('after') ? body.integer('after') : 0
      const times = body.has('times') ? body.integer('times', { min: 1 }) : Infinity
      let release = () => {}
      const off = new Promise<void>((resolve) => (release = resolve))
      world.switches.unshift({ method, path, answer: readAnswer(body), after, times, off, turnOff: release })
    }
    return done(c, status(world))
  })
}
