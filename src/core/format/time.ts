import { currentLocale, t } from '@/core/messages/catalog'

/** A date, milliseconds since the epoch or an ISO 8601 text. */
export type TimeValue = Date | number | string | null | undefined

function readTime(time: TimeValue): Date | null {
  if (time == null || time === '') return null
  const date = new Date(time)
  return Number.isNaN(date.getTime()) ? null : date
}

function dateLocaleTag(): string {
  const locale = currentLocale()
  return locale === 'ar' ? 'ar-u-ca-gregory-nu-latn' : locale
}

export function formatDate(time: TimeValue): string {
  return readTime(time)?.toLocaleDateString(dateLocaleTag()) ?? ''
}

export function formatDateTime(time: TimeValue, options?: Intl.DateTimeFormatOptions): string {
  return readTime(time)?.toLocaleString(dateLocaleTag(), options) ?? ''
}

export function formatTime(time: TimeValue, options?: Intl.DateTimeFormatOptions): string {
  return readTime(time)?.toLocaleTimeString(dateLocaleTag(), options) ?? ''
}

/** How long ago, in words, for a week; then the date. */
export function formatRelativeTime(time: TimeValue, now: Date | number = Date.now()): string {
  const date = readTime(time)
  if (!date) return ''
  const minutes = Math.floor((Number(now) - date.getTime()) / 60_000)
  if (minutes < 1) return t('u.justNow')
  if (minutes < 60) return t('u.minutesAgo', { n: minutes }, minutes)
  const hours = Math.floor(minutes / 60)
  if (hours < 24) return t('u.hoursAgo', { n: hours }, hours)
  const days = Math.floor(hours / 24)
  return days < 7 ? t('u.daysAgo', { n: days }, days) : formatDate(date)
}
