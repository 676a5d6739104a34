import { isValidWifiPassword, utf8ByteLength, type WifiCredentials } from '../link/deviceLink'
import type { NetworkPageModel } from './networkPage'

type WifiForm = Pick<NetworkPageModel, 'ssidInput' | 'securityChoice' | 'manualNetwork' | 'passwordInput'>

const SSID_BYTES = 32

/** What is sent to the display. Only WPA3 takes a password of fewer than eight characters. */
export function wifiCredentials({
  ssidInput: ssid,
  securityChoice,
  manualNetwork: hidden,
  passwordInput: password,
}: WifiForm): WifiCredentials {
  const isShort = hidden && securityChoice !== 'OPEN' && password.length < 8
  const security = isShort ? 'WPA3' : securityChoice
  return security === 'OPEN' ? { ssid, security, hidden } : { ssid, security, password, hidden }
}

/** The key of what is wrong with them, or an empty text. */
export function wifiFormProblem({ ssid, security, password }: WifiCredentials): string {
  if (!ssid.trim()) return 'net.ssidRequired'
  if (utf8ByteLength(ssid) > SSID_BYTES) return 'net.ssidInvalid'
  if (isValidWifiPassword(security, password)) return ''
  if (!password) return 'net.passwordRequired'
  return security === 'WPA3' ? 'net.passwordInvalidWpa3' : 'net.passwordInvalid'
}
