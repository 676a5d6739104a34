import { connectSelected, readyLink } from './connecting'
import { findManagedDevice } from './finding'
import { startNearbyScan } from './nearby'
import { isManaged, show, startOver, toPending, type NetworkPage } from './networkPage'

export async function recheckBluetooth(page: NetworkPage): Promise<void> {
  const isCurrent = startOver(page)
  if (page.resumeMarker && page.selectedEntry) {
    if (await readyLink(page, isCurrent)) await connectSelected(page)
    return
  }
  if (isManaged(page)) return findManagedDevice(page)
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
