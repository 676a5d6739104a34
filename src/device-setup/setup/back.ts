import { backToUnread, cancelConnect } from './connecting'
import { backToSettings } from './managing'
import { startNearbyScan } from './nearby'
import { isManaged, show, startOver, toPending, type NetworkPage } from './networkPage'
import { backToWifiList, reenterPassword } from './wifi'
import { leaveWhileConnecting } from './wifiChange'

type Step = (() => unknown) | null

/** The step that back undoes on this screen; null where back leaves the page. */
function stepBack(page: NetworkPage): Step {
  switch (page.shownState) {
    case 'wifiConnecting':
      return () => (page.pendingOp ? leaveWhileConnecting(page) : page.tools.tell('net.waitHint'))
    case 'disconnecting':
      return () => page.tools.tell('net.waitHint')
    case 'password':
      return () => backToWifiList(page)
    case 'wifiError':
      return () => (page.errorCode === 'wifi_auth_failed' ? reenterPassword(page) : backToWifiList(page))
    default:
      return isManaged(page) ? managedStepBack(page) : firstStepBack(page)
  }
}

function firstStepBack(page: NetworkPage): Step {
  switch (page.shownState) {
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

function managedStepBack(page: NetworkPage): Step {
  switch (page.shownState) {
    case 'availability':
    case 'finding':
    case 'notFound':
    case 'scan':
      return () => backToUnread(page)
    case 'verify':
      return () => startNearbyScan(page)
    case 'connecting':
    case 'pair':
    case 'bleError':
      return () => cancelConnect(page)
    case 'wifi':
    case 'diagnose':
    case 'confirmDisconnect':
    case 'confirmForget':
    case 'disconnected':
    case 'opError':
      return () => backToSettings(page)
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
