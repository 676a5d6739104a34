/*
 * Builds what the set-up tests run on: a display, a link that finds and connects it, and a page
 * whose tools answer at once. By default all goes well: the display is new and offline, joins
 * 'Shop' and can then be bound. A test replaces single mocks to make one step go wrong. The page
 * itself comes from the real `createNetworkPage`.
 */
import { vi } from 'vitest'
import type { Device } from '@/core/api/devices'
import type { Store } from '@/core/api/stores'
import { latestWins } from '@/core/async/latestWins'
import {
  BleError,
  type BleLink,
  type BleScanEntry,
  type BleSession,
  type NetworkStatus,
} from '../link/deviceLink'
import {
  createNetworkPage,
  type NetworkPage,
  type NetworkPageTools,
  type NetworkRequest,
} from './networkPage'

export const MEI = 7
export const store = { id: 11, name: 'Nathan Road' } as Store
export const found: BleScanEntry = { id: '0:a', bleId: '7K2M9A', rssi: -50, simulated: false }
export const online: NetworkStatus = {
  wifiState: 'CONNECTED',
  internetReachable: true,
  cloudConnected: true,
  autoReconnect: true,
  ssid: 'Shop',
  savedSsid: 'Shop',
}

/** For tests: a display as the link hands it over; `drop` cuts the connection. */
export function displayNearby() {
  // Does nothing until the page registers its own listener, so `drop` can be called at any time.
  let onClose = (_: BleError) => {}
  const session = {
    device: found,
    plainInfo: { bound: false, features: ['op_query_v1'] },
    pairingCode: '482915',
    confirm: vi.fn(async () => {}),
    auth: vi.fn(async (_: string) => {}),
    info: vi.fn(async () => ({ bleId: found.bleId, bound: false, state: 'offline', bindingCode: 'SV-1' })),
    scanWifi: vi.fn(async () => [{ ssid: 'Shop', rssi: -50, band: '5', security: 'WPA2' }]),
    connectWifi: vi.fn(async () => online),
    reconnectWifi: vi.fn(async () => online),
    disconnectWifi: vi.fn(async () => online),
    forgetWifi: vi.fn(async () => online),
    networkStatus: vi.fn(async () => online),
    opResult: vi.fn(async () => ({ state: 'succeeded', network: online })),
    onNetwork: vi.fn(),
    // Keeps only the listener registered last.
    onClose: (listener: typeof onClose) => void (onClose = listener),
    close: vi.fn(),
  }
  // `drop` reads `onClose` when it is called and therefore reaches the current listener. The
  // spread copies only the top level: mocks and `plainInfo` are the same objects as in `session`.
  return { ...session, drop: () => onClose(new BleError('disconnected')) }
}

/**
 * Hands out the same display with each connection, so its mocks keep counting across a reconnect.
 */
export const linkTo = (display: ReturnType<typeof displayNearby>) => ({
  kind: 'native' as const,
  availability: vi.fn<BleLink['availability']>(async () => 'ready'),
  enableBluetooth: vi.fn<BleLink['enableBluetooth']>(async () => {}),
  openSettings: vi.fn<BleLink['openSettings']>(async () => {}),
  scan: vi.fn<BleLink['scan']>(async () => [found]),
  connect: vi.fn<BleLink['connect']>(async () => display as unknown as BleSession),
})

export function openPage(
  link: BleLink,
  tools: Partial<NetworkPageTools> = {},
  asked: Partial<NetworkRequest> = {},
  devices: readonly Device[] = [],
): NetworkPage {
  // Given tools and request fields are spread last and win over the defaults. `devices` is passed
  // on uncopied, so later additions show when the shop is loaded.
  return createNetworkPage(
    { mode: 'first', storeId: store.id, deviceId: 0, ...asked },
    {
      begin: latestWins(),
      getLink: async () => link,
      loadShop: async () => ({ stores: [store], devices, currentStore: store, failed: false }),
      lookUp: async () => 'bindable',
      loadDevice: async () => null,
      keepDevice: vi.fn(),
      wake: vi.fn(async () => {}),
      userId: () => MEI,
      now: Date.now,
      pause: async () => {},
      tell: vi.fn(),
      manage: vi.fn(),
      leave: vi.fn(),
      ...tools,
    },
  )
}
