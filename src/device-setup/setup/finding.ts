import type { BleLink, BleScanEntry } from '../link/deviceLink'
import { connectSelected, readyLink } from './connecting'
import { startNearbyScan } from './nearby'
import { finishPendingOp, show, startOver, type NetworkPage } from './networkPage'

const FIND_MS = 20_000

/** Looks for one display until it turns up, and connects to it. False when it does not. */
async function findAndConnect(
  page: NetworkPage,
  link: BleLink,
  bleId: string,
  isCurrent: () => boolean,
): Promise<boolean> {
  const scan = (page.scan ??= new AbortController())
  const among = (entries: readonly BleScanEntry[]) => entries.find((entry) => entry.bleId === bleId)
  const stopWhenFound = (entries: readonly BleScanEntry[]) => among(entries) && scan.abort()
  const found = among(await link.scan(stopWhenFound, FIND_MS, scan.signal).catch(() => []))
  if (!isCurrent()) return true
  page.scan = null
  if (!found) return false
  page.selectedEntry = found
  await connectSelected(page)
  return true
}

/** Looks for the new display of an open Wi-Fi change, to read from it how that ended. */
export async function findPendingDevice(page: NetworkPage, bleId: string): Promise<void> {
  const isCurrent = startOver(page)
  page.resumeMarker = { screen: 'pending' }
  page.selectedEntry = null
  // From the press on, as Bluetooth may have to be loaded first.
  page.scan = new AbortController()
  const link = await readyLink(page, isCurrent)
  if (!link || (await findAndConnect(page, link, bleId, isCurrent))) return
  page.resumeMarker = null
  page.tools.tell('net.pendingNotFound')
}

/** Makes way for another new display. Should this one turn up again, it is set up like any other. */
export function forgetPendingDevice(page: NetworkPage): Promise<void> {
  finishPendingOp(page)
  return startNearbyScan(page)
}

/** Looks for the bound display whose network this is about. */
export async function findManagedDevice(page: NetworkPage): Promise<void> {
  const { expectedBleId, managedDevice } = page
  if (!managedDevice) return
  const isCurrent = startOver(page)
  page.resumeMarker = page.pendingOp && { screen: 'pending' }
  show(page, 'checking')
  const link = await readyLink(page, isCurrent)
  if (!link) return
  page.selectedEntry = null
  // It may listen without being asked, so the search goes on whatever comes of this.
  const waking = managedDevice.status === 'online' && page.tools.wake(managedDevice).catch(() => {})
  if (!expectedBleId) return startNearbyScan(page)

  show(page, 'finding')
  await waking
  if (!isCurrent()) return
  if (!(await findAndConnect(page, link, expectedBleId, isCurrent))) show(page, 'notFound')
}
