import { formatDateTime, type TimeValue } from '@/core/format/time'

const MOMENT = {
  year: 'numeric',
  month: 'numeric',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
} as const

/** To the minute: what a merchant needs to know of a deadline. */
export const formatMoment = (time: TimeValue) => formatDateTime(time, MOMENT)
