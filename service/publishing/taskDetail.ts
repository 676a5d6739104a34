import type { Hono } from 'hono'
import type { TaskItem } from '@/playback/delivery/taskItem'
import type { TaskDetail } from '@/playback/schedule/taskDetail'
import { done, type Call, type ServiceEnv } from '../core/answers'
import { own } from '../core/owner'
import { isoTime } from '../core/time'
import { now, type World } from '../core/world'
import { beginsItem, endOf, endText, latestRound, scheduleOf, tasksOf, workOf } from '../displays/playback'
import type { Display, PlaybackTask } from '../displays/records'
import { entriesOfTask } from './content'
import { isCancellable, isRestorable } from './takingBack'

/** What a task plays, as the merchant counts it. */
function itemsOf(world: World, task: PlaybackTask): TaskItem[] {
  const entries = entriesOfTask(world, task)
  const items: TaskItem[] = []
  entries.forEach(({ id, workId, type, url, duration, title, group }, place) => {
    const last = items.at(-1)
    if (last && !beginsItem(entries, place)) {
      items[items.length - 1] = { ...last, assetIds: [...last.assetIds, id], plays: (last.plays ?? 1) + 1 }
      return
    }
    items.push({
      index: items.length + 1,
      url,
      assetIds: [id],
      group,
      title: title ?? world.state.ads.find((ad) => ad.id === workId)?.name,
      ...(type === 'video' ? { type, plays: 1 } : { type: 'image', duration }),
    })
  })
  return items
}

/** Where a task stands among the display's tasks. */
export function groupOf(world: World, task: PlaybackTask) {
  if (endOf(world, task) !== null) return 'history'
  return latestRound(world, task).startTime <= now(world) ? 'running' : 'upcoming'
}

function detailOf(world: World, display: Display, stored: PlaybackTask): TaskDetail {
  const tasks = tasksOf(world, display.id)
  const task = latestRound(world, stored)
  const end = endOf(world, stored)
  const schedule = scheduleOf(world, display, task)
  const suspending = tasks.find(({ id }) => id === schedule.delivery?.suspendedById)
  const { endTime, isTemporary } = task
  const next =
    isTemporary && end === null && endTime !== null
      ? tasksOf(world, display.id, endTime).find(({ startTime }) => startTime <= endTime)
      : undefined
  const nameOf = (one: PlaybackTask) => workOf(world, one)?.name ?? ''
  const change = world.state.playbackChanges.findLast(
    ({ taskIds, affected }) => taskIds.includes(task.id) || affected.some(({ taskId }) => taskId === task.id),
  )
  return {
    task: schedule,
    items: itemsOf(world, task),
    editable: end === null,
    group: groupOf(world, stored),
    suspendedBy: suspending ? { name: nameOf(suspending), endTime: endText(suspending.endTime) } : null,
    resumeAfter: next ? { name: nameOf(next) } : null,
    change: change
      ? {
          kind: change.kind,
          operationId: change.operationId,
          createdAt: isoTime(change.createdAt),
          cancellable: isCancellable(world, change),
          restorable: isRestorable(world, change),
        }
      : null,
  }
}

/** A display or task that is gone is told by the answer's own code, not by the HTTP status. */
export function ownTask(c: Call): { display: Display; task: PlaybackTask } {
  const { displays, playbackTasks } = c.get('world').state
  const display = own(c, displays, c.req.param('id'))
  const ofDisplay = playbackTasks.filter(({ displayId }) => displayId === display.id)
  return { display, task: own(c, ofDisplay, c.req.param('task')) }
}

export function taskDetailRoutes(api: Hono<ServiceEnv>): void {
  api.get('/devices/:id{[0-9]+}/tasks/:task{[0-9]+}', (c) => {
    const { display, task } = ownTask(c)
    return done(c, detailOf(c.get('world'), display, task))
  })
}
