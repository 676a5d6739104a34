import {
  OP_QUERY_FEATURE,
  type BleErrorCode,
  type BleSession,
  type NetworkFailure,
  type NetworkStatus,
} from '../link/deviceLink'
import { currentNetwork, isOnWifi } from '../setup/status'
import type { NetworkOp } from './networkOps'

/** What the display says about a Wi-Fi change whose outcome got lost. */
export type PendingVerdict =
  | { is: 'processing'; status?: NetworkStatus }
  | { is: 'applied'; status: NetworkStatus }
  | { is: 'failed'; code: BleErrorCode | 'not_applied'; status?: NetworkFailure }
  | { is: 'unreadable'; error: unknown }

/** Until then a display that is not on its network may still get there. */
const PENDING_RESULT_DEADLINE_MS = 120_000
export const isOverdue = ({ startedAt }: NetworkOp, now: number): boolean =>
  now - startedAt >= PENDING_RESULT_DEADLINE_MS

function judge(op: NetworkOp, status: NetworkStatus, isExpired: boolean): PendingVerdict {
  const isOnTarget = isOnWifi(status) && currentNetwork(status) === op.targetSsid
  if (isOnTarget && status.cloudConnected) return { is: 'applied', status }
  if (status.wifiState === 'CONNECTING' || !isExpired) return { is: 'processing', status }
  if (!isOnTarget) return { is: 'failed', code: 'not_applied', status }
  return { is: 'failed', code: status.internetReachable ? 'cloud_unreachable' : 'no_internet', status }
}

async function ask(session: BleSession, op: NetworkOp, now: () => number): Promise<PendingVerdict> {
  if (!session.plainInfo.features.includes(OP_QUERY_FEATURE)) {
    const status = await session.networkStatus()
    return judge(op, status, isOverdue(op, now()))
  }

  const { state, error, rollback, network } = await session.opResult(op.opId)
  switch (state) {
    case 'processing':
      return { is: 'processing', status: network }
    case 'succeeded': {
      const status = network ?? (await session.networkStatus())
      // Another phone may have taken it off its network since.
      const isGone = status.wifiState === 'DISCONNECTED' && !status.cloudConnected
      return isGone ? { is: 'failed', code: 'not_applied', status } : { is: 'applied', status }
    }
    case 'failed':
      return { is: 'failed', code: error ?? 'protocol', status: network && { ...network, rollback } }
    case 'unknown':
      // The display has no memory of it, so only its network can tell.
      return judge(op, network ?? (await session.networkStatus()), true)
  }
}

export async function readPendingVerdict(
  session: BleSession,
  op: NetworkOp,
  now: () => number,
): Promise<PendingVerdict> {
  try {
    return await ask(session, op, now)
  } catch (error) {
    return { is: 'unreadable', error }
  }
}
