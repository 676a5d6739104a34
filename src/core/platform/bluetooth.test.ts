/*
 * Checks which page of the system settings the native adapter opens for each platform and request.
 * The adapter calls the plugin's real client object, whose methods are replaced by spies.
 */
import { BleClient } from '@capacitor-community/bluetooth-le'
import { expect, it, vi } from 'vitest'
import { createNativeBleAdapter, type BleAdapter } from './bluetooth'
import { isIOS } from './platform'

vi.mock('./platform', () => ({ isIOS: vi.fn() }))

const PAGES = ['openAppSettings', 'openBluetoothSettings', 'openLocationSettings'] as const

it.each<[string, boolean, (adapter: BleAdapter) => Promise<void>, (typeof PAGES)[number]]>([
  ['iOS cannot switch Bluetooth on', true, ({ enable }) => enable(), 'openAppSettings'],
  ['iOS has one page for all', true, ({ openSettings }) => openSettings('location'), 'openAppSettings'],
  ['the merchant refuses Bluetooth', false, ({ enable }) => enable(), 'openBluetoothSettings'],
  ['Bluetooth', false, ({ openSettings }) => openSettings('bluetooth'), 'openBluetoothSettings'],
  ['location services', false, ({ openSettings }) => openSettings('location'), 'openLocationSettings'],
  ['permissions', false, ({ openSettings }) => openSettings('app'), 'openAppSettings'],
])('opens the page of the system settings that helps: %s', async (_, isApple, open, page) => {
  vi.mocked(isIOS).mockReturnValue(isApple)
  // Only enable outside iOS gets as far as this call; the refusal leads on to the Bluetooth
  // settings.
  vi.spyOn(BleClient, 'requestEnable').mockRejectedValue(new Error('Refused.'))
  const opened: string[] = []
  for (const name of PAGES) {
    // All three pages are recorded, so a wrong page or a second one would also show in opened.
    vi.spyOn(BleClient, name).mockImplementation(() => Promise.resolve(void opened.push(name)))
  }
  await open(createNativeBleAdapter('service'))
  expect(opened).toEqual([page])
})
