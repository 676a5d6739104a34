/*
 * Checks the English wording of time spans and of the status rows. Tasks go through readDisplay
 * and statusRows with the clock fixed at noon, so the expected times follow from offsets in hours.
 * The cases start from an online display with a fresh reading and vary the tasks, the connection
 * or the outcome of the last read.
 */
import { expect, it } from 'vitest'
import type { Device } from '@/core/api/devices'
import type { Schedule } from '@/playback/schedule/schedule'
import { readDisplay, type DisplayReading } from '../displayState'
import { formatSpan } from './span'
import { statusRows } from './statusRows'

const MINUTE = 60_000

// These spans sit around the edges where the units change: 119 minutes stay minutes while 120
// become 2 hr, and 2880 minutes are 2 days. 3000 leave 120 minutes over, hence 2 days 2 hr.
it.each([
  [59_000, 'Under 1 min'],
  [119 * MINUTE, '119 min'],
  [120 * MINUTE, '2 hr'],
  [2879 * MINUTE, '47 hr 59 min'],
  [2880 * MINUTE, '2 days'],
  [3000 * MINUTE, '2 days 2 hr'],
])('writes %i milliseconds as %s', (span, text) => {
  expect(formatSpan(span)).toBe(text)
})

/**
 * Without a zone this is noon in local time, so 12:00 and 13:00 can be expected whatever the
 * machine's zone.
 */
const noon = new Date('2026-03-10T12:00:00')
const hoursFromNoon = (hours: number) => new Date(noon.getTime() + hours * 60 * MINUTE).toISOString()
const device: Device = { id: 1, name: 'Window', uniqueCode: 'SV-1', status: 'online' }

/**
 * Unless changed, the task runs from 11:00 to 14:00: 3 hr long, with 2 hr left at noon.
 */
function task(changes: Partial<Schedule> = {}): Schedule {
  return {
    id: 1,
    status: 'active',
    ad: { id: 7, name: 'Lunch' },
    startTime: hoursFromNoon(-1),
    endTime: hoursFromNoon(2),
    ...changes,
  }
}
/**
 * With this end time the rows say 'No end' for both the length and the time left.
 */
const endless = { endTime: '2099-12-31T00:00:00Z' }
/**
 * A delivery that is playing and has not ended makes readDisplay pick this task as the one on
 * screen.
 */
const reported = { delivery: { playing: true, lastPlaying: { at: hoursFromNoon(0) } } }

function valuesOf(list: Schedule[], changes: Partial<DisplayReading> = {}): string[] {
  const schedule = { list, loaded: true, failed: false }
  const rows = statusRows(readDisplay({ device, schedule, stale: false, now: noon.getTime(), ...changes }))
  // Rows 2 and 3, counted from zero, are left out, so the third expected value belongs to row 4.
  return rows.filter((_, index) => ![2, 3].includes(index)).map(({ value }) => value)
}

it.each([
  [
    'a task in its time',
    valuesOf([task()]),
    [
      'Online',
      'Waiting for device playback receipt',
      'Lunch',
      '3 hr',
      '2 hr',
      'Task is in its playback time',
    ],
  ],
  [
    'a timed insert without an end, seen on screen',
    valuesOf([task({ ...endless, ...reported, temporary: true })]),
    [
      'Online',
      'Player reported playback (12:00)',
      'Lunch',
      'No end',
      'No end',
      'Temporary insert is in its playback time',
    ],
  ],
  [
    'a task to come',
    valuesOf([task({ startTime: hoursFromNoon(1) })]),
    [
      'Online',
      'Not yet in its playback time',
      'Lunch',
      '60 min',
      'Not started',
      'Upcoming · starts 3/10, 13:00',
    ],
  ],
  [
    'no task',
    valuesOf([]),
    ['Online', 'Nothing to play', 'No ad scheduled', '—', '—', 'No running or upcoming tasks'],
  ],
  [
    'tasks that could not be read again',
    valuesOf([], { schedule: { list: [task()], loaded: true, failed: true } }),
    ['Online', "Can't be verified", 'Unable to load schedules', '—', '—', '—'],
  ],
  [
    'a display that is offline',
    valuesOf([task()], { device: { ...device, status: 'offline' } }).slice(0, 2),
    ['Offline', 'Actual playback unconfirmed'],
  ],
  [
    'an old state',
    valuesOf([task()], { stale: true }).slice(0, 3),
    ['Status unknown', "Can't be verified", 'Lunch'],
  ],
  [
    'what a phone without network still knows',
    valuesOf([task({ ...reported })], { networkOffline: true }).slice(0, 3),
    ['Status unknown', "Can't be verified", 'Lunch'],
  ],
])('tells %s', (_, values, expected) => {
  expect(values).toEqual(expected)
})
