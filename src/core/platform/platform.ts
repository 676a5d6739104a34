import { Capacitor } from '@capacitor/core'
import { settings } from '../settings'

export type Platform = 'ios' | 'android' | 'web'

/** True inside the phone's app, false in a browser. */
export function isNativePlatform(): boolean {
  return Capacitor.isNativePlatform()
}

/** Whether the app offers Bluetooth set-up of a display at all; the link says whether it can run now. */
export const isBleSupported = isNativePlatform

export function getPlatform(): Platform {
  if (!isNativePlatform()) return 'web'
  return Capacitor.getPlatform() === 'ios' ? 'ios' : 'android'
}

export function isIOS(): boolean {
  return getPlatform() === 'ios'
}

/** Where the app sells nothing, no screen shows a price or a way to buy. */
export function purchasesHidden(): boolean {
  const platform = getPlatform()
  return platform === 'ios' || (platform === 'android' && settings.androidPurchases === 0)
}
