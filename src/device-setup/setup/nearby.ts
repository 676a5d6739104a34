import type { BleLink, BleScanEntry } from '../link/deviceLink'
import { attachSession, failLink } from './linkDrop'
import {
  beginAttempt,
  closeLink,
  finishPendingOp,
  show,
  startOver,
  stopScan,
  toPending,
  type NetworkPage,
} from './networkPage'
import { scanEntryKind } from './shownDisplay'

const SCAN_MS = 12_000
const FIND_MS = 20_000
const SCAN_TRIES = 3
const SCAN_RETRY_MS = 2000

/** The link when Bluetooth can be used now; otherwise the screen that says why not. */
async function readyLink(page: NetworkPage, isCurrent: () => boolean): Promise<BleLink | null> {
  try {
    page.bleLink ??= await page.tools.getLink()
  } catch (error) {
    if (isCurrent()) await failLink(page, error)
    return null
  }
  const { bleLink } = page
  const availability = await bleLink.availability().catch(() => 'unsupported' as const)
  if (!isCurrent()) return null
  page.btAvailability = availability
  if (availability === 'ready') return bleLink
  show(page, availability === 'unsupported' ? 'unsupported' : 'availability')
  return null
}

export async function recheckBluetooth(page: NetworkPage): Promise<void> {
  const isCurrent = startOver(page)
  if (page.resumeMarker && page.selectedEntry) {
    if (await readyLink(page, isCurrent)) await connectSelected(page)
    return
  }
  if (page.pendingOp) return toPending(page)
  show(page, 'checking')
  if (await readyLink(page, isCurrent)) await startNearbyScan(page)
}

export async function enableBluetoothAndRecheck(page: NetworkPage): Promise<void> {
  const { bleLink, isCurrent } = page
  // The recheck says what is still missing.
  await bleLink?.enableBluetooth().catch(() => {})
  if (isCurrent()) await recheckBluetooth(page)
}

/** While the merchant is on the way to the switch, or back from it. */
export async function noticeBluetooth(page: NetworkPage): Promise<void> {
  const { bleLink, isCurrent } = page
  // Asking again for a permission that was refused would open the phone's own question.
  if (!bleLink || page.btAvailability === 'permission_denied') return
  const availability = await bleLink.availability().catch(() => null)
  if (isCurrent() && page.shownState === 'availability' && availability === 'ready')
    await recheckBluetooth(page)
}

export async function startNearbyScan(page: NetworkPage): Promise<void> {
  const isCurrent = startOver(page)
  // Its outcome comes first: another display would take its place.
  if (page.pendingOp) return toPending(page)
  page.resumeMarker = null
  page.selectedEntry = null
  page.scanEntries = []
  const { bleLink } = page
  if (!bleLink) return recheckBluetooth(page)

  const scan = new AbortController()
  page.scan = scan
  show(page, 'scan')
  const isRunning = () => isCurrent() && page.scan === scan
  const update = (entries: readonly BleScanEntry[]) => {
    if (isRunning()) page.scanEntries = entries
  }
  for (let tries = 1; isRunning(); tries++) {
    try {
      update(await bleLink.scan(update, SCAN_MS, scan.signal))
      if (isRunning()) page.scan = null
    } catch (error) {
      if (!(await readyLink(page, isRunning))) return
      if (tries === SCAN_TRIES) {
        stopScan(page)
        return failLink(page, error)
      }
      // The phone refuses a scan that follows too closely on others.
      await page.tools.pause(SCAN_RETRY_MS)
    }
  }
}

export function pickScanEntry(page: NetworkPage, entry: BleScanEntry): void {
  const device = page.knownDevices.get(entry.bleId)
  switch (scanEntryKind(page, entry)) {
    case 'thisStore':
      if (device) page.tools.manage(device)
      return
    case 'otherStore':
      return page.tools.tell('net.otherStoreHint', {
        store: page.stores.find(({ id }) => id === device?.storeId)?.name ?? '',
      })
    case 'unbound':
      stopScan(page)
      page.selectedEntry = entry
      show(page, 'verify')
  }
}

export async function connectSelected(page: NetworkPage): Promise<void> {
  const { selectedEntry, bleLink } = page
  if (!selectedEntry || !bleLink) return
  const isCurrent = startOver(page)
  show(page, 'connecting')
  try {
    const session = await bleLink.connect(selectedEntry)
    if (!isCurrent()) return session.close()
    if (session.plainInfo.bound) {
      session.close()
      return show(page, 'bound')
    }
    attachSession(page, session)
    show(page, 'pair')
  } catch (error) {
    if (isCurrent()) await failLink(page, error)
  }
}

export function cancelConnect(page: NetworkPage): void {
  closeLink(page)
  beginAttempt(page)
  page.resumeMarker = null
  if (page.pendingOp) toPending(page)
  else show(page, 'verify')
}

/** Looks for the display of an open Wi-Fi change, to read from it how that ended. */
export async function findPendingDevice(page: NetworkPage, bleId: string): Promise<void> {
  const isCurrent = startOver(page)
  page.resumeMarker = { screen: 'pending' }
  page.selectedEntry = null
  const scan = new AbortController()
  page.scan = scan
  const link = await readyLink(page, isCurrent)
  if (!link) return

  const among = (entries: readonly BleScanEntry[]) => entries.find((entry) => entry.bleId === bleId)
  const stopWhenFound = (entries: readonly BleScanEntry[]) => among(entries) && scan.abort()
  const found = among(await link.scan(stopWhenFound, FIND_MS, scan.signal).catch(() => []))
  if (!isCurrent()) return
  page.scan = null
  if (found) {
    page.selectedEntry = found
    return connectSelected(page)
  }
  page.resumeMarker = null
  page.pendingNotFound = true
  page.tools.tell('net.pendingNotFound')
}

/** Gives up on a display that was not found. Should it turn up again, it is set up like any other. */
export function forgetPendingDevice(page: NetworkPage): Promise<void> {
  finishPendingOp(page)
  return startNearbyScan(page)
}
