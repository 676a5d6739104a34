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

type Form = Intl.DateTimeFormatOptions
const DATE: Form = { year: 'numeric', month: 'numeric', day: 'numeric' }
const TIME: Form = { hour: 'numeric', minute: 'numeric', second: 'numeric' }

// Making a formatter takes a phone longer than a hundred uses of it.
const formatters = new Map<string, Intl.DateTimeFormat>()

function format(time: TimeValue, form: Form): string {
  const date = readTime(time)
  if (!date) return ''
  const key = phoneTimeZone() + dateLocaleTag() + JSON.stringify(form)
  // Times of shops and plans run to 24 in every language, so that a page never shows another clock than the last one.
  const formatter =
    formatters.get(key) ?? new Intl.DateTimeFormat(dateLocaleTag(), { hourCycle: 'h23', ...form })
  formatters.set(key, formatter)
  return formatter.format(date)
}

export const formatDate = (time: TimeValue) => format(time, DATE)
export const formatDateTime = (time: TimeValue, form: Form = { ...DATE, ...TIME }) => format(time, form)

const HOUR: Form = { hour: '2-digit', minute: '2-digit' }
const PADDED_DAY: Form = { month: '2-digit', day: '2-digit' }

/** Nobody plans by seconds. */
export const formatHour = (time: TimeValue) => format(time, HOUR)
export const formatMoment = (time: TimeValue) => format(time, { month: 'numeric', day: 'numeric', ...HOUR })
/** The padded ones keep their width, for plans that are compared line by line. */
export const formatPaddedDay = (time: TimeValue) => format(time, PADDED_DAY)
export const formatPaddedMoment = (time: TimeValue) => format(time, { ...PADDED_DAY, ...HOUR })
export const formatDatedMoment = (time: TimeValue) =>
  format(time, { year: 'numeric', ...PADDED_DAY, ...HOUR })
/** What a merchant needs to know of one that may be far away. */
export const formatDeadline = (time: TimeValue) => format(time, { ...DATE, ...HOUR })

let known = { offset: NaN, zone: '' }

/** Asked again only when the phone's clock moves to another zone: each answer takes a slow phone milliseconds. */
export function phoneTimeZone(): string {
  const offset = new Date().getTimezoneOffset()
  if (offset !== known.offset) known = { offset, zone: Intl.DateTimeFormat().resolvedOptions().timeZone }
  return known.zone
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
