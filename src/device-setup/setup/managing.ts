import { bleErrorCode } from '../link/deviceLink'
import { findManagedDevice } from './finding'
import { beginAttempt, clearPassword, show, toPending, whileBusy, type NetworkPage } from './networkPage'
import { mayChange } from './owner'
import { loadWifiList } from './wifi'

/** A drop has its own screen. */
const isTold = (error: unknown) => bleErrorCode(error) === 'disconnected'

function failOperation(page: NetworkPage, error: unknown): void {
  page.errorCode = bleErrorCode(error)
  show(page, 'opError')
}

/** Reads the status from the display and shows it, as it is or with advice. */
export async function readNetworkStatus(
  page: NetworkPage,
  next: 'network' | 'diagnose' = 'network',
  onError = failOperation,
): Promise<void> {
  if (!page.bleSession) return findManagedDevice(page)
  await whileBusy(page, async (session, isCurrent) => {
    const { shownState } = page
    // Whoever has gone on meanwhile is not called back.
    const isAwaited = () => isCurrent() && page.shownState === shownState
    try {
      const status = await session.networkStatus()
      if (!isAwaited()) return
      page.lastStatus = status
      show(page, next)
    } catch (error) {
      if (isAwaited() && !isTold(error)) onError(page, error)
    }
  })
}

function showWhatIsKnown(page: NetworkPage): void {
  if (page.bleSession && page.lastStatus) show(page, 'network')
  else if (page.pendingOp) toPending(page)
  else show(page, 'unread')
}

export async function backToSettings(page: NetworkPage): Promise<void> {
  clearPassword(page)
  if (page.bleSession && !page.busy) return readNetworkStatus(page, 'network', showWhatIsKnown)
  // A change that still waits for the service must not go out.
  beginAttempt(page)
  showWhatIsKnown(page)
}

export async function changeWifi(page: NetworkPage): Promise<void> {
  if (!page.bleSession) return findManagedDevice(page)
  clearPassword(page)
  show(page, 'wifi')
  await loadWifiList(page)
}

export async function disconnectOrForget(page: NetworkPage): Promise<void> {
  const isForgotten = page.shownState === 'confirmForget'
  await whileBusy(page, async (session, isCurrent) => {
    if (!(await mayChange(page, session, isCurrent))) return
    show(page, 'disconnecting')
    try {
      const status = await (isForgotten ? session.forgetWifi() : session.disconnectWifi())
      if (!isCurrent()) return
      page.lastStatus = status
      page.forgotten = isForgotten
      show(page, 'disconnected')
    } catch (error) {
      if (isCurrent() && !isTold(error)) failOperation(page, error)
    }
  })
}
