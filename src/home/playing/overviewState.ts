import type { CurrentAdView } from './currentAd'

/** What the upper half of the home page answers. */
export type OverviewState =
  | 'loading'
  | 'failed'
  | 'first-steps'
  | 'no-store'
  | 'devices-failed'
  | 'devices-loading'
  | 'no-display'
  | 'no-ads'
  | 'ad'
  | 'ad-failed'
  | 'ad-loading'

interface Overview {
  storesLoaded: boolean
  storesFailed: boolean
  storeCount: number
  hasStore: boolean
  devicesLoaded: boolean
  devicesFailed: boolean
  hasDisplay: boolean
  /** What is planned for the chosen display; null while nobody knows. */
  kind: CurrentAdView['kind'] | null
  /** The display may still show what was stopped. */
  isStopPending: boolean
  isStale: boolean
  hasSummaryFailed: boolean
}

export function overviewState(overview: Overview): OverviewState {
  if (!overview.storesLoaded) return overview.storesFailed ? 'failed' : 'loading'
  if (!overview.storeCount) return 'first-steps'
  if (!overview.hasStore) return 'no-store'
  if (!overview.devicesLoaded) return overview.devicesFailed ? 'devices-failed' : 'devices-loading'
  if (!overview.hasDisplay) return 'no-display'
  // Comes before the card even where the display reports that it plays something.
  if (overview.kind === 'none' && !overview.isStale && !overview.isStopPending) return 'no-ads'
  if (overview.kind) return 'ad'
  return overview.hasSummaryFailed ? 'ad-failed' : 'ad-loading'
}
