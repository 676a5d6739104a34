import { isNativePlatform } from './platform'

/** Opens the app's page in the system settings. False in a browser and when the phone refuses. */
export async function openAppSettings(): Promise<boolean> {
  if (!isNativePlatform()) return false
  try {
    // Of all plugins it is the Bluetooth one that can do this.
    const { BleClient } = await import('@capacitor-community/bluetooth-le')
    await BleClient.openAppSettings()
    return true
  } catch {
    return false
  }
}
