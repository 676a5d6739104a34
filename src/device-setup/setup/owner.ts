import type { Device } from '@/core/api/devices'
import { bleIdFromSerialHash, type BleSession } from '../link/deviceLink'
import {
  finishPendingOp,
  isManaged,
  show,
  startOver,
  type BlockedMessage,
  type NetworkPage,
} from './networkPage'

export function blockPage(page: NetworkPage, reason: BlockedMessage): void {
  startOver(page)
  page.resumeMarker = null
  // That another display answered says nothing about an open change of this one.
  if (reason !== 'net.blockedOther' && reason !== 'net.err.auth_denied') finishPendingOp(page)
  page.blockedMessage = reason
  show(page, 'blocked')
}

function noteDevice(page: NetworkPage, device: Device | null): void {
  page.managedDevice = device
  if (device) page.tools.keepDevice(device)
}

const plainCode = (code = '') => code.trim().toUpperCase()
export const isSameCode = (one?: string, other?: string): boolean =>
  plainCode(one) !== '' && plainCode(one) === plainCode(other)

/** Whether the display that the address names is in one of the merchant's stores. Otherwise the page says why not. */
export async function claimDevice(page: NetworkPage, isCurrent: () => boolean): Promise<boolean> {
  const device = await page.tools.loadDevice(page.asked.deviceId).catch(() => undefined)
  const bleId = await bleIdFromSerialHash(device?.serialHash).catch(() => null)
  if (!isCurrent()) return false

  const store = page.stores.find(({ id }) => id === device?.storeId)
  if (!device || !store) {
    const isUnknown = device === undefined || (device?.storeId && page.storesFailed)
    blockPage(page, isUnknown ? 'net.blockedUnreadable' : 'net.blockedOwner')
    return false
  }
  noteDevice(page, device)
  page.pageStore = store
  page.expectedBleId = bleId
  if (bleId) page.knownDevices = new Map(page.knownDevices).set(bleId, device)
  return true
}

function changeOfOwner({ managedDevice, stores }: NetworkPage, device: Device): BlockedMessage | null {
  if (device.id !== managedDevice?.id) return 'net.blockedChanged'
  if (!device.storeId || device.status === 'unbound') return 'net.blockedBinding'
  if (!isSameCode(device.uniqueCode, managedDevice.uniqueCode)) return 'net.blockedBinding'
  const isInPlace = device.storeId === managedDevice.storeId && stores.some(({ id }) => id === device.storeId)
  return isInPlace ? null : 'net.blockedChanged'
}

/** Asks the service once more whose display it is. "blocked" also when nobody waits for the answer any longer. */
export async function recheckOwner(
  page: NetworkPage,
  isCurrent: () => boolean,
): Promise<'ok' | 'blocked' | 'unreadable'> {
  const device = await page.tools.loadDevice(page.asked.deviceId).catch(() => undefined)
  if (!isCurrent()) return 'blocked'
  if (device === undefined) return 'unreadable'
  const reason = device ? changeOfOwner(page, device) : 'net.blockedChanged'
  if (reason) {
    blockPage(page, reason)
    return 'blocked'
  }
  noteDevice(page, device)
  return 'ok'
}

/** Asked before anything changes on a display. A new one has no owner yet. */
export async function mayChange(
  page: NetworkPage,
  session: BleSession,
  isCurrent: () => boolean,
): Promise<boolean> {
  if (!isManaged(page)) return true
  const { shownState } = page
  const owner = await recheckOwner(page, isCurrent)
  if (owner === 'unreadable') page.tools.tell('net.recheckFailed')
  // The link may have dropped meanwhile, or the merchant gone back.
  return owner === 'ok' && page.bleSession === session && page.shownState === shownState
}
