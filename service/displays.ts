/*
 * Lists an account's displays and answers for a single one, turning each stored record into the
 * form the app receives. Both routes go through displayOf, which derives status and last heartbeat
 * from the world's clock and offlineSince.
 */
import type { Hono } from 'hono'
import { done, donePage, own, without, type ServiceEnv } from './answers'
import type { Display } from './state'
import { now, type World } from './world'

const HEARTBEAT = 30_000

/** A display as the app lists it. */
export function displayOf(world: World, display: Display) {
  const time = now(world)
  const { offlineSince } = display
  // Online, the time is rounded down to a full 30 seconds: 95,000 ms gives 90,000. Offline, it
  // stays at the moment the display was lost.
  const lastHeartbeat = offlineSince ?? time - (time % HEARTBEAT)
  return {
    ...without(display, 'accountId', 'offlineSince'),
    storeId: display.storeId ?? undefined,
    status: offlineSince === null ? 'online' : 'offline',
    lastHeartbeat: new Date(lastHeartbeat).toISOString(),
    delivery: { stopPending: false, stages: 'reported' },
  }
}

export function displayRoutes(api: Hono<ServiceEnv>): void {
  api.get('/devices', (c) => {
    const world = c.get('world')
    const storeId = c.req.query('storeId')
    // No storeId, or an empty one, keeps displays of all stores, including those without a store.
    const displays = world.state.displays.filter(
      (display) =>
        display.accountId === c.get('account').id && (!storeId || display.storeId === Number(storeId)),
    )
    return donePage(
      c,
      displays.map((display) => displayOf(world, display)),
    )
  })

  api.get('/devices/:id{[0-9]+}', (c) => {
    const world = c.get('world')
    return done(c, displayOf(world, own(c, world.state.displays, c.req.param('id'))))
  })
}
