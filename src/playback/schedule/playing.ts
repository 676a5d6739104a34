import { readTime, type Schedule } from './schedule'

export interface ScheduleSummary {
  /** A task plays now, none does but one will, or nothing is going to play. */
  kind: 'current' | 'next' | 'none'
  schedule: Schedule | null
  /** With "next" only. */
  startsAt: Date | null
  /** How many tasks could play now. */
  activeCount: number
}

export interface ScheduleStart {
  schedule: Schedule
  startsAt: Date
}

type ScheduleList = readonly Schedule[] | null | undefined
type ScheduleLoop = Pick<Schedule, 'loopMode' | 'playCount' | 'maxPlayCount'>

export function isPendingOrActive({ status }: Pick<Schedule, 'status'>): boolean {
  return status === 'pending' || status === 'active'
}

/** Whether it has played as often as it was to. */
export function isScheduleExhausted({ loopMode, playCount, maxPlayCount }: ScheduleLoop): boolean {
  const plays = playCount ?? 0
  const limit = maxPlayCount ?? 0
  if (loopMode === 'once') return plays > 0
  return loopMode === 'count' && limit > 0 && plays >= limit
}

export function isScheduleStarted(
  { status, startTime }: Pick<Schedule, 'status' | 'startTime'>,
  now: number,
): boolean {
  return status === 'active' || readTime(startTime) <= now
}

/** Those that play at some time from now on, as far as their dates and loops go. */
function liveSchedules(schedules: ScheduleList, now: Date): Schedule[] {
  return (schedules ?? []).filter(
    (schedule) =>
      isPendingOrActive(schedule) &&
      schedule.ad &&
      !isScheduleExhausted(schedule) &&
      readTime(schedule.endTime) > now.getTime(),
  )
}

function isInDailyWindow({ dailyStartTime, dailyEndTime }: Schedule, moment: Date): boolean {
  const start = dailyStartTime || '00:00:00'
  const end = dailyEndTime || '23:59:59'
  const time = moment.toTimeString().slice(0, 8)
  return start <= end ? start <= time && time <= end : start <= time || time <= end
}

/** The first moment from `from` on at which the task may play, or null when it ends before. */
function nextPlayableStart(schedule: Schedule, from: Date): Date | null {
  const endTime = readTime(schedule.endTime)
  const earliest = new Date(Math.max(readTime(schedule.startTime), from.getTime()))
  if (!(earliest.getTime() < endTime)) return null
  if (isInDailyWindow(schedule, earliest)) return earliest

  const [hours = 0, minutes = 0, seconds = 0] = (schedule.dailyStartTime || '')
    .split(':')
    .map((part) => +part || 0)
  const opening = new Date(earliest)
  opening.setHours(hours, minutes, seconds, 0)
  if (opening <= earliest) {
    // By the calendar: a day with a clock change is not 24 hours long.
    opening.setDate(opening.getDate() + 1)
    opening.setHours(hours, minutes, seconds, 0)
  }
  return opening.getTime() < endTime ? opening : null
}

/** The earliest first; equal ones as they stand in the list. */
function playableStarts(schedules: readonly Schedule[], now: Date): ScheduleStart[] {
  return schedules
    .flatMap((schedule) => {
      const startsAt = nextPlayableStart(schedule, now)
      return startsAt ? [{ schedule, startsAt }] : []
    })
    .sort((a, b) => a.startsAt.getTime() - b.startsAt.getTime())
}

/** What a display plays now, or else what it plays next. */
export function summarizeSchedules(schedules: ScheduleList, now = new Date()): ScheduleSummary {
  const live = liveSchedules(schedules, now).sort((a, b) => (b.priority ?? 0) - (a.priority ?? 0))
  const playable = live.filter(
    (schedule) => readTime(schedule.startTime) <= now.getTime() && isInDailyWindow(schedule, now),
  )
  const inserts = playable.filter(({ temporary }) => temporary)
  const candidates = inserts.length ? inserts : playable
  // While new content is on its way to a task, the display tells which one it is.
  const current = playable.find(({ delivery }) => delivery?.playingEarlier) ?? candidates[0]
  if (current) return { kind: 'current', schedule: current, startsAt: null, activeCount: candidates.length }

  const [next] = playableStarts(live, now)
  return next
    ? { kind: 'next', ...next, activeCount: 0 }
    : { kind: 'none', schedule: null, startsAt: null, activeCount: 0 }
}

/** What begins after now, beside anything that could play already. */
export function nextScheduleStart(schedules: ScheduleList, now = new Date()): ScheduleStart | null {
  const starts = playableStarts(liveSchedules(schedules, now), now)
  return starts.find(({ startsAt }) => startsAt > now) ?? null
}

export function countUpcomingSchedules(schedules: ScheduleList, now: Date): number {
  return liveSchedules(schedules, now).filter((schedule) => !isScheduleStarted(schedule, now.getTime()))
    .length
}
