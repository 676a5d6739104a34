/*
 * Takes a playback change back in one of two ways. Cancelling works on the change itself: its
 * tasks end and the affected ones get their time back. Restoring follows the plan of restorePlanOf
 * and is recorded as a further change that points to the first. Both ways end the change's own
 * tasks before they give time back, and both go through giveBack, which leaves alone what has been
 * altered since.
 */
import type { Hono } from 'hono'
import { done, refuse, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { nextId, now, type World } from '../core/world'
import { finalEnd } from '../displays/playback'
import type { PlaybackTask } from '../displays/records'
import { changeOf, knownChange, ownChange } from './changes'
import type { AffectedTask, PlaybackChange } from './records'
import { isCancellable, restorePlanOf, tasksOfChange, withTimeBack } from './takingBack'
import { restoration } from './taskChecks'

function endTask(task: PlaybackTask, endedAt: number, endReason: string): void {
  Object.assign(task, { endedAt, endReason })
}

/** Unless somebody has ended it otherwise since. */
function giveBack({ state }: World, { taskId, endBefore, endAfter }: AffectedTask): PlaybackTask[] {
  const task = state.playbackTasks.find(({ id }) => id === taskId)
  // The end must still be the one that the change left behind. If a task was cut to 13:00 and
  // somebody stopped it at 12:30, the ends differ and the result is empty; otherwise the stored
  // task itself is changed and returned.
  return task && finalEnd(task) === endAfter ? [Object.assign(task, withTimeBack(task, endBefore))] : []
}

/** Does what the plan of taking a change back says, as a change of its own. */
function restore(world: World, change: PlaybackChange, requestId: string): PlaybackChange {
  const time = now(world)
  // The plan is read before anything is touched, as the steps below alter the very tasks it is
  // made from.
  const { items } = restorePlanOf(world, change)
  const withEffect = (effect: string) =>
    items.filter((item) => item.effect === effect).map(({ scheduleId }) => scheduleId)
  const returning = withEffect('restore')
  const ending = withEffect('end')
  const ended = tasksOfChange(world, change).filter(({ id }) => ending.includes(id))
  // Only the tasks that end here count as affected; those that return are listed as the new
  // change's taskIds.
  const affected = ended.map(({ id, endTime }) => ({
    taskId: id,
    endBefore: endTime,
    endAfter: time,
    isDropped: false,
  }))
  for (const task of ended) endTask(task, time, 'replaced')
  // Being in the plan is not enough: giveBack compares the end once more and may still leave a
  // task out.
  const restored = change.affected
    .filter(({ taskId }) => returning.includes(taskId))
    .flatMap((one) => giveBack(world, one))
  // The display takes them over once more.
  for (const task of restored) task.acceptedAt = time

  const restoring: PlaybackChange = {
    operationId: `op-${nextId(world)}`,
    requestId,
    accountId: change.accountId,
    kind: 'restore',
    mode: '',
    name: change.name,
    createdAt: time,
    cancelledAt: null,
    taskIds: returning,
    affected,
    restoreOf: change.operationId,
    restoredBy: '',
  }
  // Links the two changes in both directions, as the new one already names this one in restoreOf.
  change.restoredBy = restoring.operationId
  world.state.playbackChanges.push(restoring)
  return restoring
}

export function undoRoutes(api: Hono<ServiceEnv>): void {
  api.post('/task-changes/:operation/cancel', (c) => {
    const world = c.get('world')
    const change = ownChange(c)
    // Cancelling a second time changes nothing and answers with the change as it stands.
    if (change.cancelledAt === null) {
      if (!isCancellable(world, change)) refuse(409, 'changeTookEffect')
      // Set first, so that the change and its tasks carry the same moment.
      change.cancelledAt = now(world)
      for (const task of tasksOfChange(world, change)) endTask(task, change.cancelledAt, 'cancelled')
      for (const affected of change.affected) giveBack(world, affected)
    }
    return done(c, changeOf(world, change))
  })

  api.get('/task-changes/:operation/restore-plan', (c) =>
    done(c, restorePlanOf(c.get('world'), ownChange(c))),
  )

  api.post('/task-changes/:operation/restore', async (c) => {
    const world = c.get('world')
    const change = ownChange(c)
    const { requestId, planToken } = (await readBody(c)).as<{ requestId: string; planToken: string }>(
      restoration,
    )
    // A repeated request gets the first answer. This has to come before the plan is checked,
    // because the first restore has made the token out of date.
    const known = knownChange(c, requestId)
    if (known) return done(c, { operationId: known.operationId })
    const plan = restorePlanOf(world, change)
    // A plan that cannot be restored and one that has changed since it was read get the same
    // refusal.
    if (!plan.restorable || plan.token !== planToken) {
      refuse(409, 'tasksChanged', { errorCode: 'restore_stale' })
    }
    return done(c, { operationId: restore(world, change, requestId).operationId })
  })
}
