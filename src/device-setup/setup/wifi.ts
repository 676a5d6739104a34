import { bleErrorCode, type WifiNetwork } from '../link/deviceLink'
import { startNearbyScan } from './nearby'
import { beginAttempt, clearPassword, show, type NetworkPage, type NetworkPageModel } from './networkPage'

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
  // A change that still waits for the service must not go out once another network is chosen.
  if (page.busy) beginAttempt(page)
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
