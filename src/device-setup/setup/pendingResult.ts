import { bleErrorCode, type BleSession } from '../link/deviceLink'
import { readPendingVerdict } from '../operations/pendingVerdict'
import { findManagedDevice, findPendingDevice } from './finding'
import { isManaged, toPending, whileBusy, type NetworkPage } from './networkPage'
import { afterWifiApplied } from './registration'
import { showWifiError } from './wifiChange'

function sayUnreadable(page: NetworkPage, error: unknown): void {
  if (bleErrorCode(error) !== 'disconnected') page.tools.tell('net.pendingReadFailed')
  toPending(page)
}

/** Asks the display how the Wi-Fi change went whose answer got lost. */
export async function readPendingResult(
  page: NetworkPage,
  session: BleSession,
  isCurrent: () => boolean,
): Promise<void> {
  const { pendingOp, tools } = page
  if (!pendingOp) return
  page.pendingProcessing = false
  const verdict = await readPendingVerdict(session, pendingOp, tools.now)
  if (!isCurrent()) return
  if (verdict.is !== 'unreadable') page.lastStatus = verdict.status ?? page.lastStatus

  switch (verdict.is) {
    case 'processing':
      toPending(page)
      page.pendingProcessing = true
      return
    case 'applied':
      try {
        return await afterWifiApplied(page, session, isCurrent)
      } catch (error) {
        if (isCurrent()) sayUnreadable(page, error)
        return
      }
    case 'failed':
      return showWifiError(page, verdict.code, verdict.status)
    case 'unreadable':
      return sayUnreadable(page, verdict.error)
  }
}

export async function readPending(page: NetworkPage): Promise<void> {
  if (!page.pendingOp || page.busy || page.scan) return
  if (!page.bleSession) {
    return isManaged(page) ? findManagedDevice(page) : findPendingDevice(page, page.pendingOp.bleId)
  }
  await whileBusy(page, (session, isCurrent) => readPendingResult(page, session, isCurrent))
}
