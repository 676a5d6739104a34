/*
 * Checks that an offset in minutes becomes a zone name, and an empty text where the phone's
 * offset, 480 in Hong Kong, is the same.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { serverZone } from './serverZone'

afterEach(() => vi.unstubAllEnvs())

it('names the service’s time zone where the phone lives in another', () => {
  vi.stubEnv('TZ', 'Asia/Hong_Kong')
  expect([480, 330, -210, 0].map((minutes) => serverZone(minutes, Date.now()))).toEqual([
    '',
    'UTC+5:30',
    'UTC-3:30',
    'UTC+0',
  ])
  vi.stubEnv('TZ', 'UTC')
  expect(serverZone(480, Date.now())).toBe('UTC+8')
})
