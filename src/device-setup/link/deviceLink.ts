import { isBleSupported } from '@/core/platform/platform'
import { BleError } from './bleError'
import { createBleLink, UNSUPPORTED_LINK, type BleLink } from './bleLink'
import { BLE_SERVICE_UUID } from './displayProtocol'

/** What the rest of the app knows of the link to the displays. */
export { BleError, bleErrorCode, type BleErrorCode } from './bleError'
export { bleIdFromSerialHash } from './bleId'
export type { BleLink } from './bleLink'
export { utf8ByteLength } from './bytes'
export { BLE_SERVICE_UUID, OP_QUERY_FEATURE } from './displayProtocol'
export type {
  BleProgressStage,
  DeviceInfo,
  NetworkFailure,
  NetworkStatus,
  OpResult,
  PlainInfo,
  RollbackResult,
  WifiNetwork,
  WifiSecurity,
} from './displayRecords'
export { newBleRequestId } from './rpcChannel'
export type { BleScanEntry, BleSession } from './session'
export { isValidWifiPassword, type WifiCredentials } from './wifiCredentials'

let link: Promise<BleLink> | null = null

async function makeLink(): Promise<BleLink> {
  if (!isBleSupported()) return UNSUPPORTED_LINK
  const { createNativeBleAdapter } = await import('@/core/platform/bluetooth')
  const adapter = createNativeBleAdapter(BLE_SERVICE_UUID)
  return createBleLink([adapter], adapter.simulated ? 'sim' : 'native')
}

/** The app's one link. When its code cannot be loaded, the next call tries again. */
export function getBleLink(): Promise<BleLink> {
  link ??= makeLink().catch(() => {
    link = null
    throw new BleError('link_failed')
  })
  return link
}
