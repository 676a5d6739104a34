import type { Hono } from 'hono'
import type { ChangedTask, TaskChange } from '@/tasks/changes/taskChange'
import { done, refuse, type Call, type ServiceEnv } from '../core/answers'
import { readBody } from '../core/body'
import { mine } from '../core/owner'
import { isoTime } from '../core/time'
import { now, type World } from '../core/world'
import { deliveryOf, endText, latestRound, workOf } from '../displays/playback'
import type { PlaybackTask } from '../displays/records'
import type { AffectedTask, PlaybackChange } from './records'
import { isCancellable, isRestorable, tasksOfChange } from './takingBack'
import { events } from './taskChecks'

const ROLES = {
  task: 'created',
  publish: 'created',
  batch: 'created',
  insert: 'content',
  restore: 'restored',
} as const

const taskOf = (world: World, id: number) => world.state.playbackTasks.find((task) => task.id === id)

function changedTask(world: World, stored: PlaybackTask, role: ChangedTask['role']): ChangedTask {
  const task = latestRound(world, stored)
  const { displays, stores } = world.state
  const display = displays.find(({ id }) => id === task.displayId)
  const delivery = display && deliveryOf(world, display, task)
  const isApplied = delivery?.appliedAt !== undefined
  return {
    deviceId: task.displayId,
    deviceName: display?.name ?? '',
    storeName: stores.find(({ id }) => id === display?.storeId)?.name ?? '',
    scheduleId: task.id,
    name: workOf(world, task)?.name ?? task.name,
    role,
    startTime: isoTime(task.startTime),
    endTime: endText(task.endTime),
    endReason: delivery?.endReason,
    applied: isApplied,
    pendingApply: !isApplied && !delivery?.ended,
    delivery,
  }
}

function affectedTask(world: World, { kind }: PlaybackChange, affected: AffectedTask): ChangedTask[] {
  const task = taskOf(world, affected.taskId)
  if (!task) return []
  return [
    {
      ...changedTask(world, task, kind === 'restore' ? 'ended' : 'replaced'),
      before: { endTime: endText(affected.endBefore) },
      after: affected.isDropped ? { status: 'cancelled' } : { endTime: endText(affected.endAfter) },
    },
  ]
}

function phaseOf(
  world: World,
  change: PlaybackChange,
  tasks: readonly ChangedTask[],
): Pick<TaskChange, 'phase' | 'reason' | 'effectiveAt'> {
  if (change.cancelledAt !== null) return { phase: 'cancelled' }
  const live = tasks.filter(({ delivery }) => !delivery?.ended)
  if (!live.length) return { phase: 'ended' }
  const late = live.find(({ delivery }) => delivery?.state === 'recovering')
  if (late) return { phase: 'recovering', reason: late.delivery?.reason }
  const [effectiveAt = ''] = live.map(({ startTime }) => startTime).sort()
  if (effectiveAt > isoTime(now(world))) {
    // The app says of a pending change that it can be taken back.
    return isCancellable(world, change) ? { phase: 'pending_effect', effectiveAt } : { phase: 'saved' }
  }
  // Those that begin later say nothing yet.
  const begun = live.filter(({ startTime }) => startTime <= isoTime(now(world)))
  if (begun.every(({ delivery }) => delivery?.state === 'played')) return { phase: 'played' }
  return { phase: begun.every(({ applied }) => applied) ? 'applied' : 'saved' }
}

/** A change as the app reads it. */
export function changeOf(world: World, change: PlaybackChange): TaskChange {
  const { operationId, kind, mode, name, createdAt, restoreOf, restoredBy } = change
  const tasks = tasksOfChange(world, change).map((task) => changedTask(world, task, ROLES[kind]))
  return {
    operationId,
    kind,
    mode,
    name,
    restoreOf,
    restoredBy,
    ...phaseOf(world, change, tasks),
    createdAt: isoTime(createdAt),
    cancellable: isCancellable(world, change),
    restorable: isRestorable(world, change),
    tasks,
    affected: change.affected.flatMap((affected) => affectedTask(world, change, affected)),
  }
}

/** The merchant's change with that operation or request id. */
export function knownChange(c: Call, id: string): PlaybackChange | undefined {
  return mine(c, c.get('world').state.playbackChanges).find(
    ({ operationId, requestId }) => id !== '' && (operationId === id || requestId === id),
  )
}

/** The change that the path names. */
export function ownChange(c: Call): PlaybackChange {
  return (
    knownChange(c, c.req.param('operation') ?? '') ??
    refuse(404, 'notFound', { errorCode: 'change_not_found' })
  )
}

export function changeRoutes(api: Hono<ServiceEnv>): void {
  api.post('/task-changes/events', async (c) => {
    const body = await readBody(c)
    body.as(events)
    return done(c)
  })

  api.get('/task-changes/:operation', (c) => done(c, changeOf(c.get('world'), ownChange(c))))
}
