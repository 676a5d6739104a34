import { afterEach, expect, it } from 'vitest'
import { setLocalePreference } from '@/core/messages/catalog'
import { formatDate, formatDateTime, formatRelativeTime } from './time'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const DAY = 24 * HOUR
const now = new Date(2026, 2, 14, 12)

afterEach(() => setLocalePreference('en-US'))

it.each([
  [-5 * MINUTE, 'Just now'],
  [MINUTE - 1, 'Just now'],
  [MINUTE, '1 min ago'],
  [HOUR - 1, '59 min ago'],
  [HOUR, '1 hr ago'],
  [DAY - 1, '23 hr ago'],
  [DAY, '1 day ago'],
  [7 * DAY - 1, '6 days ago'],
  [7 * DAY, '3/7/2026'],
])('says %d ms later "%s"', (age, text) => {
  expect(formatRelativeTime(now.getTime() - age, now)).toBe(text)
})

it('goes along with a phone that moves to another time zone', () => {
  const home = formatDateTime(now)
  const { TZ } = process.env
  process.env.TZ = 'Asia/Hong_Kong'
  expect(formatDateTime(now)).not.toBe(home)
  process.env.TZ = TZ
})

it('writes Arabic dates with Gregorian months and Latin digits', async () => {
  await setLocalePreference('ar')
  expect(formatDateTime(now, { year: 'numeric', month: 'long', day: 'numeric' })).toBe('14 مارس 2026')
})

it('takes the epoch for a time and anything unreadable for none', () => {
  expect(formatDate(0)).toBe(new Date(0).toLocaleDateString('en-US'))
  for (const format of [formatDate, formatDateTime, formatRelativeTime]) {
    expect([null, undefined, '', 'soon'].map((time) => format(time))).toEqual(['', '', '', ''])
  }
})
