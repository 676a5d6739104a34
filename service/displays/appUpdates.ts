/*
 * Lets a merchant read, request and withdraw app updates of their displays. Nothing here moves an
 * update forward: a request is stored with its times and outcome, and updateStateOf works out from
 * the clock how far it has come. Both changes ask for that state first and refuse by it, then
 * answer with the state after the change.
 */
import type { Hono } from 'hono'
import { done, refuse, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { moment, record, text } from '../core/checks'
import { mine } from '../core/owner'
import { DAY } from '../core/time'
import { nextId, now, type World } from '../core/world'
import { NEWEST, updateStateOf } from './appVersions'
import { ownDisplay } from './displays'
import type { Display } from './records'

/** Real HTTP refusals; the app words each by its code. */
const refuseUpdate = (errorCode: string, status = 409): never =>
  refuse(status, 'updateRefused', { errorCode }, status)

/**
 * The order decides which reason the app hears. A locked or absent display is named by its own
 * care value, and a running update comes before the question of the release. Whatever is left,
 * such as a display already on the newest version or an older release id, ends as
 * 'release_changed'.
 */
function refuseUnlessReady(world: World, display: Display, releaseId: string): void {
  const { care } = display
  const { availability, request } = updateStateOf(world, display)
  if (availability === 'unavailable') refuseUpdate(care ?? 'device_unavailable', 403)
  if (availability === 'unsupported') refuseUpdate('update_unsupported')
  if (availability === 'unregistered') refuseUpdate('registration_required')
  if (request) refuseUpdate('update_in_progress')
  if (availability !== 'available' || releaseId !== NEWEST.releaseId) refuseUpdate('release_changed')
}

export function appUpdateRoutes(api: Hono<ServiceEnv>): void {
  api.get('/devices/app-updates', (c) => {
    const world = c.get('world')
    return done(
      c,
      mine(c, world.state.displays).map((display) => updateStateOf(world, display)),
    )
  })

  api.get('/devices/:id{[0-9]+}/app-update', (c) => done(c, updateStateOf(c.get('world'), ownDisplay(c))))

  api.post('/devices/:id{[0-9]+}/app-update', async (c) => {
    const world = c.get('world')
    const display = ownDisplay(c)
    const body = (await readBody(c)).as<{ releaseId: string; scheduledAt?: string }>(
      record({ releaseId: text({ min: 1 }) }, { scheduledAt: moment }),
    )
    refuseUnlessReady(world, display, body.releaseId)
    const scheduledAt = body.scheduledAt === undefined ? undefined : Date.parse(body.scheduledAt)
    const ahead = (scheduledAt ?? Infinity) - now(world)
    // Without a time the update begins at once and this check is skipped. A given time must lie
    // after now and at most 30 days ahead; exactly 30 days still passes.
    if (scheduledAt !== undefined && !(ahead > 0 && ahead <= 30 * DAY)) refuseUpdate('invalid_schedule', 400)
    // Copied into the update, so turning the switch later does not change one already requested.
    const outcome = world.features.updateOutcome || undefined
    const update = { id: `update-${nextId(world)}`, requestedAt: now(world), scheduledAt, outcome }
    // Appended last, because the latest result is read from the end of this list.
    display.updates = [...(display.updates ?? []), update]
    return done(c, updateStateOf(world, display))
  })

  api.delete('/devices/:id{[0-9]+}/app-update/:requestId', (c) => {
    const world = c.get('world')
    const display = ownDisplay(c)
    const { request } = updateStateOf(world, display)
    // Only the open request can match; the id of a finished update gets the same 404 as an unknown
    // one.
    if (request?.id !== c.req.param('requestId')) return refuseUpdate('update_request_not_found', 404)
    // A receipt exists from the download on, so a planned or queued update can still be withdrawn.
    if (request.lastReceiptAt) refuseUpdate('update_not_cancellable')
    // Taken out altogether, it leaves no result behind.
    display.updates = display.updates?.filter(({ id }) => id !== request.id)
    return done(c, updateStateOf(world, display))
  })
}
