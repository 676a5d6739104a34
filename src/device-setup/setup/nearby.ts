import { deviceName } from '@/core/api/devices'
import type { BleScanEntry } from '../link/deviceLink'
import { readyLink } from './connecting'
import { failLink } from './linkDrop'
import { isManaged, show, startOver, stopScan, toPending, type NetworkPage } from './networkPage'
import { isAnotherDisplay, scanEntryKind } from './shownDisplay'

const SCAN_MS = 12_000
const SCAN_TRIES = 3
const SCAN_RETRY_MS = 2000

export async function startNearbyScan(page: NetworkPage): Promise<void> {
  const isCurrent = startOver(page)
  // The outcome of the first display comes first: another one would take its place.
  if (page.pendingOp && !isManaged(page)) return toPending(page)
  page.resumeMarker = page.pendingOp && { screen: 'pending' }
  page.selectedEntry = null
  page.scanEntries = []
  if (!page.bleLink) show(page, 'checking')
  const link = page.bleLink ?? (await readyLink(page, isCurrent))
  if (!link) return

  const scan = new AbortController()
  page.scan = scan
  show(page, 'scan')
  const isRunning = () => isCurrent() && page.scan === scan
  const update = (entries: readonly BleScanEntry[]) => {
    if (isRunning()) page.scanEntries = entries
  }
  for (let tries = 1; isRunning(); tries++) {
    try {
      update(await link.scan(update, SCAN_MS, scan.signal))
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

function choose(page: NetworkPage, entry: BleScanEntry): void {
  stopScan(page)
  page.selectedEntry = entry
  show(page, 'verify')
}

export function pickScanEntry(page: NetworkPage, entry: BleScanEntry): void {
  const { managedDevice, tools } = page
  if (managedDevice) {
    if (!isAnotherDisplay(page, entry)) return choose(page, entry)
    return tools.tell('net.onlyThisDevice', { name: deviceName(managedDevice) })
  }
  const device = page.knownDevices.get(entry.bleId)
  switch (scanEntryKind(page, entry)) {
    case 'thisStore':
      if (device) tools.manage(device)
      return
    case 'otherStore':
      return tools.tell('net.otherStoreHint', {
        store: page.stores.find(({ id }) => id === device?.storeId)?.name ?? '',
      })
    case 'unbound':
      return choose(page, entry)
  }
}
