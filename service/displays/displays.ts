/*
 * Lists, shows and edits a merchant's displays, opens them for Bluetooth and tells what they play.
 * Routes for a single display begin with ownDisplay, which ends the request with a 404 unless the
 * display is the caller's. Answers about the display itself pass through displayOf, which joins
 * the stored record with what is derived from the clock: connection, app version and stops still
 * owed.
 */
import type { Hono } from 'hono'
import type { Device } from '@/core/api/devices'
import type { DeviceEdit } from '@/devices/api'
import { done, donePage, refuse, without, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { oneOf, record, trimmed } from '../core/checks'
import { mine, own } from '../core/owner'
import { idText, readQuery } from '../core/query'
import { isoTime, SECOND } from '../core/time'
import { now, type World } from '../core/world'
import { appVersionOf } from './appVersions'
import { HEARTBEAT, offlineSince, owedStops, schedulesOf, summaryOf } from './playback'
import type { Display } from './records'

export const name = trimmed(30)
/**
 * The second number is the least length: a place may stay empty, a name may not.
 */
export const placement = trimmed(40, 0)
export const hanging = oneOf('portrait', 'landscape')

/** It answers over Bluetooth for some minutes; nothing else is asked of displays. */
const command = record({ command: oneOf('ble_open'), params: record({ ttlSec: oneOf(300) }) })

/** A display as the app lists it. */
export function displayOf(world: World, display: Display): Device {
  const time = now(world)
  // Null means online now; otherwise it is the moment the connection was lost, which then also
  // serves as the last heartbeat.
  const lostAt = offlineSince(world, display)
  const store = world.state.stores.find(({ id }) => id === display.storeId)
  // The fields left out steer the service itself and are not for the app. versionName comes after
  // the spread so that a finished update replaces the stored version.
  return {
    ...without(display, 'accountId', 'listeningUntil', 'offlineSince', 'pairing', 'care', 'updates'),
    versionName: appVersionOf(world, display),
    storeId: display.storeId ?? undefined,
    store: store && { name: store.name },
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
    const { storeId } = readQuery<{ storeId?: string }>(c, {}, { storeId: idText })
    // Narrowed to the caller's displays first, so a store id of someone else yields an empty list.
    const displays = mine(c, world.state.displays).filter(
      (display) => !storeId || display.storeId === Number(storeId),
    )
    return donePage(c, displays, (display) => displayOf(world, display))
  })

  api.get('/devices/:id{[0-9]+}', (c) => done(c, displayOf(c.get('world'), ownDisplay(c))))

  api.put('/devices/:id{[0-9]+}', async (c) => {
    const display = ownDisplay(c)
    // Orientation is split off so that the assignment at the end cannot overwrite one already set;
    // a second value is passed over without an error.
    const { orientation, ...words } = (await readBody(c)).as<DeviceEdit>(
      record({ name, placement }, { orientation: hanging }),
    )
    // How it hangs is said once.
    if (orientation && !display.orientation) display.orientation = orientation
    // Writes into the stored record and hands the same object on, so the answer already shows the
    // new words.
    return done(c, displayOf(c.get('world'), Object.assign(display, words)))
  })

  api.post('/devices/:id{[0-9]+}/command', async (c) => {
    const display = ownDisplay(c)
    const { params } = (await readBody(c)).as<{ params: { ttlSec: number } }>(command)
    // The command's check admits 300 seconds and no other length, so this is five minutes from
    // now; sending it again starts them anew.
    display.listeningUntil = now(c.get('world')) + params.ttlSec * SECOND
    return done(c)
  })

  api.get('/devices/:id{[0-9]+}/schedules', (c) => done(c, schedulesOf(c.get('world'), ownDisplay(c))))
  api.get('/devices/:id{[0-9]+}/schedule-summary', (c) => done(c, summaryOf(c.get('world'), ownDisplay(c))))
}
