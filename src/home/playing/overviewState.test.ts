/*
 * Checks the order of precedence in overviewState, where the first matching condition decides.
 * Each row changes a few fields of a base that yields "ad", so it must leave the earlier
 * conditions unmet to reach its own.
 */
import { expect, it } from 'vitest'
import { overviewState } from './overviewState'

const playing = {
  storesLoaded: true,
  storesFailed: false,
  storeCount: 1,
  hasStore: true,
  devicesLoaded: true,
  devicesFailed: false,
  hasDisplay: true,
  kind: 'current' as const,
  isStopPending: false,
  isStale: false,
  hasSummaryFailed: false,
}

// A failed read of the stores counts only while none are loaded, hence "ad" for storesFailed
// alone.
it.each([
  ['ad', {}],
  ['loading', { storesLoaded: false }],
  ['failed', { storesLoaded: false, storesFailed: true }],
  ['ad', { storesFailed: true }],
  ['first-steps', { storeCount: 0, hasStore: false }],
  ['devices-loading', { devicesLoaded: false }],
  ['devices-failed', { devicesLoaded: false, devicesFailed: true }],
  ['no-display', { hasDisplay: false, kind: null }],
  ['no-ads', { kind: 'none' as const }],
  ['ad', { kind: 'none' as const, isStale: true }],
  ['ad', { kind: 'none' as const, isStopPending: true }],
  ['ad-loading', { kind: null }],
  ['ad-failed', { kind: null, isStale: true, hasSummaryFailed: true }],
])('shows "%s" for %o', (state, change) => {
  expect(overviewState({ ...playing, ...change })).toBe(state)
})
