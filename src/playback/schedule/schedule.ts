import { tidyAd, type Ad } from '@/core/api/adRecord'
import { hasId, isRecord, readEach } from '@/core/records'
import { readDelivery, type Delivery } from '../delivery/delivery'

/** A playback task: one work that a display plays over a span of time. Times are ISO 8601 texts. */
export interface Schedule {
  id: number
  /** "pending" waits for its start, "active" has started; any other value no longer runs. */
  status: 'pending' | 'active' | (string & {})
  ad?: Ad | null
  /** The work's name when `ad` is missing. */
  adName?: string
  startTime: string
  endTime: string
  priority?: number
  /** A timed insert: it goes before every task that is none. */
  temporary?: boolean
  /** The part of the day in which it plays, as HH:mm:ss; an end before the start means the next morning. */
  dailyStartTime?: string
  dailyEndTime?: string
  /** "once" and "count" (`maxPlayCount` times) run out; everything else goes on. */
  loopMode?: 'once' | 'count' | (string & {})
  playCount?: number
  maxPlayCount?: number
  playOrder?: number
  /** Seconds for a picture that has no time of its own. */
  duration?: number
  delivery?: Delivery | null
  endedAt?: string
  updatedAt?: string
  deviceId?: number
  device?: { name: string }
}

export function readSchedule(value: unknown): Schedule | null {
  if (!hasId(value)) return null
  const { ad, delivery } = value as Schedule
  return {
    ...(value as Schedule),
    ad: isRecord(ad) ? tidyAd(ad) : null,
    delivery: readDelivery(delivery),
  }
}

/** The service answers with a list, or with a page that holds one. */
export function readSchedules(answer: unknown): Schedule[] {
  return readEach(isRecord(answer) ? answer.list : answer, readSchedule)
}

const OPEN_END = Date.UTC(2099, 11, 29)

/** Whether an end time stands for "until somebody stops it". */
export function isOpenEndTime(time: string | null | undefined): boolean {
  return readTime(time) >= OPEN_END
}

/** NaN for what is no time, so that no comparison with it holds. */
export function readTime(time: string | null | undefined): number {
  return Date.parse(time ?? '')
}
