import { isRecord } from '@/core/records'
import { storedRecord, userKey } from '@/core/storage/storedRecord'
import type { WifiSecurity } from '../link/deviceLink'

/** A Wi-Fi change that was sent to a display and whose outcome nobody has confirmed. It never holds the password. */
export interface NetworkOp {
  /** Also the id of the request, so that the display can be asked about exactly this one. */
  opId: string
  kind: 'connect' | 'reconnect'
  mode: 'first' | 'network' | 'repair'
  bleId: string
  targetSsid: string
  security: WifiSecurity
  hidden: boolean
  /** It replaces a network on which the display was online. */
  switching: boolean
  previousSsid?: string
  startedAt: number
  /** Of a bound display. */
  deviceId?: number
  /** Of a first set-up. */
  storeId?: number
}

export type NetworkOpQuery = { deviceId: number } | { storeId: number }

const NETWORK_OPS_KEY = 'tarvo.networkOps.v1'
const NETWORK_OPS_LIMIT = 5
const NETWORK_OP_MAX_AGE_MS = 30 * 60_000

const isOneOf = (values: readonly unknown[], value: unknown) => values.includes(value)
const isText = (value: unknown, rule: RegExp) => typeof value === 'string' && rule.test(value)
const isIdOrAbsent = (value: unknown) => value === undefined || Number.isInteger(value)

export function isValidNetworkOp(value: unknown, now = Date.now()): value is NetworkOp {
  if (!isRecord(value)) return false
  const age = now - Number(value.startedAt)
  return (
    isText(value.opId, /^[0-9a-f]{16}$/) &&
    isOneOf(['connect', 'reconnect'], value.kind) &&
    isOneOf(['first', 'network', 'repair'], value.mode) &&
    isText(value.bleId, /^[0-9A-Z]{6}$/) &&
    isText(value.targetSsid, /./s) &&
    isOneOf(['OPEN', 'WPA2', 'WPA3'], value.security) &&
    typeof value.hidden === 'boolean' &&
    typeof value.switching === 'boolean' &&
    isOneOf(['undefined', 'string'], typeof value.previousSsid) &&
    typeof value.startedAt === 'number' &&
    age >= 0 &&
    age < NETWORK_OP_MAX_AGE_MS &&
    isIdOrAbsent(value.deviceId) &&
    isIdOrAbsent(value.storeId)
  )
}

const stored = (userId: number) =>
  storedRecord<NetworkOp[]>({
    key: userKey(NETWORK_OPS_KEY, userId),
    read: (value) => (Array.isArray(value) ? value.filter((entry) => isValidNetworkOp(entry)) : null),
  })

export function loadNetworkOps(userId: number): NetworkOp[] {
  return stored(userId).read() ?? []
}

export function saveNetworkOps(userId: number, ops: readonly NetworkOp[]): void {
  if (ops.length) stored(userId).write(ops.slice(0, NETWORK_OPS_LIMIT))
  else stored(userId).remove()
}

function matches(op: NetworkOp, query: NetworkOpQuery): boolean {
  if ('deviceId' in query) return op.deviceId === query.deviceId
  return op.mode === 'first' && op.storeId === query.storeId
}

export function findNetworkOp(userId: number | undefined, query: NetworkOpQuery): NetworkOp | null {
  if (userId === undefined) return null
  return loadNetworkOps(userId).find((op) => matches(op, query)) ?? null
}

/** Keeps it in place of an older one for the same display or, in a first set-up, the same store. */
export function putNetworkOp(userId: number, op: NetworkOp): void {
  const query = op.deviceId === undefined ? { storeId: op.storeId ?? -1 } : { deviceId: op.deviceId }
  const others = loadNetworkOps(userId).filter((other) => other.opId !== op.opId && !matches(other, query))
  saveNetworkOps(userId, [op, ...others])
}

export function removeNetworkOp(userId: number | undefined, opId: string): void {
  if (userId === undefined) return
  const ops = loadNetworkOps(userId)
  const others = ops.filter((op) => op.opId !== opId)
  if (others.length < ops.length) saveNetworkOps(userId, others)
}
