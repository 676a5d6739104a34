import { cancelConnect, startNearbyScan } from './nearby'
import { show, startOver, toPending, type NetworkPage } from './networkPage'
import { backToWifiList, leaveWhileConnecting, reenterPassword } from './wifi'

/** The step that back undoes on this screen; null where back leaves the page. */
function stepBack(page: NetworkPage): (() => unknown) | null {
  switch (page.shownState) {
    case 'wifiConnecting':
      return () => (page.pendingOp ? leaveWhileConnecting(page) : page.tools.tell('net.waitHint'))
    case 'password':
      return () => backToWifiList(page)
    case 'wifiError':
      return () => (page.errorCode === 'wifi_auth_failed' ? reenterPassword(page) : backToWifiList(page))
    case 'availability':
      return page.pendingOp || (page.resumeMarker && page.selectedEntry) ? () => giveUpResuming(page) : null
    case 'connecting':
    case 'pair':
    case 'wifi':
      return () => cancelConnect(page)
    case 'bleError':
      return () => (page.selectedEntry ? backToVerify(page) : startNearbyScan(page))
    case 'verify':
    case 'bound':
      return () => startNearbyScan(page)
    default:
      return null
  }
}

function backToVerify(page: NetworkPage): void {
  startOver(page)
  show(page, 'verify')
}

function giveUpResuming(page: NetworkPage): void {
  page.resumeMarker = null
  backToVerify(page)
  if (page.pendingOp) toPending(page)
}

export const isPageLevelBack = (page: NetworkPage): boolean => stepBack(page) !== null

export function pageLevelBack(page: NetworkPage): void {
  void stepBack(page)?.()
}
