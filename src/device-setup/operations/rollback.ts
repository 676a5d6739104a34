import type { NetworkFailure, RollbackResult } from '../link/deviceLink'

/** "kept": the display still has the old network saved, and has not gone back to it yet. */
export type RollbackOutcome = RollbackResult | 'kept'

/** What became of the old network when a change failed. Where the display does not say, its status tells. */
export function rollbackOutcome(
  failure: NetworkFailure | undefined,
  previousNetwork: string,
  target: string,
): RollbackOutcome {
  if (failure?.rollback) return failure.rollback
  if (!previousNetwork) return 'none'
  if (failure?.wifiState === 'CONNECTED') {
    if (failure.ssid === previousNetwork) return 'restored'
    if (failure.ssid === target) return 'none'
  }
  return failure?.savedSsid === previousNetwork ? 'kept' : 'unknown'
}
