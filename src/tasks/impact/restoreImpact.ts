import type { Translate } from '@/core/messages/catalog'
import { impactSpanText, momentText, spanText } from '@/playback/schedule/spanTexts'
import { conflictModeLabel } from './impactTexts'
import type { ImpactChange, ImpactDevice, ImpactView } from './impactView'
import type { RestoredTask, RestorePlan } from './plans'

const SKIP_REASONS = new Map([
  ['expired', 'play.ciRestoreExpired'],
  ['conflict', 'play.ciRestoreConflict'],
  ['ended', 'play.ciRestoreEndedNew'],
  ['nothing_restored', 'play.ciRestoreNothing'],
])

/** What comes back when an earlier change is taken back, and what does not. */
export function buildRestoreImpact(
  translate: Translate,
  plan: RestorePlan,
  devices: readonly ImpactDevice[],
): ImpactView {
  const someIsMissed = plan.items.some((item) => item.effect === 'restore' && hasMissedTime(item))
  return {
    mode: 'restore',
    title: plan.name,
    heading: translate('play.ciRestoreTitle'),
    rows: [
      [translate('play.ciMode'), conflictModeLabel(translate, 'restore')],
      [translate('play.ciStart'), translate('play.ciRestoreStart')],
      [
        translate('play.ciRestoreMissed'),
        translate(someIsMissed ? 'play.ciRestoreNoCatchUp' : 'play.ciRestoreNone'),
      ],
    ],
    devices,
    changes: plan.items.map((item) => ({
      title: item.name,
      meta: item.deviceName,
      ...changeOf(translate, plan, item),
    })),
    unaffected: plan.unaffected,
    ending: translate('play.ciRestoreEnding'),
    endingList: [
      translate('play.ciRestoreRule1'),
      translate('play.ciRestoreRule2'),
      translate('play.ciRestoreRule3'),
    ],
    notes: [],
    confirmLabel: translate('play.ciConfirmRestore'),
    danger: true,
    version: plan.previewVersion,
  }
}

/** Less than the shown minute is none. */
const hasMissedTime = ({ missedFrom, missedTo }: RestoredTask) =>
  Boolean(missedFrom) && momentText(missedFrom) !== momentText(missedTo)

function changeOf(
  translate: Translate,
  { serverTime }: RestorePlan,
  item: RestoredTask,
): Omit<ImpactChange, 'title' | 'meta'> {
  const { scheduleId, startTime, currentEnd, restoreFrom = '', restoreTo, missedFrom, missedTo } = item
  const currentSpan = impactSpanText(translate, startTime, currentEnd)
  const current = item.currentStatus === 'cancelled' ? translate('play.ciRestoreWasCancelled') : currentSpan

  switch (item.effect) {
    case 'restore':
      return {
        key: `r-${scheduleId}`,
        danger: false,
        effect: translate('play.ciRestoreEffect'),
        before: current,
        after: impactSpanText(translate, restoreFrom, restoreTo),
        detail: hasMissedTime(item)
          ? translate('play.ciRestoreMissedSpan', { span: spanText(translate, missedFrom, missedTo) })
          : translate('play.ciRestoreFull'),
        retention: translate('play.ciRestoreKeep'),
      }
    case 'end':
      return {
        key: `e-${scheduleId}`,
        danger: true,
        effect: translate('play.ciRestoreEnd'),
        before: currentSpan,
        after: translate('play.ciEndsAt', { time: momentText(restoreTo || serverTime) }),
        detail: translate('play.ciRestoreEndDetail'),
        retention: translate('play.ciRestoreEndKeep'),
      }
    default:
      return {
        key: `s-${scheduleId}`,
        danger: false,
        effect: translate('play.ciRestoreSkip'),
        before: current,
        after: translate('play.ciRestoreUnchanged'),
        detail: translate(SKIP_REASONS.get(item.reason ?? '') ?? 'play.ciRestoreChanged', {
          name: item.conflictName ?? '',
        }),
        retention: '',
      }
  }
}
