import { describe, expect, it } from 'vitest'
import {
  canUpdateDevice,
  isJustUpdated,
  isUpdateActive,
  isUpdateWithdrawable,
  matchesUpdateFilter,
  readUpdateState,
  stageMix,
  UPDATE_FILTERS,
  updateDisplayStatus,
  updateSteps,
  type DeviceUpdateState,
} from './deviceUpdate'
import { updateMessage, updateReasonKey, updateRowLine, updateStatusKey } from './updateWords'

const release = { releaseId: 'r2', versionName: '2.0' }
const state = (changes: object = {}) =>
  readUpdateState({
    deviceId: 1,
    online: true,
    supported: true,
    availability: 'available',
    current: { versionName: '1.0' },
    latest: release,
    stageVersion: 2,
    ...changes,
  }) as DeviceUpdateState
const offline = { online: false }
const running = (phase: string, more = {}) => ({
  request: { id: 'a', phase, progress: 40, targetVersionName: '2.0', ...more },
})
const ended = (phase: string, errorCode = '') => ({ lastResult: { phase, errorCode } })

it.each([
  [{}, 'available', 'available'],
  [running('scheduled'), 'scheduled', 'scheduled'],
  [running('queued'), 'queued', 'active'],
  [{ ...running('queued'), ...offline }, 'waitingOnline', 'active'],
  [running('downloading'), 'downloading', 'active'],
  [{ ...running('installing'), ...offline }, 'interrupted', 'active issue'],
  [{ ...running('restarting'), ...offline }, 'restarting', 'active'],
  [{ ...running('scheduled'), availability: 'unavailable' }, 'scheduled', 'scheduled'],
  [{ ...running('paused'), availability: 'already_current' }, 'latest', 'latest'],
  [{ availability: 'unregistered', supported: false }, 'unregistered', 'issue'],
  [{ availability: 'unavailable' }, 'unavailable', 'issue'],
  [{ supported: false }, 'unsupported', 'issue'],
  [ended('failed', 'download_failed'), 'failed', 'available issue'],
  [ended('failed', 'restart_unconfirmed'), 'unconfirmed', 'available issue'],
  [ended('cancelled', 'cancelled_on_device'), 'cancelled', 'available'],
  [ended('cancelled', 'withdrawn'), 'available', 'available'],
  [{ ...ended('failed'), availability: 'already_current' }, 'latest', 'latest'],
  [{ availability: 'no_release', latest: null }, 'noRelease', 'latest'],
  [{ latest: null }, 'available', ''],
])('tells %o as %s, found under "%s"', (changes, status, filters) => {
  const known = state(changes)
  expect(updateDisplayStatus(known)).toBe(status)
  const found = UPDATE_FILTERS.filter((filter) => filter !== 'all' && matchesUpdateFilter(known, filter))
  expect(found.join(' ')).toBe(filters)
})

it('lets a request be taken back until the display has it', () => {
  const asked = [running('scheduled'), running('queued'), running('queued', { lastReceiptAt: 'x' })].map(
    state,
  )
  expect(asked.map(isUpdateWithdrawable)).toEqual([true, true, false])
  expect(asked.map(isUpdateActive)).toEqual([false, true, true])
  expect(asked.some(canUpdateDevice)).toBe(false)
})

it('shows the restart of displays that report it', () => {
  expect(updateSteps(state()).at(-1)).toBe('restarting')
  expect(updateSteps(state({ stageVersion: '2' })).at(-1)).toBe('installing')
  expect([[], [state()], [state(), state({ stageVersion: 1 })]].map(stageMix)).toEqual(['v1', 'v2', 'mixed'])
})

describe('in words', () => {
  it.each([
    [{}, 'Ads may be briefly interrupted while installing.', '1.0 → 2.0'],
    [{ ...running('downloading'), ...offline }, 'the last progress received (Downloading)', '1.0 → 2.0'],
    [running('scheduled', { due: true }), 'The scheduled time has passed.', 'Updates from'],
    [ended('failed', 'verify_failed'), 'The update package failed verification. The', 'failed verification'],
    [ended('failed', 'solar_flare'), "The update didn't finish. The", "The update didn't finish"],
    [{ availability: 'already_current', ...offline }, 'the version the device last reported', '1.0'],
  ])('tells %o', (changes, message, line) => {
    expect(updateMessage(state(changes))).toContain(message)
    expect(updateRowLine(state(changes))).toContain(line)
  })

  it('tells a display that has just been updated from one that was up to date', () => {
    const updated = state({ availability: 'already_current', ...ended('succeeded') })
    expect(isJustUpdated(updated)).toBe(true)
    expect(updateMessage(updated)).toContain('confirmed the update is complete')
  })

  it('has one headline and one reason for whatever comes', () => {
    expect(updateStatusKey('latest')).toBe('upd.banner.latest')
    expect(updateStatusKey('noRelease')).toBe('upd.status.noRelease')
    expect([undefined, 'cancelled_on_device', 'stalled'].map(updateReasonKey)).toEqual([
      'upd.reason.generic',
      'upd.reason.generic',
      'upd.reason.stalled',
    ])
  })
})
