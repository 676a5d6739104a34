/*
 * Runs getPlatform and purchasesHidden through combinations of native flag, platform name and
 * purchase setting.
 */
import { Capacitor } from '@capacitor/core'
import { expect, test, vi } from 'vitest'
import { settings } from '../settings'
import { getPlatform, purchasesHidden } from './platform'

vi.mock('../settings', () => ({ settings: { androidPurchases: 100 } }))

test.each([
  [false, 'web', 0, 'web', false],
  [true, 'ios', 100, 'ios', true],
  [true, 'android', 100, 'android', false],
  [true, 'android', 0, 'android', true],
])('native %s on %s with purchases at %d: %s, hidden %s', (native, name, purchases, platform, hidden) => {
  vi.spyOn(Capacitor, 'isNativePlatform').mockReturnValue(native)
  vi.spyOn(Capacitor, 'getPlatform').mockReturnValue(name)
  // purchasesHidden reads the setting at each call, so changing the shared mock is enough. At 0 it
  // hides purchases on Android but not on the web.
  Object.assign(settings, { androidPurchases: purchases })
  expect([getPlatform(), purchasesHidden()]).toEqual([platform, hidden])
})
