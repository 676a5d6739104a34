import type { Hono } from 'hono'
import { done, donePage, refuse, without, type Call, type ServiceEnv } from '../core/answers'
import { HEARTBEAT, schedulesOf, summaryOf } from './playback'
import type { Display } from './records'
import { now, type World } from '../core/world'

/** A display as the app lists it. */
export function displayOf(world: World, display: Display) {
  const time = now(world)
  const { offlineSince } = display
  return {
    ...without(display, 'accountId', 'offlineSince', 'pairing'),
    storeId: display.storeId ?? undefined,
    status: offlineSince === null ? 'online' : 'offline',
    lastHeartbeat: new Date(offlineSince ?? time - (time % HEARTBEAT)).toISOString(),
    delivery: { stopPending: false, stages: 'reported' },
  }
}

/** A display that is gone is a real HTTP 404: the app's screens tell it from other refusals by that. */
function ownDisplay(c: Call): Display {
  const id = Number(c.req.param('id'))
  const accountId = c.get('account').id
  const display = c.get('world').state.displays.find((one) => one.id === id && one.accountId === accountId)
  return display ?? refuse(404, 'notFound', { errorCode: 'device_not_found' }, 404)
}

export function displayRoutes(api: Hono<ServiceEnv>): void {
  api.get('/devices', (c) => {
    const world = c.get('world')
    const storeId = c.req.query('storeId')
    const displays = world.state.displays.filter(
      (display) =>
        display.accountId === c.get('account').id && (!storeId || display.storeId === Number(storeId)),
    )
    return donePage(
      c,
      displays.map((display) => displayOf(world, display)),
    )
  })

  api.get('/devices/:id{[0-9]+}', (c) => done(c, displayOf(c.get('world'), ownDisplay(c))))
  api.get('/devices/:id{[0-9]+}/schedules', (c) => done(c, schedulesOf(c.get('world'), ownDisplay(c))))
  api.get('/devices/:id{[0-9]+}/schedule-summary', (c) => done(c, summaryOf(c.get('world'), ownDisplay(c))))
}
