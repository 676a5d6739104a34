import { createHash } from 'node:crypto'
import type { Hono } from 'hono'
import type { InsertPlan } from '@/tasks/impact/plans'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { own } from '../core/owner'
import { isoTime, MINUTE } from '../core/time'
import { now, type World } from '../core/world'
import { endOf, endText, latestRound, tasksOf, workOf } from '../displays/playback'
import type { PlaybackTask } from '../displays/records'
import { needsReview } from '../reviews/reviews'
import { changeContent, entriesOf, entriesOfTask, worksOf, worksOn, type ChosenWork } from './content'
import type { InsertionWish } from './records'
import { answerAgain, holdForReview, isHeldForReview, recordChange, type Done } from './submissions'
import { insertion, type InsertionBody } from './taskChecks'

const displayOf = ({ state }: World, { displayId }: PlaybackTask) =>
  state.displays.find(({ id }) => id === displayId)

function insertPlanOf(world: World, task: PlaybackTask): InsertPlan & { deviceId: number } {
  const { id, displayId, isTemporary = false } = task
  const { startTime, endTime } = latestRound(world, task)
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
    review: { required: needsReview(world, name) },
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
  const display = task && displayOf(world, task)
  if (!display || endOf(world, task) !== null) return null

  const entries = entriesOfTask(world, task)
  const next = entries.findIndex(({ id }) => id === before)
  entries.splice(next < 0 ? entries.length : next, 0, ...entriesOf(world, worksOn(world, display, works)))
  const staying = entries.filter(({ id }) => !leaving.includes(id))
  changeContent(world, task, staying)
  return { kind: 'insert', mode: '', taskIds: [taskId], affected: [] }
}

export function insertionRoutes(api: Hono<ServiceEnv>): void {
  api.get('/schedules/:id{[0-9]+}/insert-plan', (c) => done(c, insertPlanOf(c.get('world'), liveTask(c))))

  api.post('/schedules/:id{[0-9]+}/insert', async (c) => {
    const world = c.get('world')
    const body = (await readBody(c)).as<InsertionBody>(insertion)
    const { requestId, position, replace, replaceCount = 1 } = body
    const task = own(c, world.state.playbackTasks, c.req.param('id'))
    const plan = insertPlanOf(world, task)
    const { name, assets } = plan
    const again = answerAgain(c, requestId, name)
    if (again) return again

    liveTask(c)
    const storeId = displayOf(world, task)?.storeId ?? 0
    if (body.expectStoreId !== storeId) {
      refuse(409, 'displayMoved', { errorCode: 'device_store_changed' })
    }
    const seen = [body.planToken, body.expectDeviceId, ...body.expectAssetIds]
    const isAsSeen = [plan.token, task.displayId, ...assets.map(({ id }) => id)].join() === seen.join()
    if (!isAsSeen) refuse(409, 'tasksChanged')
    const works = worksOf(c, body.items)
    const leaving = replace ? assets.slice(position, position + replaceCount) : []
    const isThere = replace ? leaving.length === replaceCount : position <= assets.length
    if (!isThere) refuse(400, 'invalidRequest', { field: 'position' })

    const wish: InsertionWish = {
      kind: 'insert',
      taskId: task.id,
      before: assets[position]?.id,
      leaving: leaving.map(({ id }) => id),
    }
    if (isHeldForReview(world, name, body)) {
      // The task keeps its time.
      const { startTime, endTime } = latestRound(world, task)
      const timing = {
        startTime: isoTime(startTime),
        startNow: false,
        queue: false,
        openEnded: endTime === null,
        durationMinutes: endTime === null ? 0 : Math.round((endTime - startTime) / MINUTE),
      }
      return holdForReview(c, { requestId, name, timing, displayIds: [task.displayId] }, wish, works)
    }
    const done = insertWorks(world, wish, works) ?? refuse(404, 'notFound', { reason: 'not_found' })
    return recordChange(c, { requestId, name }, done)
  })
}
