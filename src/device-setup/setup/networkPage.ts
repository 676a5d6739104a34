import type { Device } from '@/core/api/devices'
import type { Store } from '@/core/api/stores'
import type { BleAvailability } from '@/core/platform/bluetooth'
import type { DeviceLookup } from '@/devices/api'
import type {
  BleErrorCode,
  BleLink,
  BleProgressStage,
  BleScanEntry,
  BleSession,
  NetworkStatus,
  WifiNetwork,
  WifiSecurity,
} from '../link/deviceLink'
import { removeNetworkOp, type NetworkOp } from '../operations/networkOps'
import type { RollbackOutcome } from '../operations/rollback'

/** Where the set-up of a display or its network stands; each has a screen of its own. */
export type NetworkPageState =
  | 'checking'
  | 'missing'
  | 'unsupported'
  | 'availability'
  | 'scan'
  | 'verify'
  | 'connecting'
  | 'pair'
  | 'bound'
  | 'bleError'
  | 'wifi'
  | 'password'
  | 'wifiConnecting'
  | 'pending'
  | 'wifiError'
  | 'success'
  | 'mine'
  | ManagedState

/** Those of a bound display only. */
type ManagedState =
  | 'blocked'
  | 'unread'
  | 'finding'
  | 'notFound'
  | 'network'
  | 'diagnose'
  | 'confirmDisconnect'
  | 'confirmForget'
  | 'disconnecting'
  | 'disconnected'
  | 'switched'
  | 'opError'

/** Why the outcome of a Wi-Fi change is not known. */
export type PendingReason = 'disconnected' | 'noResult' | 'left' | 'reopened'

/** Where to go on once the link is back and the merchant has compared the new pairing code. */
export interface ResumeMarker {
  screen: 'pending' | 'password' | 'wifi' | 'diagnose' | 'network' | null
}

/** Why the network of a bound display is out of reach. */
export type BlockedMessage =
  | 'net.blockedUnreadable'
  | 'net.blockedOwner'
  | 'net.blockedChanged'
  | 'net.blockedBinding'
  | 'net.blockedOther'
  | 'net.err.auth_denied'

/** What the address asks for. */
export interface NetworkRequest {
  /** A display is set up for the first time, or is bound and has its network changed or repaired. */
  mode: 'first' | 'network' | 'repair'
  /** As the address names them; they need not be the merchant's. */
  storeId: number
  deviceId: number
}

export interface NetworkPageModel {
  shownState: NetworkPageState
  btAvailability: BleAvailability
  bleLink: BleLink | null
  /** The open connection to a display; there is one at most. */
  bleSession: BleSession | null
  /** The merchant's own displays by their Bluetooth ids. */
  knownDevices: ReadonlyMap<string, Device>
  scanEntries: readonly BleScanEntry[]
  /** Ends the running scan; null while there is none. */
  scan: AbortController | null
  selectedEntry: BleScanEntry | null
  errorCode: BleErrorCode | 'verify' | 'phone_offline' | 'not_applied' | 'recheck'
  wifiList: readonly WifiNetwork[]
  wifiListState: 'loading' | 'ready' | 'failed'
  ssidInput: string
  securityChoice: WifiSecurity
  /** The network's name is typed by hand, as it does not tell it. */
  manualNetwork: boolean
  /** Lives here only, and for as short as possible. */
  passwordInput: string
  passwordShown: boolean
  /** The key of what is wrong with the form. */
  formError: string
  /** How far the display has got; "register" while the service is asked whether it knows it. */
  progressStage: BleProgressStage | 'register' | null
  shownTargetSsid: string
  lastStatus: NetworkStatus | null
  /** The change replaces a network on which the display was online. */
  switchingNetwork: boolean
  /** It goes back to the network that it has saved. */
  reconnectingSaved: boolean
  /** Where the display was before a switch. */
  previousNetwork: string
  /** What became of the network that the display was on before a change that failed. */
  rollbackOutcome: RollbackOutcome
  pendingOp: NetworkOp | null
  pendingReason: PendingReason
  /** The display said that it is still at it. */
  pendingProcessing: boolean
  deviceBindingCode: string
  /** The display does something that a button began. */
  busy: boolean
  resumeMarker: ResumeMarker | null
  stores: readonly Store[]
  /** That which the display is for. */
  pageStore: Store | null
  /** The stores did not load, so nobody knows whether there is one. */
  storesFailed: boolean
  /** The bound display whose network this is about. */
  managedDevice: Device | null
  /** What it goes by over Bluetooth; null while nobody can tell. */
  expectedBleId: string | null
  blockedMessage: BlockedMessage
  /** The display did not only leave its network, but has forgotten it. */
  forgotten: boolean
}

/** What the steps of the set-up reach the world through. */
export interface NetworkPageTools {
  /** Makes whatever is still awaited come too late. The result tells, after every wait, whether to go on. */
  begin: () => () => boolean
  getLink: () => Promise<BleLink>
  loadShop: () => Promise<Shop>
  lookUp: (bindingCode: string) => Promise<DeviceLookup['status'] | undefined>
  /** Null when the merchant has no such display; it fails when nobody can tell. */
  loadDevice: (id: number) => Promise<Device | null>
  /** Shows the rest of the app what has become of a display. */
  keepDevice: (device: Device) => void
  /** Has the service ask a display to listen for Bluetooth. */
  wake: (device: Device) => Promise<unknown>
  userId: () => number | undefined
  now: () => number
  pause: (time: number) => Promise<void>
  tell: (key: string, params?: Record<string, string>) => void
  /** Leads to the network settings of a bound display. */
  manage: (device: Device) => void
  leave: () => void
}

export interface Shop {
  stores: readonly Store[]
  devices: readonly Device[]
  currentStore: Store | null
  failed: boolean
}

export interface NetworkPage extends NetworkPageModel {
  readonly tools: NetworkPageTools
  readonly asked: NetworkRequest
  /** Whether the newest attempt still counts. */
  isCurrent: () => boolean
}

export function createNetworkPage(asked: NetworkRequest, tools: NetworkPageTools): NetworkPage {
  return {
    asked,
    tools,
    isCurrent: tools.begin(),
    shownState: 'checking',
    btAvailability: 'ready',
    bleLink: null,
    bleSession: null,
    knownDevices: new Map(),
    scanEntries: [],
    scan: null,
    selectedEntry: null,
    errorCode: 'link_failed',
    wifiList: [],
    wifiListState: 'loading',
    ssidInput: '',
    securityChoice: 'WPA2',
    manualNetwork: false,
    passwordInput: '',
    passwordShown: false,
    formError: '',
    progressStage: null,
    shownTargetSsid: '',
    lastStatus: null,
    switchingNetwork: false,
    reconnectingSaved: false,
    previousNetwork: '',
    rollbackOutcome: 'none',
    pendingOp: null,
    pendingReason: 'disconnected',
    pendingProcessing: false,
    deviceBindingCode: '',
    busy: false,
    resumeMarker: null,
    stores: [],
    pageStore: null,
    storesFailed: false,
    managedDevice: null,
    expectedBleId: null,
    blockedMessage: 'net.blockedOwner',
    forgotten: false,
  }
}

/** It is about a bound display. */
export const isManaged = ({ asked }: NetworkPage): boolean => asked.mode !== 'first'

/** In these the outcome of a Wi-Fi change is certain. */
const OUTCOMES: ReadonlySet<NetworkPageState> = new Set(['success', 'mine', 'bound', 'switched', 'wifiError'])

export function finishPendingOp(page: NetworkPage): void {
  if (!page.pendingOp) return
  removeNetworkOp(page.tools.userId(), page.pendingOp.opId)
  page.pendingOp = null
}

/** The only way to another screen. */
export function show(page: NetworkPage, state: NetworkPageState): void {
  if (OUTCOMES.has(state)) finishPendingOp(page)
  page.shownState = state
}

export function toPending(page: NetworkPage, reason = page.pendingReason): void {
  page.pendingReason = reason
  page.pendingProcessing = false
  show(page, 'pending')
}

/** Leaves everything behind that the page was waiting for, and frees its buttons. */
export function beginAttempt(page: NetworkPage): () => boolean {
  page.busy = false
  page.isCurrent = page.tools.begin()
  return page.isCurrent
}

/** Runs one thing at a time on the display. What a newer attempt has left behind no longer frees the buttons. */
export async function whileBusy(
  page: NetworkPage,
  run: (session: BleSession, isCurrent: () => boolean) => Promise<void>,
): Promise<void> {
  const { bleSession, isCurrent } = page
  if (page.busy || !bleSession) return
  page.busy = true
  try {
    await run(bleSession, isCurrent)
  } finally {
    if (isCurrent()) page.busy = false
  }
}

export function stopScan(page: NetworkPage): void {
  page.scan?.abort()
  page.scan = null
}

export function clearPassword(page: NetworkPage): void {
  page.passwordInput = ''
  page.passwordShown = false
}

export function closeLink(page: NetworkPage): void {
  const { bleSession } = page
  page.bleSession = null
  bleSession?.close()
}

/** Ends scan, link and waits; what has been chosen and what is still open stay. */
export function startOver(page: NetworkPage): () => boolean {
  stopScan(page)
  closeLink(page)
  clearPassword(page)
  return beginAttempt(page)
}
