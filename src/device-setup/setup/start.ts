import type { Device } from '@/core/api/devices'
import { bleIdFromSerialHash } from '../link/deviceLink'
import { findNetworkOp, type NetworkOpQuery } from '../operations/networkOps'
import { recheckBluetooth } from './availability'
import { finishPendingOp, isManaged, show, startOver, toPending, type NetworkPage } from './networkPage'
import { claimDevice } from './owner'
import { takeUpChange } from './wifiChange'

async function buildKnownDevices(devices: readonly Device[]): Promise<ReadonlyMap<string, Device>> {
  const known = new Map<string, Device>()
  for (const device of devices) {
    // A phone without the means to derive an id has none to find a display either, which the next step says.
    const bleId = await bleIdFromSerialHash(device.serialHash).catch(() => null)
    if (bleId) known.set(bleId, device)
  }
  return known
}

/** A Wi-Fi change that was open when the merchant left: its outcome comes before anything new. */
function resumeStoredOp(page: NetworkPage, query: NetworkOpQuery): boolean {
  const op = findNetworkOp(page.tools.userId(), query)
  if (!op) return false
  takeUpChange(page, op)
  // It was bound meanwhile, so it did get online.
  if (!isManaged(page) && page.knownDevices.has(op.bleId)) {
    finishPendingOp(page)
    return false
  }
  toPending(page, 'reopened')
  return true
}

export async function initNetworkPage(page: NetworkPage): Promise<void> {
  const isCurrent = startOver(page)
  page.resumeMarker = null
  page.pendingOp = null
  show(page, 'checking')

  const shop = await page.tools.loadShop()
  if (!isCurrent()) return
  const knownDevices = await buildKnownDevices(shop.devices)
  if (!isCurrent()) return
  page.knownDevices = knownDevices
  page.stores = shop.stores
  page.storesFailed = shop.failed

  const { deviceId, storeId } = page.asked
  if (isManaged(page)) {
    const isMine = await claimDevice(page, isCurrent)
    if (isMine && !resumeStoredOp(page, { deviceId })) show(page, 'unread')
    return
  }
  page.pageStore = shop.stores.find(({ id }) => id === storeId) ?? shop.currentStore
  if (!page.pageStore) show(page, 'missing')
  else if (!resumeStoredOp(page, { storeId: page.pageStore.id })) await recheckBluetooth(page)
}
