import type { Hono } from 'hono'
import type { Device } from '@/core/api/devices'
import { done, donePage, refuse, without, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { mine, own } from '../core/owner'
import { isoTime } from '../core/time'
import { now, type World } from '../core/world'
import { HEARTBEAT, offlineSince, owedStops, schedulesOf, summaryOf } from './playback'
import type { Display } from './records'

const ORIENTATIONS = ['portrait', 'landscape'] as const

/** A display as the app lists it. */
export function displayOf(world: World, display: Display): Device {
  const time = now(world)
  const lostAt = offlineSince(world, display)
  return {
    ...without(display, 'accountId', 'offlineSince', 'pairing'),
    storeId: display.storeId ?? undefined,
    status: lostAt === null ? 'online' : 'offline',
    lastHeartbeat: isoTime(lostAt ?? time - (time % HEARTBEAT)),
    delivery: { stopPending: owedStops(world, display) > 0, stages: 'reported' },
  }
}

/** A display that is gone is a real HTTP 404: the app's screens tell it from other refusals by that. */
export const ownDisplay = (c: Call): Display =>
  own(c, c.get('world').state.displays, c.req.param('id'), () =>
    refuse(404, 'notFound', { errorCode: 'device_not_found' }, 404),
  )

export function displayRoutes(api: Hono<ServiceEnv>): void {
  api.get('/devices', (c) => {
    const world = c.get('world')
    const storeId = Number(c.req.query('storeId') ?? 0)
    const displays = mine(c, world.state.displays).filter(
      (display) => !storeId || display.storeId === storeId,
    )
    return donePage(c, displays, (display) => displayOf(world, display))
  })

  api.get('/devices/:id{[0-9]+}', (c) => done(c, displayOf(c.get('world'), ownDisplay(c))))

  api.put('/devices/:id{[0-9]+}', async (c) => {
    const display = ownDisplay(c)
    const body = await readBody(c)
    const name = body.text('name', { min: 1, max: 30 }).trim()
    const placement = body.text('placement', { max: 40 }).trim()
    if (!name) refuse(400, 'invalidRequest', { field: 'name' })
    // How it hangs is said once.
    const isFixed = !body.has('orientation') || display.orientation !== ''
    const orientation = isFixed ? display.orientation : body.choice('orientation', ORIENTATIONS)
    return done(c, displayOf(c.get('world'), Object.assign(display, { name, placement, orientation })))
  })

  api.get('/devices/:id{[0-9]+}/schedules', (c) => done(c, schedulesOf(c.get('world'), ownDisplay(c))))
  api.get('/devices/:id{[0-9]+}/schedule-summary', (c) => done(c, summaryOf(c.get('world'), ownDisplay(c))))
}
