import { formatDateTime, type TimeValue } from '@/core/format/time'

const MOMENT = {
  month: 'numeric',
  day: 'numeric',
  hour: '2-digit',
  minute: '2-digit',
} as const

/** When something happened to a task, as its pages tell it. */
export const momentText = (time: TimeValue) => formatDateTime(time, MOMENT)
