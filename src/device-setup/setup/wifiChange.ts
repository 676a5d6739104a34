import {
  BleError,
  bleErrorCode,
  newBleRequestId,
  type BleProgressStage,
  type BleSession,
  type NetworkFailure,
  type NetworkStatus,
} from '../link/deviceLink'
import { putNetworkOp, type NetworkOp } from '../operations/networkOps'
import { rollbackOutcome } from '../operations/rollback'
import { connectSelected } from './connecting'
import { startNearbyScan } from './nearby'
import {
  clearPassword,
  isManaged,
  show,
  startOver,
  toPending,
  whileBusy,
  type NetworkPage,
} from './networkPage'
import { mayChange } from './owner'
import { afterWifiApplied, awaitRegistration } from './registration'
import { currentNetwork, isOnWifi } from './status'
import { wifiCredentials, wifiFormProblem } from './wifiForm'

type Change = Pick<NetworkOp, 'kind' | 'targetSsid' | 'security' | 'hidden' | 'switching' | 'previousSsid'>

/** Puts a change on the screens, and into the form, should it have to be sent once more. */
export function takeUpChange(page: NetworkPage, op: NetworkOp): void {
  const { hidden, kind, previousSsid, security, switching, targetSsid } = op
  page.pendingOp = op
  page.shownTargetSsid = targetSsid
  page.switchingNetwork = switching
  page.previousNetwork = previousSsid ?? ''
  page.reconnectingSaved = kind === 'reconnect'
  page.ssidInput = targetSsid
  page.manualNetwork = hidden
  // The form offers no WPA3 of its own for a hidden network.
  page.securityChoice = hidden && security === 'WPA3' ? 'WPA2' : security
}

/** Kept on the phone before the request goes out, as its answer may never come. */
function createNetworkOp(page: NetworkPage, session: BleSession, change: Change): NetworkOp {
  const { asked, pageStore, tools } = page
  const op: NetworkOp = {
    ...change,
    opId: newBleRequestId(),
    mode: asked.mode,
    bleId: session.device.bleId,
    startedAt: tools.now(),
    ...(isManaged(page) ? { deviceId: asked.deviceId } : { storeId: pageStore?.id }),
  }
  const userId = tools.userId()
  if (userId !== undefined) putNetworkOp(userId, op)
  return op
}

type Send = (onProgress: (stage: BleProgressStage) => void, opId: string) => Promise<NetworkStatus>

/** Sends a display to a network and follows it there. */
async function runChange(
  page: NetworkPage,
  session: BleSession,
  isCurrent: () => boolean,
  change: Change,
  send: Send,
): Promise<void> {
  const op = createNetworkOp(page, session, change)
  takeUpChange(page, op)
  page.passwordShown = false
  page.rollbackOutcome = 'none'
  page.progressStage = null
  show(page, 'wifiConnecting')
  try {
    const status = await send((stage) => {
      if (isCurrent()) page.progressStage = stage
    }, op.opId)
    if (!isCurrent()) return
    page.lastStatus = status
    await afterWifiApplied(page, session, isCurrent)
  } catch (error) {
    if (isCurrent()) endConnecting(page, error)
  }
}

export async function submitWifi(page: NetworkPage): Promise<void> {
  const credentials = wifiCredentials(page)
  page.formError = wifiFormProblem(credentials)
  if (page.formError) return

  await whileBusy(page, async (session, isCurrent) => {
    if (!(await mayChange(page, session, isCurrent))) return
    const { ssid: targetSsid, security, hidden = false } = credentials
    const { lastStatus } = page
    const switching = isManaged(page) && isOnWifi(lastStatus) && lastStatus?.cloudConnected === true
    const previousSsid = switching ? lastStatus?.ssid : undefined
    const change: Change = { kind: 'connect', targetSsid, security, hidden, switching, previousSsid }
    const send: Send = (...follow) => session.connectWifi(credentials, ...follow)
    await runChange(page, session, isCurrent, change, send)
  })
}

/** Sends a bound display back to the network that it has saved. */
export async function reconnectSavedWifi(page: NetworkPage): Promise<void> {
  const { lastStatus, wifiList } = page
  const targetSsid = lastStatus?.savedSsid
  if (!targetSsid) return
  await whileBusy(page, async (session, isCurrent) => {
    if (!(await mayChange(page, session, isCurrent))) return
    const known = wifiList.find(({ ssid }) => ssid === targetSsid)?.security
    const security = known && known !== 'UNSUPPORTED' ? known : 'WPA2'
    clearPassword(page)
    page.formError = ''
    const change: Change = { kind: 'reconnect', targetSsid, security, hidden: false, switching: false }
    await runChange(page, session, isCurrent, change, session.reconnectWifi)
  })
}

function endConnecting(page: NetworkPage, error: unknown): void {
  const { code, data, local } = error instanceof BleError ? error : new BleError('link_failed')
  // The drop itself has led on already.
  if (code === 'disconnected') return
  if (local) toPending(page, 'noResult')
  else showWifiError(page, code, data as NetworkFailure | undefined)
}

export function showWifiError(
  page: NetworkPage,
  code: NetworkPage['errorCode'],
  status?: NetworkFailure,
): void {
  page.rollbackOutcome = rollbackOutcome(status, page.previousNetwork, page.shownTargetSsid)
  page.lastStatus = status ?? page.lastStatus
  page.errorCode = code
  show(page, 'wifiError')
}

/** Whether a display that had not reached the service has done so by now. */
export async function checkAgain(page: NetworkPage): Promise<void> {
  if (!page.bleSession) return page.selectedEntry ? connectSelected(page) : startNearbyScan(page)
  await whileBusy(page, async (session, isCurrent) => {
    try {
      const status = await session.networkStatus()
      if (!isCurrent() || page.shownState !== 'wifiError') return
      page.lastStatus = status
      page.errorCode = 'cloud_unreachable'
      if (!status.cloudConnected) return
      if (isManaged(page)) {
        // It may have gone back to its old network and be online there.
        page.errorCode = 'not_applied'
        if (currentNetwork(status) === page.shownTargetSsid) await afterWifiApplied(page, session, isCurrent)
        return
      }
      clearPassword(page)
      const { bindingCode } = await session.info()
      if (!isCurrent()) return
      page.errorCode = 'verify'
      if (bindingCode) await awaitRegistration(page, bindingCode, isCurrent)
    } catch (error) {
      const code = bleErrorCode(error)
      if (isCurrent() && code !== 'disconnected') page.errorCode = code
    }
  })
}

/** The display goes on by itself; the merchant asks it later. */
export function leaveWhileConnecting(page: NetworkPage): void {
  startOver(page)
  toPending(page, 'left')
}
