import { pickedMoment } from '@/core/format/pickerTime'

/** When a task plays, as the service is asked for it. */
export interface TimingBody {
  startNow: boolean
  /** Local time, "YYYY-MM-DD HH:mm:ss": the call that carries it names the phone's time zone. */
  startTime?: string
  openEnded: boolean
  durationMinutes?: number
}

/** When a task plays, as the merchant chooses it. The times are those of a native picker: "YYYY-MM-DDTHH:mm". */
export interface ChosenTimes {
  startMode: 'now' | 'scheduled'
  endMode: 'continuous' | 'specified'
  startAt: string
  endAt: string
}

const MINUTE = 60_000
const YEAR_IN_MINUTES = 525_600

/** A day and a time that other years have, but the phone's clock jumps over. */
function isSkipped(text: string): boolean {
  const written = Date.parse(`${text}Z`)
  const isTime = !Number.isNaN(written) && new Date(written).toISOString().slice(0, 16) === text
  return isTime && Number.isNaN(pickedMoment(text))
}

/** What to ask for, or the key of what is wrong and the field that it is about. */
export type Timing = { body: TimingBody; problem?: undefined } | { problem: string; field: 'start' | 'end' }

export function taskTiming(times: ChosenTimes, now: number): Timing {
  const { startMode, endMode, startAt, endAt } = times
  const startNow = startMode === 'now'
  if (!startNow && isSkipped(startAt)) return { problem: 'nt.errSkipped', field: 'start' }
  const start = startNow ? now : pickedMoment(startAt)
  if (!(start >= now && start <= now + YEAR_IN_MINUTES * MINUTE)) {
    return { problem: 'nt.errStart', field: 'start' }
  }
  const startFields = { startNow, ...(startNow ? {} : { startTime: `${startAt.replace('T', ' ')}:00` }) }
  if (endMode === 'continuous') return { body: { ...startFields, openEnded: true } }

  if (isSkipped(endAt)) return { problem: 'nt.errSkipped', field: 'end' }
  const end = new Date(endAt).getTime()
  if (!(end > start)) return { problem: 'nt.errEndOrder', field: 'end' }
  const durationMinutes = Math.floor((end - start) / MINUTE)
  if (durationMinutes < 1 || durationMinutes > YEAR_IN_MINUTES) {
    return { problem: 'nt.errEndRange', field: 'end' }
  }
  return { body: { ...startFields, openEnded: false, durationMinutes } }
}
