import type { NetworkStatus } from '../link/deviceLink'
import { isOnWifi } from '../setup/status'

/** The key of what to do about a display that is not online. */
export function networkAdvice(status: NetworkStatus): string {
  if (!isOnWifi(status)) return status.savedSsid ? 'net.adviceNoWifiSaved' : 'net.adviceNoWifi'
  if (!status.internetReachable) return 'net.adviceNoInternet'
  return status.cloudConnected ? 'net.adviceOk' : 'net.adviceNoCloud'
}
