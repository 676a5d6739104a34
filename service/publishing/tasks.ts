/*
 * Accepts a new task for a display and puts it among the world's playback tasks, cutting short
 * those that it replaces. The route works the plan out afresh from the request and compares its
 * token and mode with what was submitted. After that the wish is either held for review or goes
 * through addTasks, which has addTask place it on each display. The result, a Done, names the new
 * tasks and the affected ones with their ends before and after, and recordChange turns it into the
 * answer.
 */
import type { Hono } from 'hono'
import { refuse, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { own } from '../core/owner'
import { MINUTE } from '../core/time'
import { nextId, now, type World } from '../core/world'
import { finalEnd, latestRound } from '../displays/playback'
import type { Display, PlaybackTask } from '../displays/records'
import { entriesOf, makeTaskCopy, worksOf, worksOn, type ChosenWork } from './content'
import type { AffectedTask, BatchWish, TaskWish } from './records'
import { answerAgain, holdForReview, isHeldForReview, recordChange, type Done } from './submissions'
import { newTask, type TaskBody } from './taskChecks'
import { planOf, queuedSpan, spanOf, tasksInTheWay, type Span } from './taskPlan'

/** A task that another one replaces ends when that begins, or does not run at all. */
function giveWay(world: World, task: PlaybackTask, start: number): AffectedTask {
  // Has to be read before the task is changed below, as it is what an undo gives back.
  const endBefore = finalEnd(task)
  // A task whose latest round begins at 12:00 is cut to end at 13:00 when the new one starts then.
  // If that round begins at 13:00 or later, nothing of it would be left, so the task ends now
  // instead.
  const isDropped = latestRound(world, task).startTime >= start
  if (isDropped) task.endedAt = now(world)
  else if (task.isDaily) task.dailyUntil = start
  else task.endTime = start
  task.endReason = 'replaced'
  // The end is worked out again after the change. Giving the time back later depends on the task
  // still having exactly this end.
  return { taskId: task.id, endBefore, endAfter: finalEnd(task), isDropped }
}

/** One work plays as it is; a copy keeps the order of several, and how often a film plays. */
function contentOf(world: World, name: string, works: readonly ChosenWork[]) {
  const [first] = works
  if (!first) return null
  // How often a film plays matters only where there is a film: a single work of pictures stays
  // plain even with videoPlays at 3.
  const isPlain =
    works.length === 1 && (first.videoPlays === 1 || !first.media.some((one) => one.type === 'video'))
  const { id: adId } = isPlain ? first.ad : makeTaskCopy(world, first.ad, name, entriesOf(world, works))
  return { adId, imageSeconds: first.imageSeconds }
}

/** Makes a task as decided; null when its time is over or it would wait for ever. */
function addTask(
  world: World,
  display: Display,
  name: string,
  { mode, start, lasts }: Pick<TaskWish, 'mode' | 'start' | 'lasts'>,
  works: readonly ChosenWork[],
): Done | null {
  const time = now(world)
  // The start is moved up to now, but the end still counts from the wished start. A task wished
  // for 10:00 that lasts 60 minutes and is added at 10:20 plays from 10:20 to 11:00; added at
  // 11:00, it is over.
  const wanted: Span = {
    start: Math.max(start ?? time, time),
    end: lasts === null ? null : (start ?? time) + lasts,
  }
  const span = mode === 'queue' ? queuedSpan(world, display, wanted) : wanted
  const isOver = wanted.end !== null && wanted.end <= time
  // Content is made only once a time is certain, because contentOf may create a copy that no task
  // would use.
  const content =
    isOver || typeof span === 'string' ? null : contentOf(world, name, worksOn(world, display, works))
  if (typeof span === 'string' || !content) return null

  // Collected before the new task is pushed, or it would find itself in its own way.
  const replaced = mode === 'replace' ? tasksInTheWay(world, display, wanted).map(({ id }) => id) : []
  // Goes through the state's own list by id, so that giveWay changes the stored tasks themselves.
  const affected = world.state.playbackTasks
    .filter(({ id }) => replaced.includes(id))
    .map((one) => giveWay(world, one, span.start))
  const task: PlaybackTask = {
    id: nextId(world),
    accountId: display.accountId ?? 0,
    displayId: display.id,
    ...content,
    name,
    acceptedAt: time,
    startTime: span.start,
    endTime: span.end,
    priority: 0,
    isDaily: false,
    isTemporary: mode === 'temporary',
  }
  world.state.playbackTasks.push(task)
  return { kind: 'task', mode, taskIds: [task.id], affected }
}

/** The same task on each of these displays. */
export function addTasks(
  world: World,
  displayIds: readonly number[],
  name: string,
  wish: TaskWish | BatchWish,
  works: readonly ChosenWork[],
): Done | null {
  // In a batch every display may have its own mode; one without an entry gets an empty mode, which
  // neither queues nor replaces.
  const modeOn = (id: number) =>
    wish.kind === 'task' ? wish.mode : (wish.modes.find(({ displayId }) => displayId === id)?.mode ?? '')
  // A display that is unknown or has no time for the task drops out without stopping the others.
  // Only when none is left is the result null.
  const parts = displayIds.flatMap((id) => {
    const display = world.state.displays.find((one) => one.id === id)
    return (display && addTask(world, display, name, { ...wish, mode: modeOn(id) }, works)) ?? []
  })
  const [first] = parts
  if (!first) return null
  // One mode stands for the whole change, and replace outweighs the rest: queue on the first
  // display and replace on the second are reported as replace.
  const { mode } = parts.find((part) => part.mode === 'replace') ?? first
  return {
    kind: wish.kind,
    mode,
    taskIds: parts.flatMap(({ taskIds }) => taskIds),
    affected: parts.flatMap(({ affected }) => affected),
  }
}

export function taskRoutes(api: Hono<ServiceEnv>): void {
  api.post('/devices/:id{[0-9]+}/tasks', async (c) => {
    const world = c.get('world')
    const body = (await readBody(c)).as<TaskBody>(newTask)
    const { name, requestId, resolution, startNow, startTime = '', openEnded, durationMinutes = 0 } = body
    const display = own(c, world.state.displays, c.req.param('id'))
    // Must come before the token is checked. The first submission has added a task, so a repeat of
    // it would carry a token that no longer fits.
    const again = answerAgain(c, requestId, name)
    if (again) return again

    if (body.expectStoreId !== display.storeId) {
      refuse(409, 'displayMoved', { errorCode: 'device_store_changed' })
    }
    const wanted = spanOf(c, body)
    const plan = planOf(world, display, wanted)
    // A resolution sent along is ignored when nothing is in the way.
    const mode = plan.conflicts.length ? resolution : ''
    const isOffered =
      !plan.conflicts.length || plan.modes?.some(({ value, enabled }) => enabled && value === mode)
    // The token shows that the tasks are still those of the plan. The mode is checked as well,
    // since a matching token does not prove that the chosen mode was enabled.
    if (body.planToken !== plan.token || !isOffered) refuse(409, 'tasksChanged')
    const works = worksOf(c, body.items)

    // Keeps a length instead of an end, and null for a start at once, so that a wish held for
    // review counts from the moment at which it is finally added.
    const wish: TaskWish = {
      kind: 'task',
      mode,
      start: startNow ? null : wanted.start,
      lasts: openEnded ? null : durationMinutes * MINUTE,
    }
    if (isHeldForReview(world, name, body)) {
      const timing = { startTime, startNow, queue: mode === 'queue', openEnded, durationMinutes }
      return holdForReview(c, { requestId, name, timing, displayIds: [display.id] }, wish, works)
    }
    // Null means that no task could be placed, which is answered like a plan that has changed.
    const done = addTasks(world, [display.id], name, wish, works) ?? refuse(409, 'tasksChanged')
    return recordChange(c, { requestId, name }, done)
  })
}
