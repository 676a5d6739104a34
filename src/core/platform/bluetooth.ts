import { BleClient, ConnectionPriority, ScanMode } from '@capacitor-community/bluetooth-le'
import { within } from '@/core/async/within'
import { isIOS } from './platform'

export type BleAvailability = 'ready' | 'bluetooth_off' | 'permission_denied' | 'location_off' | 'unsupported'
export type BluetoothSettings = 'bluetooth' | 'location' | 'app'

export interface BleAdvertisement {
  /** What the phone calls the device; it may change from scan to scan. */
  id: string
  name?: string
  rssi?: number
}

/** One open connection to a device. Characteristics are those of the service that the adapter looks for. */
export interface BleConnection {
  mtu: number
  read(characteristic: string): Promise<Uint8Array<ArrayBuffer>>
  /** Ends when the device has accepted the value. */
  write(characteristic: string, value: Uint8Array<ArrayBuffer>): Promise<void>
  subscribe(characteristic: string, listener: (value: Uint8Array<ArrayBuffer>) => void): Promise<void>
  onDisconnect(listener: () => void): void
  disconnect(): Promise<void>
}

export interface BleAdapter {
  /** Reaches made-up devices only. */
  simulated: boolean
  availability(): Promise<BleAvailability>
  /** Asks the merchant to switch Bluetooth on, or leads to where that is done. */
  enable(): Promise<void>
  openSettings(what: BluetoothSettings): Promise<void>
  startScan(report: (found: BleAdvertisement) => void): Promise<void>
  stopScan(): Promise<void>
  connect(id: string, timeout: number): Promise<BleConnection>
}

/** What every connection can carry at least. */
const SMALLEST_MTU = 23

function androidMajorVersion(): number | null {
  const [, version] = /Android (\d+)/.exec(navigator.userAgent) ?? []
  return version ? Number(version) : null
}

/** The phone may put a question of its own to the merchant first. */
const READY_MS = 60_000
/** An attempt to connect, which takes up to ten seconds, may still be before it. */
const SCAN_CALL_MS = 15_000

/** The plugin makes its calls one after another: one that the phone never answers would hold up all others for good. */
function answered<T>(time: number, call: Promise<T>): Promise<T> {
  const timer = setTimeout(() => BleClient.enableQueue(), time)
  return within(
    time,
    call.finally(() => clearTimeout(timer)),
  )
}

const copyOf = ({ buffer, byteOffset, byteLength }: DataView) =>
  new Uint8Array(buffer, byteOffset, byteLength).slice()

async function availability(): Promise<BleAvailability> {
  try {
    await BleClient.initialize({ androidNeverForLocation: true })
  } catch (error) {
    return /permission/i.test(String(error)) ? 'permission_denied' : 'unsupported'
  }
  if (!(await BleClient.isEnabled())) return 'bluetooth_off'
  // Before Android 12 nothing is found while the location services are off.
  const needsLocation = (androidMajorVersion() ?? 12) < 12
  return needsLocation && !(await BleClient.isLocationEnabled()) ? 'location_off' : 'ready'
}

async function openSettings(what: BluetoothSettings): Promise<void> {
  if (isIOS()) return BleClient.openAppSettings()
  if (what === 'bluetooth') return BleClient.openBluetoothSettings()
  if (what === 'location') return BleClient.openLocationSettings()
  return BleClient.openAppSettings()
}

async function enable(): Promise<void> {
  if (isIOS()) return BleClient.openAppSettings()
  await BleClient.requestEnable().catch(() => BleClient.openBluetoothSettings())
}

async function connect(service: string, id: string, timeout: number): Promise<BleConnection> {
  const listeners: (() => void)[] = []
  const tellAll = () => listeners.forEach((listener) => listener())
  await BleClient.connect(id, tellAll, { timeout })
  if (!isIOS()) {
    // Only makes it faster.
    await BleClient.requestConnectionPriority(id, ConnectionPriority.CONNECTION_PRIORITY_HIGH).catch(() => {})
  }
  return {
    mtu: await BleClient.getMtu(id).catch(() => SMALLEST_MTU),
    read: async (characteristic) => copyOf(await BleClient.read(id, service, characteristic)),
    write: (characteristic, value) =>
      BleClient.write(
        id,
        service,
        characteristic,
        new DataView(value.buffer, value.byteOffset, value.length),
      ),
    subscribe: (characteristic, listener) =>
      BleClient.startNotifications(id, service, characteristic, (value) => listener(copyOf(value))),
    onDisconnect: (listener) => void listeners.push(listener),
    disconnect: () => BleClient.disconnect(id),
  }
}

/** The phone's own Bluetooth, for devices that offer this service. */
export function createNativeBleAdapter(service: string): BleAdapter {
  return {
    simulated: false,
    availability: () =>
      answered(
        READY_MS,
        availability().catch(() => 'unsupported' as const),
      ),
    enable,
    openSettings,
    startScan: (report) =>
      answered(
        SCAN_CALL_MS,
        BleClient.requestLEScan(
          { services: [service], allowDuplicates: true, scanMode: ScanMode.SCAN_MODE_LOW_LATENCY },
          ({ device, localName, rssi }) =>
            report({ id: device.deviceId, name: localName ?? device.name, rssi }),
        ),
      ),
    stopScan: () => answered(SCAN_CALL_MS, BleClient.stopLEScan()),
    connect: (id, timeout) => connect(service, id, timeout),
  }
}
