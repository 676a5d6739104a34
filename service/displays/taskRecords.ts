import type { Hono } from 'hono'
import type { AdAsset } from '@/core/api/adRecord'
import type { TaskHistory } from '@/tasks/api'
import type { TaskItem } from '@/tasks/delivery/taskItem'
import type { TaskDetail } from '@/tasks/schedule/taskDetail'
import { done, type ServiceEnv } from '../core/answers'
import { own } from '../core/owner'
import { DAY } from '../core/time'
import { now, type World } from '../core/world'
import { ownDisplay } from './displays'
import { endedTasksOf, endOf, scheduleOf, workOf } from './playback'
import type { Display, PlaybackTask } from './records'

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

/** What a task plays, in order. A film that stands there several times in a row is one item with so many plays. */
export function itemsOf(world: World, task: PlaybackTask): TaskItem[] {
  const copy = world.state.ads.find(({ id }) => id === task.adId)
  const titleOf = (asset: AdAsset) => {
    const workId = copy?.entries?.find(({ id }) => id === asset.id)?.workId ?? task.adId
    return world.state.ads.find(({ id }) => id === workId)?.name
  }
  const items: TaskItem[] = []
  for (const asset of workOf(world, task)?.assets ?? []) {
    const { id, url, duration } = asset
    const type = asset.type === 'video' ? 'video' : 'image'
    const last = items.at(-1)
    if (type === 'video' && last?.url === url) {
      items[items.length - 1] = { ...last, assetIds: [...last.assetIds, id], plays: (last.plays ?? 1) + 1 }
      continue
    }
    const length = type === 'video' ? { plays: 1 } : { duration: duration || (task.imageSeconds ?? 10) }
    items.push({ index: items.length + 1, type, url, assetIds: [id], title: titleOf(asset), ...length })
  }
  return items
}

function detailOf(world: World, display: Display, task: PlaybackTask): TaskDetail {
  return { task: scheduleOf(world, display, task), items: itemsOf(world, task) }
}

export function taskRecordRoutes(api: Hono<ServiceEnv>): void {
  api.get('/devices/:id{[0-9]+}/task-history', (c) => done(c, historyOf(c.get('world'), ownDisplay(c))))

  // Here a display or task that is gone is told by the answer's own code, not by the HTTP status.
  api.get('/devices/:id{[0-9]+}/tasks/:task{[0-9]+}', (c) => {
    const world = c.get('world')
    const display = own(c, world.state.displays, c.req.param('id'))
    const ofDisplay = world.state.playbackTasks.filter(({ displayId }) => displayId === display.id)
    return done(c, detailOf(world, display, own(c, ofDisplay, c.req.param('task'))))
  })
}
