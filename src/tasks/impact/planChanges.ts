/*
 * Compares the plans a merchant has seen with newer ones and puts the differences into lines of
 * text. Plans for a new task are compared by the tasks they overlap and, when queueing, by the
 * queue start of each display; insert plans by their assets and their time. Both comparisons
 * return at least one line: where they find no difference of their own, a general one stands in.
 */
import { formatPaddedMoment } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { spanWithinText } from '@/playback/schedule/spanTexts'
import type { InsertPlan, PlanConflict, TaskPlan } from './plans'

/**
 * The key holds the display too, as one schedule can be in conflict on several of them: schedule 7
 * on displays 1 and 2 gives "1-7" and "2-7".
 */
function conflictsByTask(plans: readonly TaskPlan[]): Map<string, PlanConflict> {
  return new Map(
    plans.flatMap(({ deviceId, conflicts }) =>
      conflicts.map((conflict) => [`${deviceId}-${conflict.scheduleId}`, conflict] as const),
    ),
  )
}

/** What is different since the merchant saw the earlier plans, a line each. */
export function diffPlans(
  oldPlans: readonly TaskPlan[],
  newPlans: readonly TaskPlan[],
  mode: string,
): string[] {
  const before = conflictsByTask(oldPlans)
  const now = conflictsByTask(newPlans)
  const lines: string[] = []

  for (const [task, { adName: name, startTime, endTime }] of now) {
    const earlier = before.get(task)
    // For a task that was not there before, the first comparison already fails, so
    // `earlier.endTime` is read only when `earlier` exists. Two missing ends count as equal.
    if (earlier?.startTime === startTime && earlier.endTime === endTime) continue
    const span = spanWithinText(startTime, endTime)
    lines.push(t(earlier ? 'play.ciDiffMoved' : 'play.ciDiffAdded', { name, span }))
  }
  // Tasks found in both were dealt with above, so only those that are gone add a line here.
  for (const [task, { adName: name }] of before) {
    if (!now.has(task)) lines.push(t('play.ciDiffRemoved', { name }))
  }
  if (mode === 'queue') {
    for (const { deviceId, queueStartAt } of newPlans) {
      const earlier = oldPlans.find((plan) => plan.deviceId === deviceId)
      // A display without an earlier plan, or without a queue start now, has no new time to tell.
      if (!earlier || !queueStartAt || earlier.queueStartAt === queueStartAt) continue
      lines.push(t('play.ciDiffQueue', { time: formatPaddedMoment(queueStartAt) }))
    }
  }
  return lines.length ? lines : [t('play.ciDiffOther')]
}

export function diffInsertPlans(oldPlan: InsertPlan, newPlan: InsertPlan): string[] {
  const { assets, startTime, endTime } = newPlan
  const lines: string[] = []
  // The lengths come first because `some` walks only the old places: from 1, 2 to 1, 2, 3 each old
  // place still matches. Order counts, so 2, 1 in place of 1, 2 is a difference.
  if (
    oldPlan.assets.length !== assets.length ||
    oldPlan.assets.some(({ id }, place) => id !== assets[place]?.id)
  ) {
    lines.push(t('play.ciDiffContent', { a: oldPlan.assets.length, b: assets.length }))
  }
  if (oldPlan.startTime !== startTime || oldPlan.endTime !== endTime) {
    lines.push(t('play.ciDiffTime', { span: spanWithinText(startTime, endTime) }))
  }
  return lines.length ? lines : [t('play.ciDiffOther')]
}
