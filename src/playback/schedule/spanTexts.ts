import { formatDateTime, type TimeValue } from '@/core/format/time'
import { t } from '@/core/messages/catalog'
import { isOpenEndTime } from './schedule'

const DAY = { month: '2-digit', day: '2-digit' } as const
const MOMENT = { ...DAY, hour: '2-digit', minute: '2-digit' } as const

export const dayText = (time: TimeValue) => formatDateTime(time, DAY)
export const momentText = (time: TimeValue) => formatDateTime(time, MOMENT)
export const joined = (...texts: (string | false | undefined)[]) => texts.filter(Boolean).join(' · ')

export function isOpenEnd(time: string | undefined): boolean {
  return !time || isOpenEndTime(time)
}

export interface Span {
  start: string
  end?: string
}

export function impactSpanText(start: string, end?: string): string {
  return isOpenEnd(end) ? t('play.ciFrom', { start: momentText(start) }) : spanText(start, end)
}

/** The same within a sentence. */
export function spanWithinText(start: string, end?: string): string {
  return isOpenEnd(end) ? t('play.ciFromWithin', { start: momentText(start) }) : spanText(start, end)
}

/** With its end, also where that stands for "until stopped". */
export function spanText(start: TimeValue, end: TimeValue): string {
  return t('play.ciSpan', { start: momentText(start), end: momentText(end) })
}
