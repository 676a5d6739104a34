import { HOUR, MINUTE, SECOND } from '../core/time'
import { NEWEST } from '../displays/appVersions'
import type { AppUpdate, Display } from '../displays/records'

type DisplayApp = Partial<Pick<Display, 'care' | 'updates' | 'versionName'>>

const updated = (requestedAt: number, more: Partial<AppUpdate> = {}): DisplayApp => ({
  updates: [{ id: `update-${requestedAt}`, requestedAt, ...more }],
})

const newest: DisplayApp = { versionName: NEWEST.versionName }

/** Of Mei's displays, by their ids. */
export const seedMeiApps = (start: number): Record<number, DisplayApp> => ({
  22: newest,
  24: updated(start - 5 * HOUR, { outcome: 'verify_failed' }),
  25: { care: 'too old', versionName: '2.6.0' },
})

const FAILURES = [
  'download_failed',
  'install_failed',
  'restart_unconfirmed',
  'cancelled_on_device',
  'stalled',
  'release_changed',
  'interrupted',
  'binding_changed',
  'terminal_failed',
  'storage_insufficient',
]

/** Of the mall's, by their numbers: one for everything that can be the matter. Every seventh is offline. */
export function seedMallApps(start: number): Record<number, DisplayApp> {
  const failed = FAILURES.map((outcome, index): [number, DisplayApp] => [
    40 + index + Number(index > 1) + Number(index > 7),
    updated(start - 3 * HOUR, { outcome }),
  ])
  return {
    ...Object.fromEntries(failed),
    2: updated(start),
    3: updated(start - 10 * SECOND),
    4: { ...updated(start - 10 * SECOND), care: 'coarse' },
    5: updated(start - 20 * MINUTE),
    // It was cut off in the middle of it.
    7: updated(start - 7 * HOUR - 15 * SECOND),
    8: updated(start - HOUR, { scheduledAt: start + 12 * HOUR }),
    10: { care: 'too old', versionName: '2.6.0' },
    11: { care: 'unregistered', versionName: '' },
    12: { care: 'management_locked' },
    13: { care: 'registry_inactive' },
    14: updated(start - HOUR),
    15: { care: 'device_unavailable' },
    16: { care: 'no release' },
    17: { care: 'coarse' },
    18: newest,
    19: newest,
    20: newest,
    21: updated(start - 2 * HOUR, { scheduledAt: start + 12 * HOUR }),
    28: updated(start - 4 * HOUR, { scheduledAt: start - HOUR }),
  }
}
