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
  25: { versionName: '2.9.6' },
})

/** Why an update did not go well, by the display's number. The last reason is new to the app. */
const FAILURES: Record<number, string> = {
  30: 'download_failed',
  31: 'install_failed',
  32: 'restart_unconfirmed',
  33: 'cancelled_on_device',
  34: 'stalled',
  36: 'release_changed',
  37: 'interrupted',
  38: 'binding_changed',
  40: 'terminal_failed',
  41: 'storage_insufficient',
}

/** Of the mall's, by their numbers: one for everything that can be the matter. Every seventh is offline. */
export function seedMallApps(start: number): Record<number, DisplayApp> {
  const failures = Object.entries(FAILURES).map(([number, outcome]) => [
    number,
    updated(start - 3 * HOUR, { outcome }),
  ])
  return {
    ...(Object.fromEntries(failures) as Record<number, DisplayApp>),
    2: updated(start),
    3: updated(start - 10 * SECOND),
    4: { ...updated(start - 10 * SECOND), care: 'coarse' },
    5: updated(start - 20 * MINUTE),
    // It was cut off in the middle of it.
    7: updated(start - 7 * HOUR - 15 * SECOND),
    8: updated(start - HOUR, { scheduledAt: start + 12 * HOUR }),
    11: { care: 'unregistered', versionName: '' },
    12: { care: 'management_locked' },
    13: { care: 'registry_inactive' },
    14: updated(start - HOUR),
    15: { care: 'device_unavailable' },
    16: { care: 'no release' },
    17: { care: 'coarse' },
    18: newest,
    20: newest,
    22: newest,
    21: updated(start - 2 * HOUR, { scheduledAt: start + 12 * HOUR }),
    28: updated(start - 4 * HOUR, { scheduledAt: start - HOUR }),
  }
}
