import { BleError } from './bleError'
import { utf8ByteLength } from './bytes'
import { WIFI_SECURITIES, type WifiSecurity } from './displayRecords'

export interface WifiCredentials {
  ssid: string
  security: WifiSecurity
  password?: string
  /** The network does not tell its name. */
  hidden?: boolean
}

export function isValidWifiPassword(security: WifiSecurity, password = ''): boolean {
  if (security === 'OPEN') return true
  if (password.length === 64) return security !== 'WPA3' && /^[0-9a-f]+$/i.test(password)
  return password.length >= (security === 'WPA3' ? 1 : 8) && password.length <= 63
}

export function validateWifiCredentials({ ssid, security, password }: WifiCredentials): void {
  const nameLength = utf8ByteLength(ssid)
  const isValid =
    nameLength >= 1 &&
    nameLength <= 32 &&
    WIFI_SECURITIES.includes(security) &&
    isValidWifiPassword(security, password)
  if (!isValid) throw new BleError('bad_args')
}
