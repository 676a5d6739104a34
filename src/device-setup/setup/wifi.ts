import {
  BleError,
  bleErrorCode,
  newBleRequestId,
  type BleSession,
  type NetworkFailure,
  type WifiCredentials,
  type WifiNetwork,
} from '../link/deviceLink'
import { putNetworkOp, type NetworkOp } from '../operations/networkOps'
import { connectSelected, startNearbyScan } from './nearby'
import {
  clearPassword,
  show,
  startOver,
  toPending,
  whileBusy,
  type NetworkPage,
  type NetworkPageModel,
} from './networkPage'
import { afterWifiApplied, awaitRegistration } from './registration'
import { wifiCredentials, wifiFormProblem } from './wifiForm'

export async function loadWifiList(page: NetworkPage): Promise<void> {
  const { bleSession, isCurrent } = page
  if (!bleSession) return
  page.wifiListState = 'loading'
  try {
    const networks = await bleSession.scanWifi()
    if (!isCurrent() || page.bleSession !== bleSession) return
    page.wifiList = networks
    page.wifiListState = 'ready'
  } catch (error) {
    // A drop has its own screen.
    if (!isCurrent() || bleErrorCode(error) === 'disconnected') return
    page.wifiList = []
    page.wifiListState = 'failed'
  }
}

function openForm(
  page: NetworkPage,
  form: Pick<NetworkPageModel, 'ssidInput' | 'securityChoice' | 'manualNetwork'>,
): void {
  clearPassword(page)
  Object.assign(page, form, { formError: '' })
  show(page, 'password')
}

export function pickWifi(page: NetworkPage, { ssid, security }: WifiNetwork): void {
  if (security === 'UNSUPPORTED') return
  openForm(page, { ssidInput: ssid, securityChoice: security, manualNetwork: false })
}

export function addNetworkManually(page: NetworkPage): void {
  openForm(page, { ssidInput: '', securityChoice: 'WPA2', manualNetwork: true })
}

export async function backToWifiList(page: NetworkPage): Promise<void> {
  clearPassword(page)
  page.formError = ''
  if (!page.bleSession) return startNearbyScan(page)
  show(page, 'wifi')
  if (page.wifiListState !== 'ready') await loadWifiList(page)
}

export async function reenterPassword(page: NetworkPage): Promise<void> {
  page.formError = ''
  if (page.bleSession) show(page, 'password')
  else await startNearbyScan(page)
}

/** Kept on the phone before the request goes out, as its answer may never come. */
function createNetworkOp(page: NetworkPage, session: BleSession, credentials: WifiCredentials): NetworkOp {
  const op: NetworkOp = {
    opId: newBleRequestId(),
    kind: 'connect',
    mode: 'first',
    bleId: session.device.bleId,
    targetSsid: credentials.ssid,
    security: credentials.security,
    hidden: credentials.hidden === true,
    switching: false,
    startedAt: page.tools.now(),
    storeId: page.pageStore?.id,
  }
  const userId = page.tools.userId()
  if (userId !== undefined) putNetworkOp(userId, op)
  page.pendingOp = op
  return op
}

export async function submitWifi(page: NetworkPage): Promise<void> {
  const credentials = wifiCredentials(page)
  page.formError = wifiFormProblem(credentials)
  if (page.formError) return

  await whileBusy(page, async (session, isCurrent) => {
    page.passwordShown = false
    page.rollbackOutcome = 'none'
    page.progressStage = null
    page.shownTargetSsid = credentials.ssid
    const { opId } = createNetworkOp(page, session, credentials)
    show(page, 'wifiConnecting')
    try {
      const status = await session.connectWifi(
        credentials,
        (stage) => {
          if (isCurrent()) page.progressStage = stage
        },
        opId,
      )
      if (!isCurrent()) return
      page.lastStatus = status
      await afterWifiApplied(page, session, isCurrent)
    } catch (error) {
      if (isCurrent()) endConnecting(page, error)
    }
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
  page.rollbackOutcome = status?.rollback ?? 'none'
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
