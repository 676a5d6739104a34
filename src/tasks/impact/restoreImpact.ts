/*
 * Builds the view for taking back an earlier change. Each item of the plan becomes one change: its
 * effect says whether the task gets time back, ends, or is skipped, and `changeOf` words the three
 * cases. Time that has already passed is not made up for, so missed time shows up twice, as a
 * summary row for the whole plan and in the detail of the task concerned. The caller adds title
 * and meta, and `changeOf` the rest.
 */
import { formatPaddedMoment } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { impactSpanText, spanText } from '@/playback/schedule/spanTexts'
import { conflictModeLabel } from './impactTexts'
import type { ImpactChange, ImpactDevice, ImpactView } from './impactView'
import type { RestoredTask, RestorePlan } from './plans'

/**
 * Why a task is skipped. A reason that is not listed, or none at all, gets the general text chosen
 * in `changeOf`.
 */
const SKIP_REASONS = new Map([
  ['expired', 'play.ciRestoreExpired'],
  ['conflict', 'play.ciRestoreConflict'],
  ['ended', 'play.ciRestoreEndedNew'],
  ['nothing_restored', 'play.ciRestoreNothing'],
])

/** What comes back when an earlier change is taken back, and what does not. */
export function buildRestoreImpact(plan: RestorePlan, devices: readonly ImpactDevice[]): ImpactView {
  // Only tasks that come back count. Missed times on one that ends or is skipped leave the row at
  // "none".
  const someIsMissed = plan.items.some((item) => item.effect === 'restore' && hasMissedTime(item))
  return {
    mode: 'restore',
    title: plan.name,
    heading: t('play.ciRestoreTitle'),
    rows: [
      [t('play.ciMode'), conflictModeLabel('restore')],
      [t('play.ciStart'), t('play.ciRestoreStart')],
      [t('play.ciRestoreMissed'), t(someIsMissed ? 'play.ciRestoreNoCatchUp' : 'play.ciRestoreNone')],
    ],
    devices,
    changes: plan.items.map((item) => ({
      title: item.name,
      meta: item.deviceName,
      ...changeOf(plan, item),
    })),
    unaffected: plan.unaffected,
    ending: t('play.ciRestoreEnding'),
    endingList: [t('play.ciRestoreRule1'), t('play.ciRestoreRule2'), t('play.ciRestoreRule3')],
    notes: [],
    confirmLabel: t('play.ciConfirmRestore'),
    danger: true,
    version: plan.previewVersion,
  }
}

/** Less than the shown minute is none. */
const hasMissedTime = ({ missedFrom, missedTo }: RestoredTask) =>
  Boolean(missedFrom) && formatPaddedMoment(missedFrom) !== formatPaddedMoment(missedTo)

/**
 * The prefix of the key tells the effect, so the same schedule can appear once as restored and
 * once as ended without the keys meeting.
 */
function changeOf({ serverTime }: RestorePlan, item: RestoredTask): Omit<ImpactChange, 'title' | 'meta'> {
  const { scheduleId, startTime, currentEnd, restoreFrom = '', restoreTo, missedFrom, missedTo } = item
  const currentSpan = impactSpanText(startTime, currentEnd)
  // A cancelled task has no current span worth showing, so its state is named instead. The "end"
  // case below uses the span regardless.
  const current = item.currentStatus === 'cancelled' ? t('play.ciRestoreWasCancelled') : currentSpan

  switch (item.effect) {
    // Asks the same `hasMissedTime` as the summary row, so the two agree on what counts as missed.
    case 'restore':
      return {
        key: `r-${scheduleId}`,
        danger: false,
        effect: t('play.ciRestoreEffect'),
        before: current,
        after: impactSpanText(restoreFrom, restoreTo),
        detail: hasMissedTime(item)
          ? t('play.ciRestoreMissedSpan', { span: spanText(missedFrom, missedTo) })
          : t('play.ciRestoreFull'),
        retention: t('play.ciRestoreKeep'),
      }
    case 'end':
      return {
        key: `e-${scheduleId}`,
        danger: true,
        effect: t('play.ciRestoreEnd'),
        before: currentSpan,
        after: t('play.ciEndsAt', { time: formatPaddedMoment(restoreTo || serverTime) }),
        detail: t('play.ciRestoreEndDetail'),
        retention: t('play.ciRestoreEndKeep'),
      }
    // Takes in "skipped" and any effect this code does not know; such a task is shown as
    // unchanged.
    default:
      return {
        key: `s-${scheduleId}`,
        danger: false,
        effect: t('play.ciRestoreSkip'),
        before: current,
        after: t('play.ciRestoreUnchanged'),
        detail: t(SKIP_REASONS.get(item.reason ?? '') ?? 'play.ciRestoreChanged', {
          name: item.conflictName ?? '',
        }),
        retention: '',
      }
  }
}
