import { deviceName } from '@/core/api/devices'
import type { BleScanEntry } from '../link/deviceLink'
import type { NetworkPage } from './networkPage'

export type ScanEntryKind = 'unbound' | 'thisStore' | 'otherStore'

export function scanEntryKind(page: NetworkPage, { bleId }: BleScanEntry): ScanEntryKind {
  const device = page.knownDevices.get(bleId)
  if (!device) return 'unbound'
  return device.storeId === page.pageStore?.id ? 'thisStore' : 'otherStore'
}

/** Only the one display can be managed here; any may be tried while nobody knows what it goes by. */
export const isAnotherDisplay = ({ expectedBleId }: NetworkPage, { bleId }: BleScanEntry): boolean =>
  expectedBleId !== null && expectedBleId !== bleId

/** What a display advertises. */
export const bluetoothName = (bleId: string): string => `TARVO-${bleId}`

/** The merchant's own name for it, else its Bluetooth name. */
export function shownName(page: NetworkPage, bleId: string): string {
  return deviceName(page.knownDevices.get(bleId)) || bluetoothName(bleId)
}

/** The key of the words for a strength in dBm. */
export function signalText(rssi: number): string {
  if (rssi >= -55) return 'net.signalStrong'
  return rssi >= -68 ? 'net.signalGood' : 'net.signalWeak'
}
