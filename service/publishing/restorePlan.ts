import type { RestoredTask, RestorePlan } from '@/tasks/impact/plans'
import { isoTime } from '../core/time'
import { now, type World } from '../core/world'
import { endText, tasksOf, workOf } from '../displays/playback'
import type { PlaybackTask } from '../displays/records'
import { isRestorable, tasksOfChange } from './changes'
import type { AffectedTask, PlaybackChange } from './records'
import { tokenOf } from './taskPlan'

/** What happens to the tasks of a change when it is taken back now. */
export function restorePlanOf(world: World, change: PlaybackChange): RestorePlan {
  const given = change.affected.flatMap((affected) => givenBack(world, change, affected))
  const comesBack = given.filter(({ effect }) => effect === 'restore')
  const ended = tasksOfChange(world, change).map((task) =>
    takenAway(
      world,
      task,
      comesBack.some(({ deviceId }) => deviceId === task.displayId),
    ),
  )
  const items = [...given, ...ended]
  const displayIds = [...new Set(items.map(({ deviceId }) => deviceId))]
  const named = items.map(({ scheduleId }) => scheduleId)
  const displays = world.state.displays.filter(({ id }) => displayIds.includes(id))
  const token = displays.map((display) => tokenOf(world, display)).join('-')
  return {
    restorable: isRestorable(world, change) && comesBack.length > 0,
    token,
    previewVersion: token.slice(0, 8),
    name: change.name,
    unaffected: displayIds.flatMap((id) => tasksOf(world, id)).filter(({ id }) => !named.includes(id)).length,
    serverTime: isoTime(now(world)),
    items,
  }
}

function described(world: World, task: PlaybackTask) {
  return {
    scheduleId: task.id,
    name: workOf(world, task)?.name ?? task.name ?? '',
    deviceId: task.displayId,
    deviceName: world.state.displays.find(({ id }) => id === task.displayId)?.name ?? '',
    startTime: isoTime(task.startTime),
    currentEnd: endText(task.endedAt ?? task.endTime),
  }
}

/** A task that gave way gets back what is left of its time, unless somebody has changed it or used that time since. */
function givenBack(
  world: World,
  change: PlaybackChange,
  { taskId, endBefore, endAfter, isDropped }: AffectedTask,
): RestoredTask[] {
  const time = now(world)
  const task = world.state.playbackTasks.find(({ id }) => id === taskId)
  if (!task) return []
  const about = { ...described(world, task), currentStatus: isDropped ? 'cancelled' : undefined }
  const skipped = (reason: string, conflictName?: string) => [
    { ...about, effect: 'skip', reason, conflictName },
  ]

  if (!isDropped && (task.endedAt ?? task.endTime) !== endAfter) return skipped('changed')
  if (endBefore !== null && endBefore <= time) return skipped('expired')
  const lostFrom = isDropped ? task.startTime : Math.max(task.startTime, endAfter ?? time)
  const from = Math.max(time, lostFrom)
  const newer = tasksOf(world, task.displayId).find(
    ({ id, startTime, endTime, isTemporary }) =>
      !isTemporary &&
      id > Math.max(...change.taskIds) &&
      (endBefore === null || startTime < endBefore) &&
      (endTime === null || endTime > from),
  )
  if (newer) return skipped('conflict', described(world, newer).name)
  const missed = from > lostFrom ? { missedFrom: isoTime(lostFrom), missedTo: isoTime(from) } : {}
  return [
    { ...about, effect: 'restore', restoreFrom: isoTime(from), restoreTo: endText(endBefore), ...missed },
  ]
}

/** The task that had taken their place ends, where one of them comes back. */
function takenAway(world: World, task: PlaybackTask, isReplaced: boolean): RestoredTask {
  const about = described(world, task)
  const end = task.endedAt ?? task.endTime
  if (end !== null && end <= now(world)) return { ...about, effect: 'skip', reason: 'ended' }
  return isReplaced ? { ...about, effect: 'end' } : { ...about, effect: 'skip', reason: 'nothing_restored' }
}
