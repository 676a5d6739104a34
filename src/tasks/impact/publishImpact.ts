import { phoneTimeZone } from '@/core/format/time'
import type { Translate } from '@/core/messages/catalog'
import { readTime } from '@/playback/schedule/schedule'
import {
  dayText,
  impactSpanText,
  isOpenEnd,
  joined,
  momentText,
  spanText,
} from '@/playback/schedule/spanTexts'
import { conflictModeLabel, planSpan } from './impactTexts'
import { versionOf, type ImpactChange, type ImpactDevice, type ImpactView } from './impactView'
import type { ConflictMode, PlanConflict, TaskPlan } from './plans'

interface NewTask {
  name: string
  /** One for each display. */
  plans: readonly TaskPlan[]
  /** Nothing while the merchant has not chosen. */
  mode?: ConflictMode | ''
  startNow: boolean
  devices: readonly ImpactDevice[]
  notes?: readonly string[]
}

type Mode = 'normal' | ConflictMode

const CONFIRM_LABELS = {
  normal: 'play.ciConfirmPublish',
  temporary: 'play.ciConfirmInsert',
  queue: 'play.ciConfirmQueue',
  replace: 'play.ciConfirmReplace',
} as const

/** What a new task does to those that already use its time. */
export function buildPublishImpact(translate: Translate, task: NewTask): ImpactView {
  const { name, plans, devices, notes = [] } = task
  const conflicting = plans.filter(({ conflicts }) => conflicts.length)
  const mode: Mode = (conflicting.length && task.mode) || 'normal'
  const nameOf = ({ deviceId }: TaskPlan) => devices.find(({ id }) => id === deviceId)?.name ?? ''
  const leavesAll = mode === 'queue' || mode === 'normal'
  const count = (numbers: number[]) => numbers.reduce((sum, n) => sum + n, 0)

  return {
    mode,
    title: name,
    rows: summaryRows(translate, task, mode, nameOf),
    devices,
    changes: conflicting.flatMap((plan) =>
      plan.conflicts.flatMap((conflict) => {
        const effect = effectOf(translate, mode, plan, conflict)
        if (!effect) return []
        const { scheduleId, adName, startTime, endTime, running, temporary } = conflict
        return {
          key: `${plan.deviceId}-${scheduleId}`,
          title: adName,
          meta: joined(
            plans.length > 1 && nameOf(plan),
            translate(running ? 'play.cRunning' : 'play.cUpcoming'),
            temporary && translate('play.cTemporary'),
          ),
          before: impactSpanText(translate, startTime, endTime),
          ...effect,
        }
      }),
    ),
    unaffected:
      count(plans.map(({ unaffectedCount }) => unaffectedCount ?? 0)) +
      (leavesAll ? count(conflicting.map(({ conflicts }) => conflicts.length)) : 0),
    ending: endingOf(translate, plans, mode),
    notes,
    confirmLabel: translate(CONFIRM_LABELS[mode]),
    danger: mode === 'replace',
    version: joined(...plans.map(versionOf)),
  }
}

function summaryRows(
  translate: Translate,
  { plans, startNow }: NewTask,
  mode: Mode,
  nameOf: (plan: TaskPlan) => string,
): [string, string][] {
  const spans = plans.map((plan) => planSpan(plan, mode))
  const [{ start, end } = { start: '' }] = spans
  const isOneSpan = spans.every((span) => span.start === start && span.end === end)
  const startText =
    startNow && mode !== 'queue'
      ? translate('play.ciStartNow')
      : translate('play.ciStartAt', { time: momentText(start) })
  const endText = isOpenEnd(end) ? translate('play.ciEndOpen') : momentText(end)
  const [first] = plans

  const rows: [string, string][] = [
    [translate('play.ciMode'), conflictModeLabel(translate, mode)],
    [translate('play.ciZone'), joined(dayText(start), phoneTimeZone())],
    [translate('play.ciStart'), isOneSpan ? startText : translate('play.ciPerDevice')],
    [translate('play.ciEnd'), isOneSpan ? endText : translate('play.ciPerDevice')],
  ]
  if (mode === 'queue' && first) {
    rows.push([translate('play.ciOriginal'), impactSpanText(translate, first.startAt, first.endAt)])
  }
  if (isOneSpan) return rows
  return [
    ...rows,
    ...plans.map((plan): [string, string] => {
      const span = planSpan(plan, mode)
      return [nameOf(plan), impactSpanText(translate, span.start, span.end)]
    }),
  ]
}

type Effect = Pick<ImpactChange, 'danger' | 'effect' | 'after' | 'detail' | 'retention'>

/** Nothing for the tasks that keep their time. */
function effectOf(
  translate: Translate,
  mode: Mode,
  { startAt, endAt }: TaskPlan,
  { startTime, endTime }: PlanConflict,
): Effect | null {
  switch (mode) {
    case 'normal':
    case 'queue':
      return null
    case 'replace': {
      const isCut = readTime(startTime) < readTime(startAt)
      const lostFrom = later(startTime, startAt)
      return {
        danger: true,
        effect: translate(isCut ? 'play.ciCutRunning' : 'play.ciCancelPending'),
        after: isCut ? translate('play.ciEndsAt', { time: momentText(startAt) }) : translate('play.ciNotRun'),
        detail: isOpenEnd(endTime)
          ? translate('play.ciLostFrom', { start: momentText(lostFrom) })
          : translate('play.ciLost', { span: spanText(translate, lostFrom, endTime) }),
        retention: translate('play.ciKeepFiles'),
      }
    }
    case 'temporary': {
      const coveredUntil = isOpenEnd(endTime) ? endAt : isOpenEnd(endAt) ? endTime : earlier(endTime, endAt)
      return {
        danger: false,
        effect: translate('play.ciCovered'),
        after: translate('play.ciKept'),
        detail: translate('play.ciCoveredSpan', {
          span: spanText(translate, later(startTime, startAt), coveredUntil),
        }),
        retention: translate('play.ciKeepOriginal'),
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

function endingOf(translate: Translate, plans: readonly TaskPlan[], mode: Mode): string {
  const [first, ...others] = plans
  const end = first && planSpan(first, mode).end
  if (mode !== 'temporary' || !first) {
    return translate(isOpenEnd(end) ? 'play.ciEndingOpen' : 'play.ciEndingFinite')
  }
  if (others.length) return translate('play.ciEndingInsertMulti')
  const time = momentText(end)
  return first.resume
    ? translate('play.ciEndingResume', { time, name: first.resume.adName })
    : translate('play.ciEndingIdle', { time })
}
