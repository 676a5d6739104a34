import { visitStorage } from '@/core/storage/phoneStorage'
import { appStorage } from './appStorage'
import { bluetooth } from './bluetooth'
import { installBridge } from './bridge'
import { camera } from './camera'
import { showScreens } from './displays/showScreens'
import { lifecycle } from './lifecycle'
import { share } from './share'
import { installShareSheet, shareSheet } from './shareSheet'
import { systemSettings } from './systemSettings'
import { updater } from './updater'

// "?phone=android" or "?phone=ios" once; the choice stays for the session, "?phone=web" ends it.
const asked = new URLSearchParams(location.search).get('phone')
if (asked) visitStorage.write('phone', asked)
const platform = asked ?? visitStorage.read('phone')

if (platform === 'android' || platform === 'ios') {
  installBridge(platform)
  showScreens()
  if (platform === 'ios') installShareSheet()
  // For the console and the browser tests: phone.back(), phone.resume(), phone.exited, phone.camera.next …
  Object.assign(window, {
    phone: Object.assign(lifecycle, {
      appStorage,
      bluetooth,
      camera,
      share,
      shareSheet,
      systemSettings,
      updater,
    }),
  })
}
