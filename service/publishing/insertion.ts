import { createHash } from 'node:crypto'
import type { Hono } from 'hono'
import type { InsertPlan } from '@/tasks/impact/plans'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { own } from '../core/owner'
import { isoTime } from '../core/time'
import { now, type World } from '../core/world'
import { endOf, endText, tasksOf, workOf } from '../displays/playback'
import type { PlaybackTask } from '../displays/records'
import { changeContent, entriesOf, entriesOfTask, readWorks, type ChosenWork } from './content'
import type { InsertionWish } from './records'
import { answerAgain, holdForReview, isHeldForReview, recordChange, type Done } from './submissions'

const displayOf = ({ state }: World, { displayId }: PlaybackTask) =>
  state.displays.find(({ id }) => id === displayId)

function insertPlanOf(world: World, task: PlaybackTask): InsertPlan & { deviceId: number } {
  const { id, displayId, isTemporary = false } = task
  const { startTime, endTime } = tasksOf(world, displayId).find((one) => one.id === id) ?? task
  const name = workOf(world, task)?.name ?? ''
  const entries = entriesOfTask(world, task)
  const state = [displayOf(world, task)?.storeId, displayId, task.startTime, task.endTime, name, entries]
  const token = createHash('sha256').update(JSON.stringify(state)).digest('hex').slice(0, 32)
  return {
    scheduleId: id,
    deviceId: displayId,
    name,
    token,
    previewVersion: token.slice(0, 8),
    assets: entries.map(({ id: assetId, type, url, duration }) => ({ id: assetId, type, url, duration })),
    startTime: isoTime(startTime),
    endTime: endText(endTime),
    running: startTime <= now(world),
    temporary: isTemporary,
    unaffectedCount: tasksOf(world, displayId).length - 1,
    review: { required: isHeldForReview(world, name) },
  }
}

/** The task that the path names, unless it is over. */
function liveTask(c: Call): PlaybackTask {
  const world = c.get('world')
  const task = own(c, world.state.playbackTasks, c.req.param('id'))
  return endOf(world, task) === null ? task : refuse(404, 'notFound', { reason: 'not_found' })
}

/** Puts works into a task as decided; null when the task is over. */
export function insertWorks(
  world: World,
  { taskId, before, leaving }: InsertionWish,
  works: readonly ChosenWork[],
): Done | null {
  const task = world.state.playbackTasks.find(({ id }) => id === taskId)
  if (!task || endOf(world, task) !== null) return null

  const entries = entriesOfTask(world, task)
  const next = entries.findIndex(({ id }) => id === before)
  entries.splice(next < 0 ? entries.length : next, 0, ...entriesOf(world, works))
  const staying = entries.filter(({ id }) => !leaving.includes(id))
  changeContent(world, task, staying)
  return { kind: 'insert', mode: '', taskIds: [taskId], affected: [] }
}

export function insertionRoutes(api: Hono<ServiceEnv>): void {
  api.get('/schedules/:id{[0-9]+}/insert-plan', (c) => done(c, insertPlanOf(c.get('world'), liveTask(c))))

  api.post('/schedules/:id{[0-9]+}/insert', async (c) => {
    const world = c.get('world')
    const body = await readBody(c)
    const requestId = body.text('requestId', { min: 1, max: 64 })
    const task = own(c, world.state.playbackTasks, c.req.param('id'))
    const { name, token, assets } = insertPlanOf(world, task)
    const again = answerAgain(c, requestId, name)
    if (again) return again

    liveTask(c)
    const storeId = displayOf(world, task)?.storeId ?? 0
    if (body.raw('expectStoreId') !== storeId) {
      refuse(409, 'displayMoved', { errorCode: 'device_store_changed' })
    }
    const seen = JSON.stringify([
      body.raw('planToken'),
      body.raw('expectDeviceId'),
      body.raw('expectAssetIds'),
    ])
    if (seen !== JSON.stringify([token, task.displayId, assets.map(({ id }) => id)])) {
      refuse(409, 'tasksChanged')
    }
    const works = readWorks(c, body)
    const replaces = body.raw('replace') === true
    const position = body.integer('position', { max: replaces ? assets.length - 1 : assets.length })
    const most = assets.length - position
    const count = body.has('replaceCount') ? body.integer('replaceCount', { min: 1, max: most }) : 1
    const leaving = replaces ? assets.slice(position, position + count) : []
    const wish: InsertionWish = {
      ...{ kind: 'insert', taskId: task.id },
      before: assets[position]?.id,
      leaving: leaving.map(({ id }) => id),
    }
    if (isHeldForReview(world, name)) {
      const timing = { startTime: '', startNow: true, queue: false, openEnded: true, durationMinutes: 0 }
      return holdForReview(c, { requestId, name, timing, displayIds: [task.displayId] }, wish, works)
    }
    const done = insertWorks(world, wish, works) ?? refuse(404, 'notFound', { reason: 'not_found' })
    return recordChange(c, { requestId, name }, done)
  })
}
