import type { BleLink } from '../link/deviceLink'
import { attachSession, failLink } from './linkDrop'
import {
  beginAttempt,
  closeLink,
  isManaged,
  show,
  startOver,
  toPending,
  type NetworkPage,
} from './networkPage'
import { recheckOwner } from './owner'

/** The link when Bluetooth can be used now; otherwise the screen that says why not. */
export async function readyLink(page: NetworkPage, isCurrent: () => boolean): Promise<BleLink | null> {
  try {
    page.bleLink ??= await page.tools.getLink()
    const { bleLink } = page
    const availability = await bleLink.availability()
    if (!isCurrent()) return null
    page.btAvailability = availability
    if (availability === 'ready') return bleLink
    show(page, availability === 'unsupported' ? 'unsupported' : 'availability')
  } catch (error) {
    if (isCurrent()) await failLink(page, error)
  }
  return null
}

export async function connectSelected(page: NetworkPage): Promise<void> {
  const { selectedEntry, bleLink } = page
  if (!selectedEntry || !bleLink) return
  const isCurrent = startOver(page)
  show(page, 'connecting')
  if (isManaged(page)) {
    const owner = await recheckOwner(page, isCurrent)
    if (owner === 'blocked') return
    if (owner === 'unreadable') {
      page.errorCode = 'recheck'
      return show(page, 'opError')
    }
  }
  try {
    const session = await bleLink.connect(selectedEntry)
    if (!isCurrent()) return session.close()
    if (session.plainInfo.bound && !isManaged(page)) {
      session.close()
      return show(page, 'bound')
    }
    attachSession(page, session)
    show(page, 'pair')
  } catch (error) {
    if (isCurrent()) await failLink(page, error)
  }
}

/** Where a bound display's network begins, or its open change. */
export function backToUnread(page: NetworkPage): void {
  startOver(page)
  page.resumeMarker = null
  if (page.pendingOp) toPending(page)
  else show(page, 'unread')
}

export function cancelConnect(page: NetworkPage): void {
  const { expectedBleId, selectedEntry } = page
  const isExpected = !selectedEntry || selectedEntry.bleId === expectedBleId
  if (isManaged(page) && isExpected) return backToUnread(page)
  closeLink(page)
  beginAttempt(page)
  page.resumeMarker = null
  if (page.pendingOp) toPending(page)
  else show(page, 'verify')
}
