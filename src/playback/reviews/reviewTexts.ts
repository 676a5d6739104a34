/*
 * Turns the raw fields of a publish review into the texts and tones that a page shows. States,
 * timing and items each have their own entry points, which share no state and hand their wording
 * to the message catalog. Unknown states still get a label and a tone, and a start time that can't
 * be read leads to a wording without a date.
 */
import { formatDatedMoment } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { impactSpanText } from '../schedule/spanTexts'
import type { ReviewItem } from '../works/playlist'
import type { ReviewTiming } from './publishReview'

const PENDING = ['screening', 'manual', 'appealing']

/** Whether the outcome is still open, so that it is worth asking again. */
export function isReviewPending(state: string): boolean {
  return PENDING.includes(state)
}

const STATES = new Map([
  ['screening', 'pr.stateScreening'],
  ['manual', 'pr.stateManual'],
  ['approved', 'pr.stateApproved'],
  ['rejected', 'pr.stateRejected'],
  ['appealing', 'pr.stateAppealing'],
  ['deleted', 'pr.stateDeleted'],
])

export function reviewStateLabel(state: string): string {
  return t(STATES.get(state) ?? 'pr.stateUnknown')
}

export function reviewStateTone(state: string): 'danger' | 'success' | 'neutral' | 'brand' {
  switch (state) {
    case 'rejected':
      return 'danger'
    case 'approved':
      return 'success'
    case 'deleted':
      return 'neutral'
    // The three pending states land here, and so does a state that this code does not know.
    default:
      return 'brand'
  }
}

/** A day and a time without a zone are the phone's own. */
function readLocalTime(text: string): Date | null {
  // "2026-12-23 15:00:00" becomes "2026-12-23T15:00:00", which `Date` reads as local time. A text
  // with a zone does not match and is parsed as it stands.
  const local = /^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d(:\d\d)?)$/.exec(text)
  const time = new Date(local ? `${local[1]}T${local[2]}` : text)
  return Number.isNaN(time.getTime()) ? null : time
}

const MINUTE = 60_000

/** When the change plays once it is approved. */
export function reviewTimingText(kind: string, timing: ReviewTiming): string {
  const { openEnded, durationMinutes, queue, startNow } = timing
  const start = readLocalTime(timing.startTime)
  if (kind === 'insert') {
    if (!start) return t('pr.timingInsertUnknown')
    const hasEnd = !openEnded && durationMinutes > 0
    // 90 minutes from 15:00 end at 16:30. An empty text tells `impactSpanText` that there is no
    // end.
    const end = hasEnd ? new Date(start.getTime() + durationMinutes * MINUTE).toISOString() : ''
    return t('pr.timingInsert', { span: impactSpanText(start.toISOString(), end) })
  }
  // The queue goes before an immediate start, and that before a given time; without a readable
  // time the text says that it starts now.
  const startText = queue
    ? t('pr.startQueue')
    : startNow || !start
      ? t('pr.startNow')
      : t('pr.startAt', { time: formatDatedMoment(start) })
  if (openEnded) return `${startText} · ${t('pr.endOpen')}`
  // Written as a negation so that NaN and a missing number count as no duration too.
  if (!(durationMinutes > 0)) return startText
  return `${startText} · ${t('pr.endAfter', { d: durationMinutesText(durationMinutes) })}`
}

const HOUR = 60
const DAY = 24 * HOUR

export function durationMinutesText(minutes: number): string {
  // Only whole days are told in days: 2880 minutes are 2 days, but 1500 are 25 hours and 1530 are
  // 25 hours and 30 minutes.
  if (minutes >= DAY && minutes % DAY === 0) {
    const n = minutes / DAY
    return t('pr.durDays', { n }, n)
  }
  // Zero and less read as one minute.
  if (minutes < HOUR) return t('pr.durMinutes', { n: Math.max(1, minutes) })
  const [h, m] = [Math.floor(minutes / HOUR), minutes % HOUR]
  return m ? t('pr.durHoursMinutes', { h, m }) : t('pr.durHours', { n: h })
}

/**
 * A time of 0 counts as missing and becomes 10 seconds as well.
 */
const secondsOf = ({ imageSeconds }: ReviewItem) => imageSeconds || 10

/** What a change would play, in a few words. */
export function reviewItemsSummary(items: readonly ReviewItem[]): string {
  const images = items.filter(({ type }) => type === 'image')
  // Whatever is not an image counts as a video.
  const videos = items.length - images.length
  if (images.length && videos) return t('dev.typeMixed', { images: images.length, videos })
  if (videos) return `${t('dev.typeVideo')} · ${t('dev.untilEnd')}`
  if (!images.length) return ''
  const seconds = images.map(secondsOf)
  // There is at least one image here; without any, `Math.min` and `Math.max` would give
  // infinities.
  const [min, max] = [Math.min(...seconds), Math.max(...seconds)]
  const timing = min === max ? t('dev.secondsEach', { n: min }) : t('dev.secondsRange', { min, max })
  return `${t('dev.typeImage')} · ${timing}`
}

/** When the next item follows. */
export function reviewItemRuleText(item: ReviewItem): string {
  if (item.type !== 'video') return t('td.seconds', { n: secondsOf(item) })
  const n = Math.max(1, item.videoPlays ?? 1)
  return t('td.playsSwitch', { n }, n)
}
