import type { BleAvailability } from '@/core/platform/bluetooth'
import { bleErrorCode, type BleSession } from '../link/deviceLink'
import {
  clearPassword,
  isManaged,
  show,
  toPending,
  type NetworkPage,
  type NetworkPageState,
  type ResumeMarker,
} from './networkPage'

/** Screens that no longer need the link. */
const SETTLED: ReadonlySet<NetworkPageState> = new Set([
  'success',
  'mine',
  'bound',
  'wifiError',
  'pending',
  'blocked',
  'switched',
  'disconnected',
  'opError',
])

const SWITCHED_OFF: ReadonlySet<BleAvailability | null> = new Set([
  'bluetooth_off',
  'permission_denied',
  'location_off',
])

/** Where the merchant comes back to after a drop; null for where a connection always leads. */
function resumeScreenFor(state: NetworkPageState, page: NetworkPage): ResumeMarker['screen'] {
  if (state === 'password' && page.ssidInput) return 'password'
  if (!isManaged(page)) return null
  switch (state) {
    case 'connecting':
    case 'pair':
      return null
    case 'wifi':
    case 'password':
      return 'wifi'
    case 'diagnose':
      return 'diagnose'
    default:
      return 'network'
  }
}

/** Says that the link failed or, when Bluetooth was switched off meanwhile, what to do about that. */
export async function failLink(page: NetworkPage, error: unknown): Promise<void> {
  const { bleLink, selectedEntry, isCurrent, shownState } = page
  page.errorCode = bleErrorCode(error)
  show(page, 'bleError')
  if (!bleLink || !selectedEntry) return

  const availability = await bleLink.availability().catch(() => null)
  if (!availability || !SWITCHED_OFF.has(availability)) return
  if (!isCurrent() || page.shownState !== 'bleError') return
  page.resumeMarker ??= { screen: resumeScreenFor(shownState, page) }
  page.btAvailability = availability
  show(page, 'availability')
}

function followDrop(page: NetworkPage, error: unknown): void {
  page.bleSession = null
  clearPassword(page)
  if (SETTLED.has(page.shownState)) return
  if (page.shownState === 'wifiConnecting') {
    // The display is on its network by then, and the service answers without the link.
    if (page.progressStage === 'register') return
    if (page.pendingOp) return toPending(page, 'disconnected')
  }
  void failLink(page, error)
}

export function attachSession(page: NetworkPage, session: BleSession): void {
  const isOpen = () => page.bleSession === session
  page.bleSession = session
  session.onNetwork((status) => {
    if (isOpen()) page.lastStatus = status
  })
  session.onClose((error) => {
    if (isOpen()) followDrop(page, error)
  })
}
