/*
 * Carries on once the digits have been compared: a mismatch leads back to the scan, a match
 * confirms the session and opens the display on one of two paths, for a managed page or a new
 * display. Both paths read the display first and use up the resume marker, which tells the screen
 * that was interrupted. They ask `isCurrent` after these reads, so that a run that was overtaken
 * leaves the page alone.
 */
import { bleErrorCode, type BleSession } from '../link/deviceLink'
import { failLink } from './linkDrop'
import { startNearbyScan } from './nearby'
import { closeLink, isManaged, show, whileBusy, type NetworkPage } from './networkPage'
import { blockPage, isSameCode } from './owner'
import { readPendingResult } from './pendingResult'
import { awaitRegistration } from './registration'
import { isFullyOnline } from './status'
import { loadWifiList } from './wifi'

export function rejectPairing(page: NetworkPage): Promise<void> {
  page.tools.tell('net.pairMismatchHint')
  return startNearbyScan(page)
}

/** What comes next depends on the display, and on what was interrupted. */
async function openNewDisplay(
  page: NetworkPage,
  session: BleSession,
  isCurrent: () => boolean,
): Promise<void> {
  const { bound, state, bindingCode } = await session.info()
  if (!isCurrent()) return
  if (bound) {
    closeLink(page)
    return show(page, 'bound')
  }

  // The marker counts once: it is copied and then cleared, so a later pairing does not jump to the
  // same screen again.
  const screen = page.resumeMarker?.screen
  page.resumeMarker = null
  if (state === 'online' && bindingCode) {
    // A failed read costs only the network's name: the status becomes null and the name empty,
    // while the registration needs just the binding code.
    const status = await session.networkStatus().catch(() => null)
    if (!isCurrent()) return
    page.lastStatus = status
    page.shownTargetSsid = status?.ssid ?? ''
    return awaitRegistration(page, bindingCode, isCurrent)
  }
  if (screen === 'pending') return readPendingResult(page, session, isCurrent)
  if (screen === 'password') return show(page, 'password')
  show(page, 'wifi')
  void loadWifiList(page)
}

/** Makes sure that it is the merchant's own display, and the one that is meant. */
async function openBoundDisplay(
  page: NetworkPage,
  session: BleSession,
  isCurrent: () => boolean,
): Promise<void> {
  const uniqueCode = page.managedDevice?.uniqueCode ?? ''
  if (session.plainInfo.bound) {
    try {
      await session.auth(uniqueCode)
    } catch (error) {
      // Only a refusal blocks the page. Other errors go up to `confirmPairing`, which hands them
      // to `failLink`.
      if (bleErrorCode(error) !== 'auth_denied') throw error
      if (isCurrent()) blockPage(page, 'net.err.auth_denied')
      return
    }
  }
  const { bindingCode } = await session.info()
  if (!isCurrent()) return
  // The code is compared even after a successful `auth`, and also for a display that is not bound
  // and skipped it.
  if (!isSameCode(bindingCode, uniqueCode)) return blockPage(page, 'net.blockedOther')

  const screen = page.resumeMarker?.screen
  page.resumeMarker = null
  if (screen === 'pending') return readPendingResult(page, session, isCurrent)
  const status = await session.networkStatus()
  if (!isCurrent()) return
  page.lastStatus = status
  // An interrupted screen goes first. Without one, mode 'repair' with `cloudConnected` false gives
  // 'diagnose', while a display that is fully online gives 'network' in either mode.
  show(page, screen ?? (page.asked.mode === 'repair' && !isFullyOnline(status) ? 'diagnose' : 'network'))
  if (screen === 'wifi') void loadWifiList(page)
}

/** The merchant saw the same digits on both. */
export async function confirmPairing(page: NetworkPage): Promise<void> {
  await whileBusy(page, async (session, isCurrent) => {
    try {
      await session.confirm()
      const open = isManaged(page) ? openBoundDisplay : openNewDisplay
      await open(page, session, isCurrent)
    } catch (error) {
      // A drop has led on already.
      if (isCurrent() && bleErrorCode(error) !== 'disconnected') await failLink(page, error)
    }
  })
}
