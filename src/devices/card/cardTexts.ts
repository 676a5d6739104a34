/*
 * Words the lines of a display's card from a DisplayState that has been worked out elsewhere;
 * nothing here is stored or fetched. What is seen playing outranks what is merely scheduled, and a
 * line with nothing to tell comes back as an empty string.
 */
import { formatHour, formatMoment, formatRelativeTime } from '@/core/format/time'
import type { Orientation } from '@/core/media/orientation'
import { t } from '@/core/messages/catalog'
import { hasPlayed } from '@/playback/delivery/delivery'
import { nextScheduleStart } from '@/playback/schedule/playing'
import { workName } from '@/playback/works/workFace'
import { isLastRecord, isSeenPlaying, type Connection, type DisplayState } from '../displayState'
import type { PosterMedium } from './posterMedia'

const CONNECTIONS: Readonly<Record<Connection, string>> = {
  network: 'dev.connNetwork',
  unavailable: 'dev.connUnavailable',
  online: 'dev.connOnline',
  offline: 'dev.connOffline',
  unknown: 'dev.connUnknown',
}

export function connectionText({ connection }: Pick<DisplayState, 'connection'>): string {
  return t('dev.connection', { state: t(CONNECTIONS[connection]) })
}

export function kindText(orientation: Orientation | undefined): string {
  if (!orientation) return t('dev.kindUnknown')
  return t(orientation === 'landscape' ? 'dev.kindLandscape' : 'dev.kindPortrait')
}

/**
 * An undefined type reads as an image.
 */
export function mediumText(type: PosterMedium['type'] | undefined): string {
  return t(type === 'video' ? 'dev.typeVideo' : 'dev.typeImage')
}

/** Says whether the ad plays, will play or did. */
export function adHeading(state: DisplayState, type: string): string {
  // The order decides: old records come before playing, since a task last seen playing says
  // nothing certain once the connection is lost.
  if (!state.ad) return t(isLastRecord(state) ? 'dev.adRecord' : 'dev.adContent')
  if (isLastRecord(state)) return t('dev.adRecordType', { type })
  if (isSeenPlaying(state)) return t('dev.rc.adNow', { type })
  if (state.summary.kind === 'next') return t('dev.nextAd', { type })
  return t(wasShownLast(state) ? 'dev.adLast' : 'dev.scheduledAd', { type })
}

/** Not where the delivery knows that the ad never got that far. */
function wasShownLast({ connection, summary }: DisplayState): boolean {
  // A task without a delivery gets the benefit of the doubt. Offline, it reads as the last ad,
  // whereas a delivery that hasPlayed denies reads as scheduled.
  const delivery = summary.schedule?.delivery
  return connection === 'offline' && (!delivery || hasPlayed(delivery))
}

export function adName({ ad, tasksRead }: DisplayState): string {
  // Comes before any look at the ad, so an ad kept from an earlier read is not named while the
  // tasks are loading or have failed.
  switch (tasksRead) {
    case 'failed':
      return t('dev.schedulesFailed')
    case 'loading':
      return t('dev.schedulesLoading')
    case 'done':
      return ad ? workName(ad) : t('dev.noAdScheduled')
  }
}

export function startText(state: DisplayState): string {
  const { ad, playing, summary, tasksRead } = state
  const isNext = summary.kind === 'next' && !isSeenPlaying(state)
  // The playing task gives its own start; otherwise the summary's start goes first and that of its
  // schedule fills in.
  const start = isSeenPlaying(state) ? playing?.startTime : (summary.startsAt ?? summary.schedule?.startTime)
  const time = formatMoment(start)
  return ad && time && tasksRead === 'done' ? `${t(isNext ? 'dev.nextStartAt' : 'dev.startAt')} ${time}` : ''
}

export function heartbeatText({ device, now }: DisplayState): string {
  const label = t(device.status === 'offline' ? 'dev.lastOnline' : 'dev.heartbeat')
  return `${label} ${formatRelativeTime(device.lastHeartbeat, now) || t('dev.unknown')}`
}

/** What follows the ad that is scheduled now. */
export function nextPlanText({ summary, tasks, tasksRead, now }: DisplayState): string {
  // When the summary itself is about the next task, the heading already tells it, so no plan is
  // given.
  const next = summary.kind === 'current' && tasksRead === 'done' ? nextScheduleStart(tasks, now) : null
  if (!next?.schedule.ad) return ''
  // Compares local calendar days, not 24 hours: seen at noon, 15:00 today shows the hour alone,
  // and noon tomorrow shows the date too.
  const isToday = next.startsAt.toDateString() === now.toDateString()
  const time = isToday ? formatHour(next.startsAt) : formatMoment(next.startsAt)
  return t('dev.nextPlan', { time, name: workName(next.schedule.ad) })
}
