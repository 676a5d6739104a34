import { beforeEach, expect, it, vi } from 'vitest'
import { BleError, type BleSession, type NetworkStatus, type OpResult } from '../link/deviceLink'
import { findNetworkOp, loadNetworkOps, putNetworkOp, removeNetworkOp, type NetworkOp } from './networkOps'
import { readPendingVerdict } from './pendingVerdict'
import { rollbackOutcome } from './rollback'

const NOW = Date.parse('2026-12-23T10:00:00Z')
const MINUTE = 60_000
const MEI = 7

beforeEach(() => void vi.useFakeTimers({ now: NOW, toFake: ['Date'] }))

const op = (number: number, given: Partial<NetworkOp> = {}): NetworkOp => ({
  opId: String(number).padStart(16, '0'),
  kind: 'connect',
  mode: 'first',
  bleId: '7K2M9A',
  targetSsid: 'Shop',
  security: 'WPA2',
  hidden: false,
  switching: false,
  startedAt: NOW,
  storeId: 11,
  ...given,
})

it('keeps the newest change of each store and display, five in all', () => {
  const forDisplay = (deviceId: number): Partial<NetworkOp> => ({
    mode: 'network',
    deviceId,
    storeId: undefined,
  })
  for (const id of [1, 2, 3, 4, 5, 6]) putNetworkOp(MEI, op(id, forDisplay(id)))
  putNetworkOp(MEI, op(7, forDisplay(6)))
  putNetworkOp(MEI, op(8))
  putNetworkOp(MEI, op(9))
  expect(loadNetworkOps(MEI).map(({ opId }) => Number(opId))).toEqual([9, 7, 5, 4, 3])
  expect(findNetworkOp(MEI, { storeId: 11 })).toEqual(op(9))
  expect(findNetworkOp(8, { storeId: 11 })).toBeNull()

  for (const { opId } of loadNetworkOps(MEI)) removeNetworkOp(MEI, opId)
  expect(localStorage).toHaveLength(0)
})

it.each([
  ['29 minutes old', { startedAt: NOW - 29 * MINUTE }, true],
  ['30 minutes old', { startedAt: NOW - 30 * MINUTE }, false],
  ['from the future', { startedAt: NOW + 1 }, false],
  ['without a network', { targetSsid: '' }, false],
  ['of a made-up display', { bleId: '../..' }, false],
])('reads a stored change that is %s: %s', (_, given, isFound) => {
  putNetworkOp(MEI, op(1, given))
  expect(findNetworkOp(MEI, { storeId: 11 }) !== null).toBe(isFound)
})

const status = (given: Partial<NetworkStatus> = {}): NetworkStatus => ({
  wifiState: 'CONNECTED',
  internetReachable: true,
  cloudConnected: false,
  autoReconnect: true,
  ssid: 'Shop',
  ...given,
})

function display(network: NetworkStatus | BleError, result?: OpResult) {
  const answer = () => (network instanceof BleError ? Promise.reject(network) : Promise.resolve(network))
  return {
    plainInfo: { features: result ? ['op_query_v1'] : [] },
    networkStatus: answer,
    opResult: () => Promise.resolve(result),
  } as unknown as BleSession
}

const online = status({ cloudConnected: true })
const elsewhere = status({ ssid: 'shop', cloudConnected: true })

it.each([
  ['on its network, soon', 60, display(status()), { is: 'processing' }],
  ['on its network, late', 120, display(status()), { is: 'failed', code: 'cloud_unreachable' }],
  [
    'without internet, late',
    120,
    display(status({ internetReachable: false })),
    { is: 'failed', code: 'no_internet' },
  ],
  ['on another network, late', 120, display(elsewhere), { is: 'failed', code: 'not_applied' }],
  ['online', 5, display(online), { is: 'applied', status: online }],
  [
    'online, and names no network',
    5,
    display(status({ cloudConnected: true, ssid: undefined, savedSsid: 'Shop' })),
    { is: 'applied' },
  ],
  ['out of reach', 5, display(new BleError('timeout')), { is: 'unreadable' }],
  ['at it', 500, display(online, { state: 'processing' }), { is: 'processing' }],
  ['sure that it worked', 5, display(status(), { state: 'succeeded' }), { is: 'applied', status: status() }],
  [
    'off its network again',
    5,
    display(status({ wifiState: 'DISCONNECTED' }), { state: 'succeeded' }),
    { is: 'failed', code: 'not_applied' },
  ],
  [
    'back where it was',
    5,
    display(online, {
      state: 'failed',
      error: 'wifi_auth_failed',
      rollback: 'restored',
      network: elsewhere,
    }),
    { is: 'failed', code: 'wifi_auth_failed', status: { ssid: 'shop', rollback: 'restored' } },
  ],
  ['without memory, online', 5, display(online, { state: 'unknown' }), { is: 'applied' }],
  [
    'without memory, connecting',
    500,
    display(status({ wifiState: 'CONNECTING' }), { state: 'unknown' }),
    { is: 'processing' },
  ],
  [
    'without memory, elsewhere',
    5,
    display(elsewhere, { state: 'unknown' }),
    { is: 'failed', code: 'not_applied' },
  ],
])('judges a display that is %s', async (_, seconds, session, verdict) => {
  const now = () => NOW + seconds * 1000
  expect(await readPendingVerdict(session, op(1), now)).toMatchObject(verdict)
})

it.each([
  ['says so', { ...status(), rollback: 'not_restored' as const }, 'Old', 'not_restored'],
  ['had none', status({ ssid: 'Old' }), '', 'none'],
  ['is on it', status({ ssid: 'Old' }), 'Old', 'restored'],
  ['is on the new one', status(), 'Old', 'none'],
  ['still has it saved', status({ wifiState: 'DISCONNECTED', savedSsid: 'Old' }), 'Old', 'kept'],
  ['says nothing', undefined, 'Old', 'unknown'],
])('tells what became of the old network when the display %s', (_, failure, previous, outcome) => {
  expect(rollbackOutcome(failure, previous, 'Shop')).toBe(outcome)
})
