import type { Hono } from 'hono'
import type { TaskHistory } from '@/playback/api'
import { done, type ServiceEnv } from '../core/answers'
import { DAY } from '../core/time'
import { now, type World } from '../core/world'
import { ownDisplay } from './displays'
import { endedTasksOf, endOf, scheduleOf } from './playback'
import type { Display } from './records'

const HISTORY_DAYS = 90
const MOST_ENDED = 50

function historyOf(world: World, display: Display): TaskHistory {
  const oldest = now(world) - HISTORY_DAYS * DAY
  const ended = endedTasksOf(world, display).filter((task) => (endOf(world, task) ?? 0) >= oldest)
  return {
    list: ended.slice(0, MOST_ENDED).map((task) => scheduleOf(world, display, task)),
    truncated: ended.length > MOST_ENDED,
    days: HISTORY_DAYS,
    limit: MOST_ENDED,
  }
}

export function taskRecordRoutes(api: Hono<ServiceEnv>): void {
  api.get('/devices/:id{[0-9]+}/task-history', (c) => done(c, historyOf(c.get('world'), ownDisplay(c))))
}
