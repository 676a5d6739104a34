import type { Hono } from 'hono'
import type { UnbindCheck } from '@/devices/api'
import { done, refuse, type ServiceEnv } from '../core/answers'
import { now, type World } from '../core/world'
import { appVersionOf } from './appVersions'
import { ownDisplay } from './displays'
import { owedStops, tasksOf } from './playback'
import type { Display } from './records'
import { releaseLock } from './settingsLocks'

/** A display is let go once nothing plays or waits on it. A stop that it has not heard of only makes a warning. */
function checkOf(world: World, display: Display): Required<UnbindCheck> {
  const tasks = tasksOf(world, display.id)
  const active = tasks.filter(({ startTime }) => startTime <= now(world)).length
  return {
    canUnbind: tasks.length === 0,
    active,
    scheduled: tasks.length - active,
    offlineStopPending: owedStops(world, display),
  }
}

export function unbindingRoutes(api: Hono<ServiceEnv>): void {
  api.get('/devices/:id{[0-9]+}/unbind-check', (c) => done(c, checkOf(c.get('world'), ownDisplay(c))))

  api.delete('/devices/:id{[0-9]+}', (c) => {
    const world = c.get('world')
    const display = ownDisplay(c)
    const { canUnbind, offlineStopPending } = checkOf(world, display)
    if (!canUnbind) refuse(409, 'displayBusy', { errorCode: 'unbind_blocked' }, 409)
    if (offlineStopPending && world.features.strictUnbinding) {
      refuse(409, 'displayBusy', { errorCode: 'unbind_stop_pending' }, 409)
    }
    releaseLock(world, display)
    const versionName = appVersionOf(world, display)
    const unowned = { accountId: null, storeId: null, name: '', placement: '' }
    Object.assign(display, { ...unowned, versionName, updates: [] })
    return done(c)
  })
}
