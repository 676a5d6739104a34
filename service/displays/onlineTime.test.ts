import { expect, it } from 'vitest'
import { afterOnline } from './onlineTime'
import type { Display } from './records'

const display = (offlineSince: number | null) =>
  ({ offlineSince, outages: [{ from: 100, to: 200 }] }) as Display

it.each([
  ['before an outage', null, 50, 20, 70],
  ['over an outage', null, 50, 80, 230],
  ['from within an outage', null, 150, 20, 220],
  ['until it is lost again', 300, 250, 20, 270],
  ['without a way back', 300, 250, 80, Infinity],
  ['while it is away', 300, 400, 10, Infinity],
])('lets a display take its time %s', (_, offlineSince, since, duration, end) => {
  expect(afterOnline(display(offlineSince), since, duration)).toBe(end)
})
