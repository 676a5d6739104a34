/*
 * Builds the view that a merchant confirms before a new task is published to one or more displays.
 * The plans with conflicts and the chosen mode settle one effective mode, which then drives the
 * summary rows, the effect on each overlapped task, the count of unaffected tasks, the ending and
 * the button. Each display has its own plan, so times are shown once where they agree and per
 * display where they differ. Moments are compared through `readTime`, but the original texts are
 * passed on for formatting.
 */
import { formatPaddedDay, formatPaddedMoment, phoneTimeZone } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import { readTime } from '@/playback/schedule/schedule'
import { impactSpanText, isOpenEnd, spanText } from '@/playback/schedule/spanTexts'
import { conflictModeLabel, planSpan } from './impactTexts'
import { versionOf, type ImpactChange, type ImpactDevice, type ImpactView } from './impactView'
import type { ConflictMode, PlanConflict, TaskPlan } from './plans'

interface NewTask {
  name: string
  /** One for each display. */
  plans: readonly TaskPlan[]
  /** Nothing while the merchant has not chosen. */
  mode?: ConflictMode | ''
  /**
   * Changes only the wording of the start, and not for a queued task.
   */
  startNow: boolean
  devices: readonly ImpactDevice[]
  notes?: readonly string[]
}

type Mode = 'normal' | ConflictMode

/**
 * There is a label for each `Mode`, so the lookup needs no fallback; a new mode needs an entry
 * here too.
 */
const CONFIRM_LABELS = {
  normal: 'play.ciConfirmPublish',
  temporary: 'play.ciConfirmInsert',
  queue: 'play.ciConfirmQueue',
  replace: 'play.ciConfirmReplace',
} as const

/** What a new task does to those that already use its time. */
export function buildPublishImpact(task: NewTask): ImpactView {
  const { name, plans, devices, notes = [] } = task
  const conflicting = plans.filter(({ conflicts }) => conflicts.length)
  // The choice counts only when some task is in the way. Without conflicts, or with '' or nothing
  // chosen, the left side is falsy and the mode is normal.
  const mode: Mode = (conflicting.length && task.mode) || 'normal'
  const nameOf = ({ deviceId }: TaskPlan) => devices.find(({ id }) => id === deviceId)?.name ?? ''
  // Must agree with `effectOf`, which returns null in just these two modes: the overlapped tasks
  // then drop out of `changes` and are counted as unaffected instead. With two plans that leave 3
  // and 1 tasks alone and have one conflict each, queueing counts 6 and replacing 4.
  const leavesAll = mode === 'queue' || mode === 'normal'
  const count = (numbers: number[]) => numbers.reduce((sum, n) => sum + n, 0)

  return {
    mode,
    title: name,
    rows: summaryRows(task, mode, nameOf),
    devices,
    changes: conflicting.flatMap((plan) =>
      plan.conflicts.flatMap((conflict) => {
        const effect = effectOf(mode, plan, conflict)
        if (!effect) return []
        const { scheduleId, adName, startTime, endTime, running, temporary } = conflict
        return {
          key: `${plan.deviceId}-${scheduleId}`,
          title: adName,
          meta: joined(
            plans.length > 1 && nameOf(plan),
            t(running ? 'play.cRunning' : 'play.cUpcoming'),
            temporary && t('play.cTemporary'),
          ),
          before: impactSpanText(startTime, endTime),
          ...effect,
        }
      }),
    ),
    unaffected:
      count(plans.map(({ unaffectedCount }) => unaffectedCount ?? 0)) +
      (leavesAll ? count(conflicting.map(({ conflicts }) => conflicts.length)) : 0),
    ending: endingOf(plans, mode),
    notes,
    confirmLabel: t(CONFIRM_LABELS[mode]),
    danger: mode === 'replace',
    version: joined(...plans.map(versionOf)),
  }
}

/**
 * Mode, zone, start and end come first. Where the displays differ, start and end only say so, and
 * a row for each display follows with its own span.
 */
function summaryRows(
  { plans, startNow }: NewTask,
  mode: Mode,
  nameOf: (plan: TaskPlan) => string,
): [string, string][] {
  const spans = plans.map((plan) => planSpan(plan, mode))
  // The first plan stands for all of them, also for the day beside the zone. The default keeps an
  // empty list of plans from failing here.
  const [{ start, end } = { start: '' }] = spans
  const isOneSpan = spans.every((span) => span.start === start && span.end === end)
  // A queued task waits for the others, so it cannot be said to start now.
  const startText =
    startNow && mode !== 'queue'
      ? t('play.ciStartNow')
      : t('play.ciStartAt', { time: formatPaddedMoment(start) })
  const endText = isOpenEnd(end) ? t('play.ciEndOpen') : formatPaddedMoment(end)
  const [first] = plans

  const rows: [string, string][] = [
    [t('play.ciMode'), conflictModeLabel(mode)],
    [t('play.ciZone'), joined(formatPaddedDay(start), phoneTimeZone())],
    [t('play.ciStart'), isOneSpan ? startText : t('play.ciPerDevice')],
    [t('play.ciEnd'), isOneSpan ? endText : t('play.ciPerDevice')],
  ]
  // `planSpan` may have moved the times of a queued task, so those first asked for are shown as
  // well, taken from the first plan.
  if (mode === 'queue' && first) {
    rows.push([t('play.ciOriginal'), impactSpanText(first.startAt, first.endAt)])
  }
  if (isOneSpan) return rows
  return [
    ...rows,
    ...plans.map((plan): [string, string] => {
      const span = planSpan(plan, mode)
      return [nameOf(plan), impactSpanText(span.start, span.end)]
    }),
  ]
}

type Effect = Pick<ImpactChange, 'danger' | 'effect' | 'after' | 'detail' | 'retention'>

/** Nothing for the tasks that keep their time. */
function effectOf(
  mode: Mode,
  { startAt, endAt }: TaskPlan,
  { startTime, endTime }: PlanConflict,
): Effect | null {
  switch (mode) {
    case 'normal':
    case 'queue':
      return null
    case 'replace': {
      // A task that began earlier keeps its part up to the new start; one that begins at that
      // moment or later does not run at all. The loss reaches to the old task's own end, even if
      // the new one ends sooner: 9 to 12 replaced from 10 to 11 ends at 10 and loses 10 to 12.
      const isCut = readTime(startTime) < readTime(startAt)
      const lostFrom = later(startTime, startAt)
      return {
        danger: true,
        effect: t(isCut ? 'play.ciCutRunning' : 'play.ciCancelPending'),
        after: isCut ? t('play.ciEndsAt', { time: formatPaddedMoment(startAt) }) : t('play.ciNotRun'),
        detail: isOpenEnd(endTime)
          ? t('play.ciLostFrom', { start: formatPaddedMoment(lostFrom) })
          : t('play.ciLost', { span: spanText(lostFrom, endTime) }),
        retention: t('play.ciKeepFiles'),
      }
    }
    case 'temporary': {
      // The cover ends with whichever task ends first. An open end sets no limit, so the other
      // one's counts, and if both are open the result is open as well. `earlier` is thus reached
      // only with two closed ends: 9 to 12 under an insert from 10 to 11 is covered from 10 to 11.
      const coveredUntil = isOpenEnd(endTime) ? endAt : isOpenEnd(endAt) ? endTime : earlier(endTime, endAt)
      return {
        danger: false,
        effect: t('play.ciCovered'),
        after: t('play.ciKept'),
        detail: t('play.ciCoveredSpan', {
          span: spanText(later(startTime, startAt), coveredUntil),
        }),
        retention: t('play.ciKeepOriginal'),
      }
    }
  }
}

/** As moments: the same one may be written in several ways. */
function later(a: string, b: string): string {
  return readTime(a) >= readTime(b) ? a : b
}
function earlier(a: string | undefined, b: string | undefined): string | undefined {
  return readTime(a) <= readTime(b) ? a : b
}

/**
 * Outside a timed insert, the end of the first plan decides between the open and the finite
 * wording.
 */
function endingOf(plans: readonly TaskPlan[], mode: Mode): string {
  const [first, ...others] = plans
  const end = first && planSpan(first, mode).end
  if (mode !== 'temporary' || !first) {
    return t(isOpenEnd(end) ? 'play.ciEndingOpen' : 'play.ciEndingFinite')
  }
  // What resumes is known per display, so a single name or time is given only when there is one
  // plan.
  if (others.length) return t('play.ciEndingInsertMulti')
  const time = formatPaddedMoment(end)
  return first.resume
    ? t('play.ciEndingResume', { time, name: first.resume.adName })
    : t('play.ciEndingIdle', { time })
}
