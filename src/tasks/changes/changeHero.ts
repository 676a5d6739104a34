import { t } from '@/core/messages/catalog'
import { joined, joinedSentences } from '@/core/text/joined'
import { deliveryOf } from '@/playback/delivery/delivery'
import type { ChangedTask, TaskChange } from './taskChange'

/** What a change has come to, in a few words and a sign. */
export interface TaskChangeHero {
  title: string
  desc: string
  tone: 'neutral' | 'brand' | 'warning' | 'success'
  symbol: '✓' | '◷' | '!' | '?'
}

const WITHOUT_RECORD = {
  /** Only the same request can find the review that may hold it. */
  unreviewed: ['pr.unknownTitle', 'pr.unknownDesc'],
  missing: ['td.chgMissingTitle', 'td.chgMissingDesc'],
  /** Sent again it would end too late. */
  late: ['td.chgMissingTitle', 'td.chgMissingLate'],
  /** The phone no longer has it either. */
  forgotten: ['td.chgMissingTitle', 'td.chgMissingNoDraft'],
  /** It may have been submitted. */
  open: ['td.chgUnknownTitle', 'td.chgUnknownDesc'],
  unread: ['td.chgFailedTitle', 'td.chgFailedDesc'],
} as const

/** For a change of which there is no record to show. */
export function heroOf(outcome: keyof typeof WITHOUT_RECORD): TaskChangeHero {
  const [title, desc] = WITHOUT_RECORD[outcome]
  const isClear = outcome !== 'open' && outcome !== 'unread'
  return {
    title: t(title),
    desc: t(desc),
    tone: isClear ? 'warning' : 'neutral',
    symbol: isClear ? '!' : '?',
  }
}

/** `failure` is why the display could not apply it. */
export function changePhaseHero(
  change: TaskChange,
  formatTime: (time: string | undefined) => string,
  failure = '',
): TaskChangeHero {
  const isRestore = change.kind === 'restore'
  switch (change.phase) {
    case 'cancelled':
      return {
        title: t('td.chgCancelledTitle'),
        desc: t('td.chgCancelledDesc'),
        tone: 'neutral',
        symbol: '✓',
      }
    case 'ended':
      return {
        title: t('td.chgEndedTitle'),
        desc: t('td.chgEndedDesc'),
        tone: 'neutral',
        symbol: '✓',
      }
    case 'pending_effect':
      return {
        title: t('td.chgPendingTitle'),
        desc: t('td.chgPendingDesc', { time: formatTime(change.effectiveAt) }),
        tone: 'brand',
        symbol: '◷',
      }
    case 'recovering': {
      const trouble = recovery(change.reason, failure)
      return { ...(partlyPlayed(change, trouble) ?? trouble), tone: 'warning', symbol: '!' }
    }
    case 'applied':
      return {
        title: t(isRestore ? 'td.chgRestoreAppliedTitle' : 'td.chgAppliedTitle'),
        desc: t('td.chgAppliedDesc'),
        tone: 'success',
        symbol: '✓',
      }
    case 'played':
      return {
        title: t(isRestore ? 'td.chgRestorePlayedTitle' : 'td.chgPlayedTitle'),
        desc: t('td.chgPlayedDesc'),
        tone: 'success',
        symbol: '✓',
      }
    default:
      return {
        title: t(isRestore ? 'td.chgRestoreAwaitingTitle' : 'td.chgAwaitingTitle'),
        desc: awaitingText(change),
        tone: 'brand',
        symbol: '◷',
      }
  }
}

function recovery(reason: string | undefined, failure: string) {
  switch (reason) {
    case 'device_offline':
      return { title: t('td.chgOfflineTitle'), desc: t('td.chgOfflineDesc') }
    case 'device_failed':
      return {
        title: t('td.chgFailedApplyTitle'),
        desc: t('td.chgFailedApplyDesc', { reason: failure || t('dev.rc.reason.other') }),
      }
    case 'device_stopped':
      return { title: t('td.chgStoppedTitle'), desc: t('td.chgStoppedDesc') }
    default:
      return { title: t('td.chgTimeoutTitle'), desc: t('td.chgTimeoutDesc') }
  }
}

const displayCount = (tasks: readonly ChangedTask[]) => new Set(tasks.map(({ deviceId }) => deviceId)).size

/** Where some displays play it: how many do, and what keeps the others. */
function partlyPlayed({ tasks, reason }: TaskChange, trouble: ReturnType<typeof recovery>) {
  const live = tasks.filter(({ endReason }) => !endReason)
  const n = displayCount(live.filter((task) => deliveryOf(task)?.state === 'played'))
  const total = displayCount(live)
  if (!n || n === total) return null
  const late = live.filter(({ delivery }) => delivery?.state === 'recovering' && delivery.reason === reason)
  const devices = joined(...new Set(late.map(({ deviceName }) => deviceName)))
  return {
    title: t('td.chgPartlyTitle', { n, total }),
    desc: joinedSentences(t('td.chgPartlyDesc', { devices, trouble: trouble.title }), trouble.desc),
  }
}

function awaitingText({ kind, tasks }: TaskChange): string {
  const isReported = tasks.some((task) => !task.endReason && deliveryOf(task)?.deviceStages === 'reported')
  if (isReported) return t('td.chgAwaitingReportedDesc')
  return t(kind === 'restore' ? 'td.chgRestoreAwaitingDesc' : 'td.chgAwaitingDesc')
}

const KINDS = new Map([
  ['insert', 'td.chgKindInsert'],
  ['publish', 'td.chgKindPublish'],
  ['restore', 'td.chgKindRestore'],
  ['batch', 'td.chgKindBatch'],
])

export function changeKindText(kind: string | undefined): string {
  return t(KINDS.get(kind ?? '') ?? 'td.chgKindTask')
}
