import { BleError } from './bleError'
import { OP_QUERY_FEATURE } from './displayProtocol'
import {
  BLE_PROGRESS_STAGES,
  normalizeWifiList,
  parseDeviceInfo,
  parseNetworkFailure,
  parseNetworkStatus,
  parseOpResult,
  readNetworkStatus,
  type BleProgressStage,
  type DeviceInfo,
  type NetworkStatus,
  type OpResult,
  type PlainInfo,
  type WifiNetwork,
} from './displayRecords'
import type { BleRequest, BleRpcChannel } from './rpcChannel'
import { validateWifiCredentials, type WifiCredentials } from './wifiCredentials'

/** A display that a scan has found. */
export interface BleScanEntry {
  /** Where it was seen and what the phone calls it there; only the link reads this. */
  id: string
  bleId: string
  rssi: number
  simulated: boolean
}

type OnProgress = (stage: BleProgressStage) => void

/** A secured connection to one display. Everything fails with a `BleError`. */
export interface BleSession {
  device: BleScanEntry
  plainInfo: PlainInfo
  /** To be compared with the six digits on the display. */
  pairingCode: string
  /** Tells the display that the merchant saw the same digits on both. */
  confirm(): Promise<void>
  /** Proves to a bound display that its owner is there. */
  auth(bindingCode: string): Promise<void>
  info(): Promise<DeviceInfo>
  networkStatus(): Promise<NetworkStatus>
  scanWifi(): Promise<WifiNetwork[]>
  /** A refusal brings a `NetworkFailure` as its data. With an id the outcome can be asked for later. */
  connectWifi(
    credentials: WifiCredentials,
    onProgress?: OnProgress,
    operationId?: string,
  ): Promise<NetworkStatus>
  reconnectWifi(onProgress?: OnProgress, operationId?: string): Promise<NetworkStatus>
  opResult(operationId: string): Promise<OpResult>
  /** Leaves the network and stays away from it. */
  disconnectWifi(): Promise<NetworkStatus>
  forgetWifi(): Promise<NetworkStatus>
  /** Both give the function that stops listening. */
  onNetwork(listener: (status: NetworkStatus) => void): () => void
  /** Tells of every end but one by `close`. */
  onClose(listener: (error: BleError) => void): () => void
  close(): void
}

export const BLE_OP_TIMEOUTS = {
  confirm: 5000,
  auth: 5000,
  info: 5000,
  'net.status': 8000,
  'wifi.scan': 20_000,
  'wifi.connect': 90_000,
  'wifi.reconnect': 90_000,
  'op.result': 8000,
  'wifi.disconnect': 15_000,
  'wifi.forget': 15_000,
}
export type BleOpTimeouts = typeof BLE_OP_TIMEOUTS

export function createBleSession(
  device: BleScanEntry,
  plainInfo: PlainInfo,
  pairingCode: string,
  channel: BleRpcChannel,
  timeouts: BleOpTimeouts = BLE_OP_TIMEOUTS,
): BleSession {
  const ask = (op: keyof BleOpTimeouts, details: Omit<BleRequest, 'op' | 'timeout'> = {}) =>
    channel.request({ op, timeout: timeouts[op], ...details })

  async function askNetwork(...request: Parameters<typeof ask>): Promise<NetworkStatus> {
    try {
      return parseNetworkStatus(await ask(...request))
    } catch (error) {
      if (!(error instanceof BleError) || error.data === undefined) throw error
      throw new BleError(error.code, parseNetworkFailure(error.data), error.local)
    }
  }

  const onStage = (onProgress?: OnProgress) => (given: string) => {
    const stage = BLE_PROGRESS_STAGES.find((known) => known === given)
    if (stage) onProgress?.(stage)
  }

  return {
    device,
    plainInfo,
    pairingCode,
    confirm: async () => void (await ask('confirm')),
    auth: async (code) => void (await ask('auth', { args: { bindingCode: code.trim().toUpperCase() } })),
    info: async () => parseDeviceInfo(await ask('info')),
    networkStatus: () => askNetwork('net.status'),
    scanWifi: async () => normalizeWifiList(await ask('wifi.scan')),
    connectWifi: async (credentials, onProgress, id) => {
      validateWifiCredentials(credentials)
      const { ssid, security, password, hidden } = credentials
      const args = {
        ssid,
        security,
        password: security === 'OPEN' ? undefined : password,
        hidden: hidden || undefined,
      }
      return askNetwork('wifi.connect', { args, onProgress: onStage(onProgress), id })
    },
    reconnectWifi: (onProgress, id) => askNetwork('wifi.reconnect', { onProgress: onStage(onProgress), id }),
    opResult: async (id) => {
      if (!plainInfo.features.includes(OP_QUERY_FEATURE)) throw new BleError('unsupported')
      return parseOpResult(await ask('op.result', { args: { id } }), id)
    },
    disconnectWifi: () => askNetwork('wifi.disconnect'),
    forgetWifi: () => askNetwork('wifi.forget'),
    onNetwork: (listener) =>
      channel.onEvent((type, data) => {
        const status = type === 'network' ? readNetworkStatus(data) : undefined
        if (status) listener(status)
      }),
    onClose: (listener) => channel.onClose(listener),
    close: () => channel.close(),
  }
}
