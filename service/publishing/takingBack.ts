import type { RestoredTask, RestorePlan } from '@/tasks/impact/plans'
import { HOUR, isoTime } from '../core/time'
import { now, type World } from '../core/world'
import { comingRound, endOf, endText, finalEnd, latestRound, tasksOf, workOf } from '../displays/playback'
import type { PlaybackTask } from '../displays/records'
import type { AffectedTask, PlaybackChange } from './records'
import { tokenOf } from './taskPlan'

/** The tasks that a change made, filled or brought back. */
export function tasksOfChange(world: World, { taskIds }: PlaybackChange): PlaybackTask[] {
  return taskIds.flatMap((taskId) => world.state.playbackTasks.find(({ id }) => id === taskId) ?? [])
}

/** New tasks can be taken back until the display gets the first of them, an hour before it begins. */
export function isCancellable(world: World, change: PlaybackChange): boolean {
  const tasks = tasksOfChange(world, change)
  const isOfTasks = ['task', 'publish', 'batch'].includes(change.kind)
  return (
    isOfTasks &&
    change.cancelledAt === null &&
    tasks.length > 0 &&
    tasks.every((task) => task.startTime - HOUR > now(world) && endOf(world, task) === null)
  )
}

/** Once it can no longer be taken back, what is left of the time of the tasks that it replaced can come back. */
export function isRestorable(world: World, change: PlaybackChange): boolean {
  return (
    change.mode === 'replace' &&
    change.cancelledAt === null &&
    !change.restoredBy &&
    !isCancellable(world, change) &&
    change.affected.some((affected) => givenBack(world, change, affected)?.effect === 'restore')
  )
}

/** What happens to the tasks of a change when it is taken back now. */
export function restorePlanOf(world: World, change: PlaybackChange): RestorePlan {
  const given = change.affected.flatMap((affected) => givenBack(world, change, affected) ?? [])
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
    restorable: isRestorable(world, change),
    token,
    previewVersion: token.slice(0, 8),
    name: change.name,
    unaffected: displayIds.flatMap((id) => tasksOf(world, id)).filter(({ id }) => !named.includes(id)).length,
    serverTime: isoTime(now(world)),
    items,
  }
}

function described(world: World, task: PlaybackTask) {
  const { startTime } = latestRound(world, task)
  return {
    scheduleId: task.id,
    name: workOf(world, task)?.name ?? task.name ?? '',
    deviceId: task.displayId,
    deviceName: world.state.displays.find(({ id }) => id === task.displayId)?.name ?? '',
    startTime: isoTime(startTime),
    currentEnd: endText(finalEnd(task)),
  }
}

/** As it was before it gave way. */
export const withTimeBack = (task: PlaybackTask, endBefore: number | null): PlaybackTask => ({
  ...task,
  endTime: task.isDaily ? task.endTime : endBefore,
  dailyUntil: undefined,
  endedAt: undefined,
  endReason: undefined,
})

/** A task that gave way gets back what is left of its time, unless somebody has changed it or used that time since. */
function givenBack(
  world: World,
  change: PlaybackChange,
  { taskId, endBefore, endAfter, isDropped }: AffectedTask,
): RestoredTask | null {
  const time = now(world)
  const task = world.state.playbackTasks.find(({ id }) => id === taskId)
  if (!task) return null
  const about = { ...described(world, task), currentStatus: isDropped ? 'cancelled' : undefined }
  const skipped = (reason: string, conflictName?: string) => ({
    ...about,
    effect: 'skip',
    reason,
    conflictName,
  })

  if (finalEnd(task) !== endAfter) return skipped('changed')
  if (endBefore !== null && endBefore <= time) return skipped('expired')
  const lostFrom = isDropped ? latestRound(world, task).startTime : (endAfter ?? time)
  const from = Math.max(time, lostFrom)
  const whole = withTimeBack(task, endBefore)
  const newer = tasksOf(world, task.displayId).find(({ id, startTime, endTime, isTemporary }) => {
    const round = comingRound(whole, Math.max(from, startTime))
    return (
      !isTemporary &&
      id > Math.max(...change.taskIds) &&
      (round.endTime === null || round.endTime > startTime) &&
      (endTime === null || endTime > Math.max(from, round.startTime))
    )
  })
  if (newer) return skipped('conflict', described(world, newer).name)
  const missed = from > lostFrom ? { missedFrom: isoTime(lostFrom), missedTo: isoTime(from) } : {}
  return { ...about, effect: 'restore', restoreFrom: isoTime(from), restoreTo: endText(endBefore), ...missed }
}

/** The task that had taken their place ends, where one of them comes back. */
function takenAway(world: World, task: PlaybackTask, isReplaced: boolean): RestoredTask {
  const about = described(world, task)
  const end = finalEnd(task)
  if (end !== null && end <= now(world)) return { ...about, effect: 'skip', reason: 'ended' }
  return isReplaced ? { ...about, effect: 'end' } : { ...about, effect: 'skip', reason: 'nothing_restored' }
}
