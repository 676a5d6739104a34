import {
  BleError,
  bleErrorCode,
  newBleRequestId,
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
import { wifiCredentials, wifiFormProblem } from './wifiForm'

type Change = Pick<NetworkOp, 'kind' | 'targetSsid' | 'security' | 'hidden'>

/** Kept on the phone before the request goes out, as its answer may never come. */
function createNetworkOp(page: NetworkPage, session: BleSession, change: Change): NetworkOp {
  const { asked, pageStore, previousNetwork, switchingNetwork, tools } = page
  const op: NetworkOp = {
    ...change,
    opId: newBleRequestId(),
    mode: asked.mode,
    bleId: session.device.bleId,
    switching: switchingNetwork,
    previousSsid: previousNetwork || undefined,
    startedAt: tools.now(),
    ...(isManaged(page) ? { deviceId: asked.deviceId } : { storeId: pageStore?.id }),
  }
  const userId = tools.userId()
  if (userId !== undefined) putNetworkOp(userId, op)
  page.pendingOp = op
  return op
}

/** Sends a display to a network and follows it there. */
async function followChange(
  page: NetworkPage,
  session: BleSession,
  isCurrent: () => boolean,
  change: Change,
  run: (onProgress: (stage: NetworkPage['progressStage']) => void, opId: string) => Promise<NetworkStatus>,
): Promise<void> {
  page.passwordShown = false
  page.rollbackOutcome = 'none'
  page.progressStage = null
  page.shownTargetSsid = change.targetSsid
  const { opId } = createNetworkOp(page, session, change)
  show(page, 'wifiConnecting')
  try {
    const status = await run((stage) => {
      if (isCurrent()) page.progressStage = stage
    }, opId)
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
    const { lastStatus } = page
    const isOnline = lastStatus?.wifiState === 'CONNECTED' && lastStatus.cloudConnected
    page.switchingNetwork = isManaged(page) && isOnline
    page.reconnectingSaved = false
    page.previousNetwork = (page.switchingNetwork && lastStatus?.ssid) || ''
    const { ssid: targetSsid, security, hidden = false } = credentials
    await followChange(
      page,
      session,
      isCurrent,
      { kind: 'connect', targetSsid, security, hidden },
      (onProgress, opId) => session.connectWifi(credentials, onProgress, opId),
    )
  })
}

/** Sends a bound display back to the network that it has saved. */
export async function reconnectSavedWifi(page: NetworkPage): Promise<void> {
  const targetSsid = page.lastStatus?.savedSsid
  if (!targetSsid) return
  await whileBusy(page, async (session, isCurrent) => {
    if (!(await mayChange(page, session, isCurrent))) return
    const known = page.wifiList.find(({ ssid }) => ssid === targetSsid)?.security
    const security = known && known !== 'UNSUPPORTED' ? known : 'WPA2'
    clearPassword(page)
    Object.assign(page, {
      // For the form, should the password have changed.
      ...{ ssidInput: targetSsid, securityChoice: security, manualNetwork: false, formError: '' },
      ...{ switchingNetwork: false, reconnectingSaved: true, previousNetwork: '' },
    } satisfies Partial<NetworkPage>)
    await followChange(
      page,
      session,
      isCurrent,
      { kind: 'reconnect', targetSsid, security, hidden: false },
      (onProgress, opId) => session.reconnectWifi(onProgress, opId),
    )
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
      if (!isCurrent()) return
      page.lastStatus = status
      page.errorCode = 'cloud_unreachable'
      if (!status.cloudConnected) return
      if (isManaged(page)) {
        // It may have gone back to its old network and be online there.
        page.errorCode = 'not_applied'
        if (status.ssid === page.shownTargetSsid) await afterWifiApplied(page, session, isCurrent)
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
