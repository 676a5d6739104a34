import { bleErrorCode, type BleSession } from '../link/deviceLink'
import { failLink } from './linkDrop'
import { startNearbyScan } from './nearby'
import { closeLink, show, whileBusy, type NetworkPage } from './networkPage'
import { readPendingResult } from './pendingResult'
import { awaitRegistration } from './registration'
import { loadWifiList } from './wifi'

export function rejectPairing(page: NetworkPage): Promise<void> {
  page.tools.tell('net.pairMismatchHint')
  return startNearbyScan(page)
}

/** The merchant saw the same digits on both. What comes next depends on the display, and on what was interrupted. */
async function openSession(page: NetworkPage, session: BleSession, isCurrent: () => boolean): Promise<void> {
  await session.confirm()
  const { bound, state, bindingCode } = await session.info()
  if (!isCurrent()) return
  if (bound) {
    closeLink(page)
    return show(page, 'bound')
  }

  const screen = page.resumeMarker?.screen
  page.resumeMarker = null
  if (state === 'online' && bindingCode) {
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

export async function confirmPairing(page: NetworkPage): Promise<void> {
  await whileBusy(page, async (session, isCurrent) => {
    try {
      await openSession(page, session, isCurrent)
    } catch (error) {
      // A drop has led on already.
      if (isCurrent() && bleErrorCode(error) !== 'disconnected') await failLink(page, error)
    }
  })
}
