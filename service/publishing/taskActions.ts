import type { Hono } from 'hono'
import type { TaskEntry } from '../ads/records'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { record, text } from '../core/checks'
import { own } from '../core/owner'
import { nextId, now } from '../core/world'
import { deliveryOf, endOf } from '../displays/playback'
import type { PlaybackTask } from '../displays/records'
import { changeContent, entriesOfTask } from './content'
import { itemEdit, itemRemoval, type ItemBody, type ItemEditBody } from './taskChecks'
import { groupOf, ownTask } from './taskDetail'

/** Ends a task that stands where the merchant saw it. */
function endTask(c: Call, seen: 'running' | 'upcoming', endReason: string): Response {
  const world = c.get('world')
  const { task } = ownTask(c)
  if (groupOf(world, task) !== seen) refuse(409, 'taskMoved')
  Object.assign(task, { endedAt: now(world), endReason })
  return done(c)
}

interface NamedItem {
  task: PlaybackTask
  entries: TaskEntry[]
  /** Those of the item that the merchant means. */
  meant: TaskEntry[]
}

/** The item that the body names, in a task that still plays what the merchant saw in it. */
function namedItem(c: Call, { expectAssetIds, assetIds }: ItemBody): NamedItem {
  const world = c.get('world')
  const task = own(c, world.state.playbackTasks, c.req.param('id'))
  if (endOf(world, task) !== null) refuse(409, 'taskMoved')
  const entries = entriesOfTask(world, task)
  if (expectAssetIds.join() !== entries.map(({ id }) => id).join()) refuse(409, 'tasksChanged')
  const meant = entries.filter(({ id }) => assetIds.includes(id))
  return meant.length ? { task, entries, meant } : refuse(400, 'invalidRequest', { field: 'assetIds' })
}

export function taskActionRoutes(api: Hono<ServiceEnv>): void {
  api.post('/devices/:id{[0-9]+}/tasks/:task{[0-9]+}/stop', (c) => endTask(c, 'running', 'stopped'))
  api.post('/devices/:id{[0-9]+}/tasks/:task{[0-9]+}/cancel', (c) => endTask(c, 'upcoming', 'cancelled'))

  /** Sends a task once more to a display that could not take it over. */
  api.post('/devices/:id{[0-9]+}/tasks/:task{[0-9]+}/retry-delivery', async (c) => {
    const world = c.get('world')
    const { display, task } = ownTask(c)
    const { retryable, attemptId } = deliveryOf(world, display, task)
    const body = (await readBody(c)).as<{ attemptId: string }>(record({ attemptId: text() }))
    if (!retryable || body.attemptId !== attemptId) refuse(409, 'deliveryMoved')
    Object.assign(task, { sentAgainAt: now(world), failure: undefined })
    return done(c)
  })

  api.post('/schedules/:id{[0-9]+}/items/edit', async (c) => {
    const world = c.get('world')
    const body = (await readBody(c)).as<ItemEditBody>(itemEdit)
    const { task, entries, meant } = namedItem(c, body)
    const [first] = meant
    if (!first) return done(c)
    const { title, videoPlays, imageSeconds: duration = first.duration } = body
    const isFilm = first.type === 'video'
    if (isFilm !== (videoPlays !== undefined)) refuse(400, 'invalidRequest', { field: 'videoPlays' })
    const edited = Array.from({ length: videoPlays ?? 1 }, (_, turn) => ({
      ...first,
      id: meant[turn]?.id ?? nextId(world),
      title,
      duration,
    }))
    changeContent(
      world,
      task,
      entries.flatMap((entry) => (entry === first ? edited : meant.includes(entry) ? [] : entry)),
    )
    return done(c)
  })

  /** Media of one work go together. */
  api.post('/schedules/:id{[0-9]+}/items/remove', async (c) => {
    const body = (await readBody(c)).as<ItemBody>(itemRemoval)
    const { task, entries, meant } = namedItem(c, body)
    const groups = meant.flatMap(({ group }) => group ?? [])
    const staying = entries.filter(
      (entry) => !meant.includes(entry) && !(entry.group && groups.includes(entry.group)),
    )
    if (!staying.length) refuse(409, 'taskNeedsAd')
    changeContent(c.get('world'), task, staying)
    return done(c)
  })
}
