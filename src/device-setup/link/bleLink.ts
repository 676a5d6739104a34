import type { BleAdapter, BleAvailability, BluetoothSettings } from '@/core/platform/bluetooth'
import { asBleError, BleError } from './bleError'
import { bleIdFromName } from './bleId'
import { decodeJsonMessage } from './bytes'
import { BLE_INFO_CHAR_UUID, BLE_PROTOCOL_VERSION } from './displayProtocol'
import { parsePlainInfo } from './displayRecords'
import { BLE_TIMING, BleRpcChannel, type BleTiming } from './rpcChannel'
import { BleCipher, createEphemeralKeyPair, deriveSessionKeys, hasCryptography } from './securedChannel'
import {
  BLE_OP_TIMEOUTS,
  createBleSession,
  type BleOpTimeouts,
  type BleScanEntry,
  type BleSession,
} from './session'

/** The way to the displays nearby. It does one thing at a time: a new scan or connect ends the one before. */
export interface BleLink {
  kind: 'native' | 'sim' | 'unsupported'
  availability(): Promise<BleAvailability>
  enableBluetooth(): Promise<void>
  openSettings(what: BluetoothSettings): Promise<void>
  /** Brings what was found, the strongest first; `onUpdate` hears of every change meanwhile. */
  scan(
    onUpdate?: (entries: BleScanEntry[]) => void,
    duration?: number,
    signal?: AbortSignal,
  ): Promise<BleScanEntry[]>
  connect(entry: BleScanEntry): Promise<BleSession>
}

export interface BleLinkOptions {
  timing?: BleTiming
  timeouts?: Partial<BleOpTimeouts>
  connectTimeoutMs?: number
  /** How long a display is looked for again before connecting, as phones rename devices now and then. */
  refreshMs?: number
}

const SCAN_MS = 12_000
/** A smaller change of the signal is noise. */
const NOTICEABLE_RSSI = 4
const UNKNOWN_RSSI = -100

export const UNSUPPORTED_LINK: BleLink = {
  kind: 'unsupported',
  availability: () => Promise.resolve('unsupported'),
  enableBluetooth: () => Promise.resolve(),
  openSettings: () => Promise.resolve(),
  scan: () => Promise.resolve([]),
  connect: () => Promise.reject(new BleError('unsupported')),
}

/** Ends with the time or with the first of the signals. */
function pause(time: number, ...signals: (AbortSignal | undefined)[]): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, time)
    const end = () => {
      clearTimeout(timer)
      resolve()
    }
    for (const signal of signals) {
      if (signal?.aborted) end()
      signal?.addEventListener('abort', end, { once: true })
    }
  })
}

/** What the phone calls that display now; null when it is not seen in time. */
export async function rescanForBleId(
  adapter: BleAdapter,
  bleId: string,
  time: number,
  signal?: AbortSignal,
): Promise<string | null> {
  const seen = new AbortController()
  let found: string | null = null
  try {
    await adapter.startScan(({ id, name }) => {
      if (found !== null || bleIdFromName(name) !== bleId) return
      found = id
      seen.abort()
    })
    await pause(time, seen.signal, signal)
  } finally {
    // Whoever ended it from outside has stopped the scan, and may have begun another.
    if (!signal?.aborted) await adapter.stopScan().catch(() => {})
  }
  return found
}

export function createBleLink(
  adapters: readonly [BleAdapter, ...BleAdapter[]],
  kind: 'native' | 'sim',
  { timing = BLE_TIMING, timeouts, connectTimeoutMs = 10_000, refreshMs = 4000 }: BleLinkOptions = {},
): BleLink {
  const [main] = adapters
  let running = new AbortController()
  let opened: Promise<unknown> = Promise.resolve()

  const stopScans = () => Promise.allSettled(adapters.map((adapter) => adapter.stopScan()))

  /** Ends what runs, and gives the signal that will end what begins now. */
  async function takeOver(): Promise<AbortSignal> {
    running.abort()
    running = new AbortController()
    const { signal } = running
    await stopScans()
    return signal
  }

  async function scan(
    onUpdate: (entries: BleScanEntry[]) => void = () => {},
    duration = SCAN_MS,
    asked?: AbortSignal,
  ): Promise<BleScanEntry[]> {
    const signal = await takeOver()
    if (signal.aborted) return []
    const entries = new Map<string, BleScanEntry>()
    const strongestFirst = () => [...entries.values()].sort((one, other) => other.rssi - one.rssi)
    let isOver = false

    const starts = adapters.map((adapter, index) =>
      adapter.startScan(({ id: platformId, name, rssi: reported }) => {
        const bleId = bleIdFromName(name)
        if (isOver || signal.aborted || !bleId) return
        const id = `${index}:${platformId}`
        const known = entries.get(id)
        const rssi = reported ?? known?.rssi ?? UNKNOWN_RSSI
        if (known?.bleId === bleId && Math.abs(known.rssi - rssi) < NOTICEABLE_RSSI) return
        entries.set(id, { id, bleId, rssi, simulated: adapter.simulated })
        onUpdate(strongestFirst())
      }),
    )
    const outcomes = await Promise.allSettled(starts)
    if (outcomes.every(({ status }) => status === 'rejected')) throw new BleError('link_failed')
    await pause(duration, signal, asked)
    isOver = true
    if (!signal.aborted) await stopScans()
    return strongestFirst()
  }

  async function open(entry: BleScanEntry, signal: AbortSignal): Promise<BleSession> {
    const [, index = '', seenAs = ''] = /^(\d+):(.*)$/s.exec(entry.id) ?? []
    const adapter = adapters[Number(index || NaN)]
    if (!adapter) throw new BleError('link_failed')
    signal.throwIfAborted()
    const platformId =
      (await rescanForBleId(adapter, entry.bleId, refreshMs, signal).catch(() => null)) ?? seenAs
    signal.throwIfAborted()

    const connection = await adapter.connect(platformId, connectTimeoutMs)
    const channel = new BleRpcChannel(connection, timing)
    try {
      signal.throwIfAborted()
      await channel.start()
      const plainInfo = parsePlainInfo(decodeJsonMessage(await connection.read(BLE_INFO_CHAR_UUID)))
      if (plainInfo.bleId !== entry.bleId) throw new BleError('protocol')
      if (!plainInfo.protocols.includes(BLE_PROTOCOL_VERSION)) throw new BleError('unsupported')
      const own = await createEphemeralKeyPair()
      const display = await channel.hello(own.pub, own.nonce)
      const keys = await deriveSessionKeys(own.privateKey, display.pub, own.nonce, display.nonce)
      signal.throwIfAborted()
      channel.secure(BleCipher.forPhone(keys))
      return createBleSession(entry, plainInfo, keys.code, channel, { ...BLE_OP_TIMEOUTS, ...timeouts })
    } catch (error) {
      channel.close()
      throw error
    }
  }

  async function connect(entry: BleScanEntry): Promise<BleSession> {
    const before = opened
    const attempt = takeOver().then(async (signal) => {
      // The phone has one connection to a device: closing the older attempt late would cut this one.
      await before
      return open(entry, signal)
    })
    opened = attempt.catch(() => {})
    try {
      return await attempt
    } catch (error) {
      throw asBleError(error, 'link_failed')
    }
  }

  return {
    kind,
    availability: () => (hasCryptography() ? main.availability() : Promise.resolve('unsupported')),
    enableBluetooth: () => main.enable(),
    openSettings: (what) => main.openSettings(what),
    scan,
    connect,
  }
}
