/*
 * Turns the untyped answers of a display into typed records. Each parser checks its answer field
 * by field: a required field that is absent or of the wrong kind makes `needed` throw a `protocol`
 * error and so refuses the whole record, while an optional one just becomes undefined. The
 * permitted words stand in constant arrays from which the types are derived, so a new word extends
 * the check and the type together. Network statuses also arrive inside failures and operation
 * results, where an unreadable one is left out instead of thrown.
 */
import { asRecord, oneOf } from '@/core/records'
import { BleError, deviceErrorCode, type DeviceErrorCode } from './bleError'
import { isBleId } from './bleId'
import { utf8ByteLength } from './bytes'

const DISPLAY_STATES = ['unprovisioned', 'offline', 'online'] as const
const WIFI_STATES = ['DISCONNECTED', 'CONNECTING', 'CONNECTED'] as const
export const WIFI_SECURITIES = ['OPEN', 'WPA2', 'WPA3'] as const
/** How far a Wi-Fi change has got, in this order. */
export const BLE_PROGRESS_STAGES = ['sent', 'router', 'internet', 'cloud'] as const
const OP_STATES = ['processing', 'succeeded', 'failed', 'unknown'] as const
const ROLLBACK_RESULTS = ['restored', 'not_restored', 'unknown', 'none'] as const

export type DisplayState = (typeof DISPLAY_STATES)[number]
export type WifiState = (typeof WIFI_STATES)[number]
export type WifiSecurity = (typeof WIFI_SECURITIES)[number]
export type BleProgressStage = (typeof BLE_PROGRESS_STAGES)[number]
export type OpState = (typeof OP_STATES)[number]
export type RollbackResult = (typeof ROLLBACK_RESULTS)[number]

/** What a display says about itself before anybody has proven anything. */
export interface PlainInfo {
  v: number
  protocols: number[]
  bleId: string
  state: DisplayState
  /** It belongs to some account. */
  bound: boolean
  versionName?: string
  features: string[]
}

export interface DeviceInfo {
  bleId: string
  bound: boolean
  state: DisplayState
  /** The device ID under which the service knows the display. */
  bindingCode?: string
}

export interface NetworkStatus {
  wifiState: WifiState
  internetReachable: boolean
  /** The display reaches the online service. */
  cloudConnected: boolean
  autoReconnect: boolean
  ssid?: string
  savedSsid?: string
  ip?: string
  ethernetConnected?: boolean
}

/** What comes with the refusal of a Wi-Fi change: how the display is now, and what became of its old network. */
export interface NetworkFailure extends NetworkStatus {
  rollback?: RollbackResult
}

export interface WifiNetwork {
  ssid: string
  rssi: number
  band: '2.4' | '5'
  security: WifiSecurity | 'UNSUPPORTED'
}

/** How an earlier Wi-Fi change ended. */
export interface OpResult {
  state: OpState
  stage?: BleProgressStage
  error?: DeviceErrorCode | 'protocol'
  rollback?: RollbackResult
  network?: NetworkStatus
}

/**
 * Refuses undefined alone, so a valid `false`, as in `bound`, passes.
 */
function needed<T>(value: T | undefined): T {
  if (value === undefined) throw new BleError('protocol')
  return value
}

/**
 * Nothing is converted: 1 or the text `true` counts as no answer.
 */
const flag = (value: unknown): boolean | undefined => (typeof value === 'boolean' ? value : undefined)

/**
 * A text that is too long is dropped whole, not cut.
 */
const shortText = (value: unknown, length: number): string | undefined =>
  typeof value === 'string' && value !== '' && value.length <= length ? value : undefined

const bleIdOf = (value: unknown): string | undefined =>
  typeof value === 'string' && isBleId(value.trimEnd()) ? value : undefined

/**
 * Lenient where a newer display might differ: a missing `v` becomes 0, unfit protocols and
 * features are skipped, and at most 16 features are kept. An empty `protocols` passes here, but
 * connecting then fails as `unsupported`.
 */
export function parsePlainInfo(answer: unknown): PlainInfo {
  const { v, protocols, bleId, state, bound, versionName, features } = asRecord(answer)
  return {
    v: Number(v) || 0,
    protocols: Array.isArray(protocols) ? protocols.filter((entry) => Number.isInteger(entry)) : [],
    bleId: needed(bleIdOf(bleId)),
    state: needed(oneOf(DISPLAY_STATES, state)),
    bound: needed(flag(bound)),
    versionName: shortText(versionName, 64),
    features: Array.isArray(features) ? features.filter((entry) => shortText(entry, 32)).slice(0, 16) : [],
  }
}

export function parseDeviceInfo(answer: unknown): DeviceInfo {
  const { bleId, bound, state, bindingCode } = asRecord(answer)
  return {
    bleId: needed(bleIdOf(bleId)),
    bound: needed(flag(bound)),
    state: needed(oneOf(DISPLAY_STATES, state)),
    bindingCode: shortText(bindingCode, 50),
  }
}

export function parseNetworkStatus(answer: unknown): NetworkStatus {
  const given = asRecord(answer)
  return {
    wifiState: needed(oneOf(WIFI_STATES, given.wifiState)),
    internetReachable: needed(flag(given.internetReachable)),
    cloudConnected: needed(flag(given.cloudConnected)),
    autoReconnect: needed(flag(given.autoReconnect)),
    ssid: shortText(given.ssid, 64),
    savedSsid: shortText(given.savedSsid, 64),
    ip: shortText(given.ip, 45),
    ethernetConnected: flag(given.ethernetConnected),
  }
}

/** The status, or nothing when it is none. */
export function readNetworkStatus(answer: unknown): NetworkStatus | undefined {
  try {
    return parseNetworkStatus(answer)
  } catch {
    return undefined
  }
}

export function parseNetworkFailure(data: unknown): NetworkFailure | undefined {
  const status = readNetworkStatus(data)
  // Without a readable status there is no failure record either, even if `rollback` itself is
  // valid.
  return status && { ...status, rollback: oneOf(ROLLBACK_RESULTS, asRecord(data).rollback) }
}

/** Each network once, as strong as it gets, the strongest first. */
export function normalizeWifiList(answer: unknown): WifiNetwork[] {
  const { networks } = asRecord(answer)
  const strongest = new Map<string, WifiNetwork>()
  // Anything but a list counts as an empty one, and an unfit entry is skipped without spoiling the
  // others.
  for (const entry of Array.isArray(networks) ? networks : []) {
    const { ssid, rssi, band, security } = asRecord(entry)
    // Wi-Fi limits a network name to 32 bytes, not characters: 17 times `ä` is 34 bytes and is
    // left out.
    if (typeof ssid !== 'string' || ssid === '' || utf8ByteLength(ssid) > 32) continue
    // With -70, -50 and -60 for one name, -50 replaces -70 and -60 is skipped. Band and security
    // come from the entry that wins, and on a tie the first one stays.
    if (typeof rssi !== 'number' || rssi <= (strongest.get(ssid)?.rssi ?? -Infinity)) continue
    strongest.set(ssid, {
      ssid,
      rssi,
      band: band === '5' ? '5' : '2.4',
      security: oneOf(WIFI_SECURITIES, security) ?? 'UNSUPPORTED',
    })
  }
  return [...strongest.values()].sort((one, other) => other.rssi - one.rssi)
}

export function parseOpResult(answer: unknown, askedId: string): OpResult {
  const { id, state: given, stage, error, rollback, network } = asRecord(answer)
  // An answer may leave out the id, but one that names another operation must not be taken for the
  // one asked about.
  if (id !== undefined && id !== askedId) throw new BleError('protocol')
  const state = needed(oneOf(OP_STATES, given))
  // An error is read only for `failed`, and a code that the app does not know becomes `protocol`.
  // Unknown words for stage or rollback do not refuse the result; only `state` is required.
  return {
    state,
    stage: oneOf(BLE_PROGRESS_STAGES, stage),
    error: state === 'failed' ? deviceErrorCode(asRecord(error).code) : undefined,
    rollback: oneOf(ROLLBACK_RESULTS, rollback),
    network: readNetworkStatus(network),
  }
}
