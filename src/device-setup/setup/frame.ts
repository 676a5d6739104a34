import { isManaged, type NetworkPage, type NetworkPageState } from './networkPage'

interface Frame {
  title: string
  /** Of three; none outside the set-up itself. */
  step?: 1 | 2 | 3
}

const FRAMES: Record<NetworkPageState, Frame> = {
  checking: { title: 'net.title' },
  missing: { title: 'net.caption.blocked' },
  unsupported: { title: 'net.title' },
  availability: { title: 'net.caption.permission' },
  scan: { title: 'net.title', step: 1 },
  verify: { title: 'net.caption.verify', step: 1 },
  connecting: { title: 'net.caption.bleConnecting', step: 1 },
  pair: { title: 'net.caption.bleConnecting', step: 1 },
  bound: { title: 'net.caption.blocked', step: 1 },
  bleError: { title: 'net.caption.bleError', step: 1 },
  wifi: { title: 'net.caption.wifi', step: 2 },
  password: { title: 'net.caption.password', step: 2 },
  wifiConnecting: { title: 'net.caption.wifiConnecting', step: 3 },
  pending: { title: 'net.caption.pending', step: 3 },
  wifiError: { title: 'net.caption.wifiError', step: 3 },
  success: { title: 'net.caption.success', step: 3 },
  mine: { title: 'net.caption.success', step: 3 },
  blocked: { title: 'net.caption.blocked' },
  unread: { title: 'net.settingsTitle' },
  finding: { title: 'net.settingsTitle' },
  notFound: { title: 'net.settingsTitle' },
  network: { title: 'net.settingsTitle' },
  diagnose: { title: 'net.caption.diagnose', step: 2 },
  confirmDisconnect: { title: 'net.caption.disconnectConfirm' },
  confirmForget: { title: 'net.caption.forgetConfirm' },
  disconnecting: { title: 'net.caption.disconnecting' },
  disconnected: { title: 'net.caption.disconnected' },
  switched: { title: 'net.caption.success' },
  opError: { title: 'net.settingsTitle' },
}

/** The display has its new network and looks how far that leads. */
export function isVerifying({ shownState, progressStage }: NetworkPage): boolean {
  return shownState === 'wifiConnecting' && progressStage !== null && progressStage !== 'sent'
}

export function pageFrame(page: NetworkPage): Frame {
  const frame = FRAMES[page.shownState]
  if (page.shownState === 'checking' && isManaged(page)) return FRAMES.network
  return isVerifying(page) ? { ...frame, title: 'net.caption.wifiVerifying' } : frame
}
