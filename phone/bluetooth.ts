import { definePlugin, emit } from './bridge'
import type { Display } from './displays/display'
import {
  displaysSeen,
  findDisplays,
  isAdvertising,
  resetDisplays,
  signalOf,
  surroundings,
} from './displays/nearby'
import type { PhoneLine } from './displays/phoneLine'
import { placeScreens } from './displays/placeScreens'
import { CHARACTERISTICS, SERVICE } from './displays/protocol'

const MTU = 185
/** How often displays tell their names, and how long connecting to one takes. */
const ADVERTISING = 250
const CONNECTING = 300

let isOn = true
let scan: ReturnType<typeof setInterval> | undefined
let connected: { display: Display; line: PhoneLine } | undefined

const addressOf = ({ id }: Display) =>
  `C4:7A:0B:51:0E:${id.toString(16).slice(-2).padStart(2, '0').toUpperCase()}`
const toHex = (bytes: Uint8Array) => [...bytes].map((byte) => byte.toString(16).padStart(2, '0')).join('')
const fromHex = (text: string) => Uint8Array.from(text.match(/../g) ?? [], (pair) => parseInt(pair, 16))

function endConnection(): void {
  if (!connected) return
  const { display } = connected
  connected = undefined
  display.disconnect()
  emit('BluetoothLe', `disconnected|${addressOf(display)}`)
}

function endScan(): void {
  clearInterval(scan)
  scan = undefined
}

/** The phone's Bluetooth and the displays that it reaches: `phone.bluetooth.on = false`. */
export const bluetooth = {
  get on() {
    return isOn
  },
  set on(value: boolean) {
    isOn = value
    if (value) return
    endScan()
    endConnection()
  },
  /** What the merchant answers when the app asks for Bluetooth. */
  permission: 'granted' as 'granted' | 'denied',
  /** Older Android versions find nothing without the location services. */
  location: true,
  /** `pace` is how long a display takes for each step of joining a network, `nextRefusal` how its next change of Wi-Fi fails. */
  displays: surroundings,
  dropLink: endConnection,
  async resetDisplays(): Promise<void> {
    endConnection()
    await resetDisplays()
  },
  /** What the displays nearby show, the connected and the nearest ones first. */
  screens: () =>
    [...displaysSeen()]
      .sort((one, other) => signalOf(other) - signalOf(one))
      .map((display) => display.screen())
      .sort((one, other) => Number(other.isLinked) - Number(one.isLinked)),
}

function needBluetooth(): void {
  if (bluetooth.permission === 'denied') throw new Error('Permission denied.')
  if (!isOn) throw new Error('Bluetooth is off.')
}

interface Target {
  deviceId: string
  service: string
  characteristic: string
}

/** The display that is connected, provided that it has what the app wants of it. */
function reached(part: keyof typeof CHARACTERISTICS, { deviceId, service, characteristic }: Target) {
  if (!connected || addressOf(connected.display) !== deviceId) throw new Error('Not connected to device.')
  if (service !== SERVICE || characteristic !== CHARACTERISTICS[part]) {
    throw new Error('Characteristic not found.')
  }
  return connected
}

function advertise(): void {
  for (const display of displaysSeen()) {
    if (display === connected?.display || !isAdvertising(display)) continue
    const device = { deviceId: addressOf(display), name: display.name }
    const rssi = signalOf(display) + Math.round(4 * Math.random())
    emit('BluetoothLe', 'onScanResult', { device, localName: display.name, rssi, uuids: [SERVICE] })
  }
}

definePlugin('BluetoothLe', {
  initialize: () => {
    placeScreens()
    if (bluetooth.permission === 'denied') throw new Error('Permission denied.')
  },
  isEnabled: () => ({ value: isOn }),
  isLocationEnabled: () => ({ value: bluetooth.location }),
  requestEnable: () => void (bluetooth.on = true),
  openBluetoothSettings: () => {},
  openLocationSettings: () => {},

  requestLEScan: async () => {
    needBluetooth()
    await findDisplays()
    endScan()
    scan = setInterval(advertise, ADVERTISING)
  },
  stopLEScan: endScan,

  connect: async ({ deviceId }: { deviceId: string }) => {
    needBluetooth()
    await new Promise((done) => setTimeout(done, CONNECTING))
    const display = (await findDisplays()).find((one) => addressOf(one) === deviceId)
    if (!display || !isOn) throw new Error('Connection timeout.')
    endConnection()
    const notify = (frame: Uint8Array) => {
      if (connected?.line !== line) return
      const key = `notification|${deviceId}|${SERVICE}|${CHARACTERISTICS.notify}`
      emit('BluetoothLe', key, { value: toHex(frame) })
    }
    const line: PhoneLine = display.connect(MTU, notify, () => connected?.line === line && endConnection())
    connected = { display, line }
  },
  disconnect: ({ deviceId }: { deviceId: string }) => {
    if (connected && addressOf(connected.display) === deviceId) endConnection()
  },
  requestConnectionPriority: () => {},
  getMtu: () => ({ value: MTU }),
  startNotifications: (target: Target) => void reached('notify', target),
  read: (target: Target) => {
    const { display } = reached('info', target)
    return { value: toHex(new TextEncoder().encode(JSON.stringify(display.plainInfo()))) }
  },
  write: ({ value, ...target }: Target & { value: string }) => {
    const { line } = reached('write', target)
    const frame = fromHex(value)
    if (frame.length > MTU - 3) throw new Error('Value too long.')
    line.receive(frame)
  },
})
