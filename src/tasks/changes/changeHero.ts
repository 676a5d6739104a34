import { deliveryOf } from '@/playback/delivery/delivery'
import type { Translate } from '@/core/messages/catalog'
import type { TaskChange } from './taskChange'

/** What a change has come to, in a few words and a sign. */
export interface TaskChangeHero {
  title: string
  desc: string
  tone: 'neutral' | 'brand' | 'warning' | 'success'
  symbol: '✓' | '◷' | '!'
}

/** `failure` is why the display could not apply it. */
export function changePhaseHero(
  translate: Translate,
  change: TaskChange,
  formatTime: (time: string | undefined) => string,
  failure = '',
): TaskChangeHero {
  const isRestore = change.kind === 'restore'
  switch (change.phase) {
    case 'cancelled':
      return {
        title: translate('td.chgCancelledTitle'),
        desc: translate('td.chgCancelledDesc'),
        tone: 'neutral',
        symbol: '✓',
      }
    case 'ended':
      return {
        title: translate('td.chgEndedTitle'),
        desc: translate('td.chgEndedDesc'),
        tone: 'neutral',
        symbol: '✓',
      }
    case 'pending_effect':
      return {
        title: translate('td.chgPendingTitle'),
        desc: translate('td.chgPendingDesc', { time: formatTime(change.effectiveAt) }),
        tone: 'brand',
        symbol: '◷',
      }
    case 'recovering':
      return { ...recovery(translate, change.reason, failure), tone: 'warning', symbol: '!' }
    case 'applied':
      return {
        title: translate(isRestore ? 'td.chgRestoreAppliedTitle' : 'td.chgAppliedTitle'),
        desc: translate('td.chgAppliedDesc'),
        tone: 'success',
        symbol: '✓',
      }
    case 'played':
      return {
        title: translate(isRestore ? 'td.chgRestorePlayedTitle' : 'td.chgPlayedTitle'),
        desc: translate('td.chgPlayedDesc'),
        tone: 'success',
        symbol: '✓',
      }
    default:
      return {
        title: translate(isRestore ? 'td.chgRestoreAwaitingTitle' : 'td.chgAwaitingTitle'),
        desc: awaitingText(translate, change),
        tone: 'brand',
        symbol: '◷',
      }
  }
}

function recovery(translate: Translate, reason: string | undefined, failure: string) {
  switch (reason) {
    case 'device_offline':
      return { title: translate('td.chgOfflineTitle'), desc: translate('td.chgOfflineDesc') }
    case 'device_failed':
      return {
        title: translate('td.chgFailedApplyTitle'),
        desc: translate('td.chgFailedApplyDesc', { reason: failure || translate('dev.rc.reason.other') }),
      }
    case 'device_stopped':
      return { title: translate('td.chgStoppedTitle'), desc: translate('td.chgStoppedDesc') }
    default:
      return { title: translate('td.chgTimeoutTitle'), desc: translate('td.chgTimeoutDesc') }
  }
}

function awaitingText(translate: Translate, { kind, tasks }: TaskChange): string {
  const isReported = tasks.some((task) => !task.endReason && deliveryOf(task)?.deviceStages === 'reported')
  if (isReported) return translate('td.chgAwaitingReportedDesc')
  return translate(kind === 'restore' ? 'td.chgRestoreAwaitingDesc' : 'td.chgAwaitingDesc')
}

const KINDS = new Map([
  ['insert', 'td.chgKindInsert'],
  ['publish', 'td.chgKindPublish'],
  ['restore', 'td.chgKindRestore'],
  ['batch', 'td.chgKindBatch'],
])

export function changeKindText(translate: Translate, kind: string | undefined): string {
  return translate(KINDS.get(kind ?? '') ?? 'td.chgKindTask')
}
