/*
 * Pins down which task a display plays at a given moment and when the next one starts. Each case
 * builds its tasks with `task`, which changes single fields of one that plays at `noon`, and
 * passes the moment in, so that the real clock does not matter. Further cases cover clock changes,
 * the order among several tasks, and the reading of answers and open ends.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { countUpcomingSchedules, nextScheduleStart, summarizeSchedules } from './playing'
import { isOpenEndTime, readSchedules, type Schedule } from './schedule'

// Daily windows are the phone's own time, so the moments here are too.
const at = (day: number, time: string) => new Date(`2026-03-${String(day).padStart(2, '0')}T${time}`)
const noon = at(10, '12:00:00')

let lastId = 0
/**
 * Active from 1 to 20 March, 08:00 each, without a daily window or a loop limit. A case that
 * expects "none" thus owes it to the fields it changes.
 */
function task(changes: Partial<Schedule> = {}): Schedule {
  return {
    id: ++lastId,
    status: 'active',
    ad: { id: 1, name: 'Lunch' } as Schedule['ad'],
    startTime: at(1, '08:00:00').toISOString(),
    endTime: at(20, '08:00:00').toISOString(),
    ...changes,
  }
}

const overnight = { dailyStartTime: '22:00:00', dailyEndTime: '06:00:00' }
const office = { dailyStartTime: '09:00:00', dailyEndTime: '18:00:00' }

// Both ends of a window belong to it, so 06:00:00 still plays and 06:00:01 waits for 22:00. After
// 19 March at 19:00 the next opening would be on the 20th at 09:00, an hour after the task ends,
// hence "never".
it.each([
  ['before midnight', overnight, at(10, '23:30:00'), 'now'],
  ['in the last second of the night', overnight, at(11, '06:00:00'), 'now'],
  ['just after the night', overnight, at(11, '06:00:01'), at(11, '22:00:00')],
  ['before the day opens', office, at(10, '08:59:59'), at(10, '09:00:00')],
  ['after the day closed', office, at(10, '19:00:00'), at(11, '09:00:00')],
  ['after the last day closed', office, at(19, '19:00:00'), 'never'],
  ['with an end of the day alone', { dailyEndTime: '18:00:00' }, at(10, '18:00:01'), at(11, '00:00:00')],
  ['until stopped', { endTime: '2099-12-31T00:00:00Z' }, at(25, '12:00:00'), 'now'],
  [
    'ahead of its first day',
    { startTime: at(12, '07:00:00').toISOString(), ...office },
    noon,
    at(12, '09:00:00'),
  ],
])('knows when a task plays %s', (_, changes, now, start) => {
  const { kind, startsAt } = summarizeSchedules([task(changes)], now)
  // `startsAt` is null unless the kind is "next", so the kind then supplies the word to compare.
  expect(startsAt ?? { current: 'now', next: 'next', none: 'never' }[kind]).toEqual(start)
  // Both functions have to agree: what plays already or never again has no next start.
  expect(nextScheduleStart([task(changes)], now)?.startsAt ?? null).toEqual(startsAt)
})

describe('where clocks change', () => {
  afterEach(() => vi.unstubAllEnvs())

  // From 19:00 to 09:00 it is 13 hours in the first case and 15 in the second, so adding 24 hours
  // to the last opening would miss by one. In the third, 02:30 does not exist on 8 March and moves
  // to 03:30; the hours must be set again after the change of day to get back to 02:30.
  it.each([
    ['a day of 23 hours', office, '2026-03-07T19:00:00-05:00', '2026-03-08T09:00:00-04:00'],
    ['a day of 25 hours', office, '2026-10-31T19:00:00-04:00', '2026-11-01T09:00:00-05:00'],
    [
      'the day after an hour that was left out',
      { dailyStartTime: '02:30:00', dailyEndTime: '02:45:00' },
      '2026-03-08T12:00:00-04:00',
      '2026-03-09T02:30:00-04:00',
    ],
  ])('opens at the same time of day on %s', (_, window, now, start) => {
    vi.stubEnv('TZ', 'America/New_York')
    const always = { startTime: '2026-01-01T00:00:00Z', endTime: '2099-12-31T00:00:00Z' }
    const { startsAt } = summarizeSchedules([task({ ...always, ...window })], new Date(now))
    expect(startsAt).toEqual(new Date(start))
  })
})

// An end at this very moment is already over. An empty end reads as NaN, which is never later than
// now, and a `maxPlayCount` of 0 sets no limit.
it.each([
  ['played its one time', { loopMode: 'once', playCount: 1 }, 'none'],
  ['played as often as asked', { loopMode: 'count', playCount: 3, maxPlayCount: 3 }, 'none'],
  ['loops without a limit', { loopMode: 'count', playCount: 9, maxPlayCount: 0 }, 'current'],
  ['has lost its work', { ad: null }, 'none'],
  ['was stopped', { status: 'stopped' }, 'none'],
  ['has ended', { endTime: noon.toISOString() }, 'none'],
  ['has no end', { endTime: '' }, 'none'],
])('counts out a task that %s', (_, changes, kind) => {
  expect(summarizeSchedules([task(changes)], noon).kind).toBe(kind)
})

describe('several tasks', () => {
  const breakfast = task({ priority: 1 })
  const lunch = task({ priority: 5 })
  const special = task({ priority: 5 })
  const insert = task({ temporary: true })
  const later = task({ status: 'pending', startTime: at(10, '15:00:00').toISOString() })

  it('plays the timed insert first, then the highest priority, then the first in the list', () => {
    // `lunch` and `special` share priority 5, so their order in the list decides.
    expect(summarizeSchedules([breakfast, lunch, special], noon)).toMatchObject({
      schedule: lunch,
      activeCount: 3,
    })
    // The insert wins without a priority of its own, and `activeCount` then counts inserts alone.
    expect(summarizeSchedules([lunch, insert], noon)).toMatchObject({ schedule: insert, activeCount: 1 })
  })

  it('knows the one that goes on with its earlier content until it has the new', () => {
    // The display has applied version 1 of a task that is at version 2. `readSchedules` has to
    // read this, since the choice rests on `playingEarlier`, which the raw record lacks.
    const delivery = { deviceStages: 'reported', playing: true, appliedVersion: 1, taskVersion: 2 }
    const [changed] = readSchedules([{ ...breakfast, delivery }])
    const { schedule } = summarizeSchedules([lunch, ...(changed ? [changed] : [])], noon)
    // `breakfast` wins with priority 1 against 5, and its `playing` turns from true to false on
    // reading.
    expect([schedule?.id, schedule?.delivery?.playing]).toEqual([breakfast.id, false])
  })

  it('names and counts what comes next beside what plays', () => {
    // `lunch` could play at noon already, so it is passed over here and not counted below.
    expect(nextScheduleStart([lunch, later], noon)).toEqual({ schedule: later, startsAt: at(10, '15:00:00') })
    expect(countUpcomingSchedules([lunch, later], noon)).toBe(1)
  })
})

it('reads a list of tasks from either answer and from no other', () => {
  const known = task()
  // Entries that are null or have no id are dropped one by one, without losing the rest of the
  // list.
  const answers = [[known, null], { list: [{ name: 'no id' }, known] }, { list: null }, null, 'soon']
  expect(answers.map((answer) => readSchedules(answer).map(({ id }) => id))).toEqual([
    [known.id],
    [known.id],
    [],
    [],
    [],
  ])
  expect(summarizeSchedules(undefined).kind).toBe('none')
})

it('takes the last days of 2099 for an open end', () => {
  // The limit is the start of 29 December 2099 in UTC and belongs to the open end; one second
  // earlier does not. Texts that are no time give false.
  const times = ['2099-12-29T00:00:00Z', '2099-12-28T23:59:59Z', '', 'never', undefined]
  expect(times.map(isOpenEndTime)).toEqual([true, false, false, false, false])
})
