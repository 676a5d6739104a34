/*
 * Turns the start and end of a span into translated text. An end that is missing, empty or
 * accepted by `isOpenEndTime` gives a wording with the start alone; any other end goes through
 * `spanText`, which formats both moments and does no such check itself.
 */
import { formatPaddedMoment, type TimeValue } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { isOpenEndTime } from './schedule'

export function isOpenEnd(time: string | undefined): boolean {
  return !time || isOpenEndTime(time)
}

export interface Span {
  start: string
  end?: string
}

export function impactSpanText(start: string, end?: string): string {
  return isOpenEnd(end) ? t('play.ciFrom', { start: formatPaddedMoment(start) }) : spanText(start, end)
}

/** The same within a sentence. */
export function spanWithinText(start: string, end?: string): string {
  return isOpenEnd(end) ? t('play.ciFromWithin', { start: formatPaddedMoment(start) }) : spanText(start, end)
}

/** With its end, also where that stands for "until stopped". */
export function spanText(start: TimeValue, end: TimeValue): string {
  return t('play.ciSpan', { start: formatPaddedMoment(start), end: formatPaddedMoment(end) })
}
