/*
 * Settles a Wi-Fi change whose outcome is open. With a link, the display is asked and its verdict
 * picks the next screen; without one, the display is looked for first and the result is read after
 * pairing. As long as nothing definite is known, the page stays on the pending screen.
 */
import { bleErrorCode, type BleSession } from '../link/deviceLink'
import { isOverdue, readPendingVerdict } from '../operations/pendingVerdict'
import { findManagedDevice, findPendingDevice } from './finding'
import { backToSettings } from './managing'
import { finishPendingOp, isManaged, toPending, whileBusy, type NetworkPage } from './networkPage'
import { afterWifiApplied } from './registration'
import { showWifiError } from './wifiChange'

/**
 * Leaves the change open for another try; a dropped link gets no message of its own here.
 */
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
  // A verdict without a status keeps the one known before.
  if (verdict.is !== 'unreadable') page.lastStatus = verdict.status ?? page.lastStatus

  switch (verdict.is) {
    case 'processing':
      toPending(page)
      page.pendingProcessing = true
      return
    case 'applied':
      // The `await` matters: without it, a rejection would pass by this `catch`. The change itself
      // went well, so a failure here leads back to pending and not to a Wi-Fi error.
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

/** It answers, but its change has no end: it may be looking for an old network that is gone, too. */
export const mayGiveUp = ({ bleSession, pendingOp, tools }: NetworkPage): boolean =>
  bleSession !== null && pendingOp !== null && isOverdue(pendingOp, tools.now())

/**
 * The change is dropped only if the way back really ended on 'network'; otherwise it stays open
 * and can still be read.
 */
export async function giveUpChange(page: NetworkPage): Promise<void> {
  await backToSettings(page)
  if (page.shownState === 'network') finishPendingOp(page)
}

export async function readPending(page: NetworkPage): Promise<void> {
  if (!page.pendingOp || page.busy || page.scan) return
  if (!page.bleSession) {
    return isManaged(page) ? findManagedDevice(page) : findPendingDevice(page, page.pendingOp.bleId)
  }
  await whileBusy(page, (session, isCurrent) => readPendingResult(page, session, isCurrent))
}
