/*
 * Counts how often the app asks for its settings page.
 */
import { definePlugin } from './bridge'

export const systemSettings = { timesOpened: 0 }

definePlugin('BluetoothLe', { openAppSettings: () => void systemSettings.timesOpened++ })
