import { formatHour, formatMoment, formatRelativeTime } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { summarizeSchedules } from '@/playback/schedule/playing'
import { isOpenEndTime, readTime } from '@/playback/schedule/schedule'
import { workName } from '@/playback/works/workFace'
import type { Fact } from '@/ui/UiFacts.vue'
import { isUnverifiable, type DisplayState } from '../displayState'
import { formatSpan } from './span'

const AD_LABELS = { current: 'dev.statusAdScheduled', next: 'dev.statusAdNext', none: 'dev.statusAdContent' }
const NOTHING = '—'

/** Everything the app knows of a display, line by line. */
export function statusRows(display: DisplayState): Fact[] {
  const { device, tasksRead, now } = display
  // Tasks of an earlier read still stand on the card; here they would pass for the present state.
  const state = tasksRead === 'done' ? display : { ...display, summary: summarizeSchedules([]) }
  return [
    { label: t('dev.statusConnection'), value: connectionValue(state) },
    { label: t('dev.statusPlayback'), value: playbackValue(state) },
    { label: t('dev.statusSource'), value: sourceValue(state) },
    { label: t('dev.heartbeat'), value: formatRelativeTime(device.lastHeartbeat, now) || t('dev.unknown') },
    { label: t(AD_LABELS[state.summary.kind]), value: adValue(state) },
    { label: t('dev.statusDuration'), value: durationValue(state) },
    { label: t('dev.statusRemaining'), value: remainingValue(state) },
    { label: t('dev.statusTask'), value: taskValue(state) },
  ]
}

function connectionValue({ connection }: DisplayState): string {
  if (connection === 'online') return t('dev.statusOnline')
  return t(connection === 'offline' ? 'dev.statusOffline' : 'dev.statusConnUnknown')
}

function playbackValue({ device, connection, tasksRead, playing, summary }: DisplayState): string {
  const isKnown = connection === 'online' || connection === 'offline'
  if (!isKnown || tasksRead !== 'done') return t('dev.statusUnverifiable')
  if (connection === 'offline') return t('dev.statusOfflinePending')
  if (device.delivery?.stopPending) return t('dev.rc.statusStopPending')
  const report = playing?.delivery?.lastPlaying
  if (report) return t('dev.rc.statusPlaying', { time: formatHour(report.at) })
  if (summary.kind === 'current') return t('dev.statusAwaitReceipt')
  return t(summary.kind === 'next' ? 'dev.statusNotStarted' : 'dev.statusIdle')
}

function sourceValue(state: DisplayState): string {
  if (isUnverifiable(state)) return t('dev.statusSourceStale')
  return t(
    state.device.delivery?.stages === 'reported' ? 'dev.rc.statusSourceDevice' : 'dev.statusSourceSchedule',
  )
}

function adValue({ tasksRead, summary }: DisplayState): string {
  if (tasksRead === 'failed') return t('dev.schedulesFailed')
  if (tasksRead === 'loading') return t('dev.schedulesLoading')
  return summary.schedule?.ad ? workName(summary.schedule.ad) : t('dev.statusNoAd')
}

function durationValue({ summary: { schedule } }: DisplayState): string {
  return schedule ? spanUntilEnd(readTime(schedule.startTime), schedule.endTime) : NOTHING
}

function remainingValue({ summary: { kind, schedule }, now }: DisplayState): string {
  if (!schedule) return NOTHING
  return kind === 'current' ? spanUntilEnd(now.getTime(), schedule.endTime) : t('dev.statusNotStartedShort')
}

function spanUntilEnd(start: number, end: string): string {
  return isOpenEndTime(end) ? t('dev.openEnded') : formatSpan(readTime(end) - start)
}

function taskValue({ tasksRead, summary: { kind, schedule, startsAt } }: DisplayState): string {
  if (tasksRead !== 'done') return NOTHING
  switch (kind) {
    case 'current':
      return t(schedule?.temporary ? 'dev.statusTaskTemporary' : 'dev.statusTaskInWindow')
    case 'next':
      return t('dev.statusTaskUpcoming', { time: formatMoment(startsAt) })
    case 'none':
      return t('dev.statusTaskNone')
  }
}
