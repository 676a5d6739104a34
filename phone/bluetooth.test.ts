import { beforeEach, expect, it, vi } from 'vitest'
import type { BleSession } from '@/device-setup/link/deviceLink'
import { startService } from '../service/testCalls'
import { bluetooth } from './bluetooth'
import { installBridge } from './bridge'

// The app's own link, through its Bluetooth plugin, against the displays of the phone's stand-in.
// The plugin looks for the phone once, when it is loaded.
installBridge('android')
const { getBleLink } = await import('@/device-setup/link/deviceLink')

const SHOP = { ssid: 'MeiNoodles', security: 'WPA2', password: 'wonton-2026' } as const
let session: BleSession
let shop: ReturnType<typeof startService>

async function connect(): Promise<void> {
  const link = await getBleLink()
  const [nearest] = await link.scan(undefined, 300)
  if (!nearest) throw new Error('Nothing is nearby.')
  session = await link.connect(nearest)
}

async function pair(): Promise<void> {
  await connect()
  await session.confirm()
}

beforeEach(async () => {
  shop = startService()
  const { service } = shop
  vi.stubGlobal('fetch', (path: string, options?: RequestInit) =>
    service.request(`http://127.0.0.1:5173${path}`, options),
  )
  await bluetooth.resetDisplays()
  bluetooth.displays.pace = 20
})

it('puts a new display on Wi-Fi once both show the same code', async () => {
  await connect()
  const shown = bluetooth.screens().map(({ main }) => main.replace(' ', ''))
  expect(shown).toContain(session.pairingCode)
  await expect(session.scanWifi()).rejects.toMatchObject({ code: 'not_confirmed' })

  await session.confirm()
  const networks = await session.scanWifi()
  expect(networks[0]).toEqual({ ssid: 'MeiNoodles', rssi: -44, band: '5', security: 'WPA2' })

  const wrong = session.connectWifi({ ...SHOP, password: 'wonton-2025' })
  await expect(wrong).rejects.toMatchObject({ code: 'wifi_auth_failed', data: { rollback: 'none' } })

  const stages: string[] = []
  const status = await session.connectWifi(SHOP, (stage) => stages.push(stage))
  expect(status).toMatchObject({ ssid: 'MeiNoodles', cloudConnected: true })
  expect(stages).toEqual(['sent', 'router', 'internet', 'cloud'])
  expect(await session.info()).toMatchObject({ state: 'online', bindingCode: 'NEW-OFFLINE' })
})

it('goes on joining after the link dropped, and says later how it ended', async () => {
  await pair()
  const closed = vi.fn()
  session.onClose(closed)
  bluetooth.displays.pace = 300
  const joining = session.connectWifi(SHOP, () => bluetooth.dropLink(), '00112233aabbccdd')
  await expect(joining).rejects.toMatchObject({ code: 'disconnected' })
  expect(closed).toHaveBeenCalledOnce()

  bluetooth.displays.pace = 20
  await pair()
  expect(await session.opResult('00112233aabbccdd')).toMatchObject({ state: 'processing' })
  const outcome = async () => (await session.opResult('00112233aabbccdd')).state
  await vi.waitFor(async () => expect(await outcome()).toBe('succeeded'), 5000)
})

it('goes back to the network that worked when a change fails', async () => {
  await pair()
  await session.connectWifi(SHOP)
  bluetooth.displays.nextRefusal = 'dhcp_failed'
  await expect(
    session.connectWifi({ ssid: 'Nathan Road Free Wi-Fi', security: 'OPEN' }),
  ).rejects.toMatchObject({
    code: 'dhcp_failed',
    data: { ssid: 'MeiNoodles', cloudConnected: true, rollback: 'restored' },
  })
})

it.each([
  ["Ka Yan's phone", 'kayankayan', 'not_restored'],
  ['HarbourTea_2F', 'milktea-2f', undefined],
])('does not get back from %s at once', async (ssid, password, rollback) => {
  await pair()
  await session.connectWifi(SHOP)
  const lost = { wifiState: 'DISCONNECTED', savedSsid: 'MeiNoodles', rollback }
  await expect(session.connectWifi({ ssid, password, security: 'WPA2' })).rejects.toMatchObject({
    data: lost,
  })
  const isBack = async () => (await session.networkStatus()).cloudConnected
  if (!rollback) await vi.waitFor(async () => expect(await isBack()).toBe(true))
})

it('runs a request that comes twice only once', async () => {
  await pair()
  const id = '00112233aabbccdd'
  await session.connectWifi(SHOP, undefined, id)
  const again = session.connectWifi({ ...SHOP, password: 'wonton-2025' }, undefined, id)
  expect(await again).toMatchObject({ cloudConnected: true })
})

it('finds a silent display once the service has asked it to listen, for five minutes', async () => {
  const link = await getBleLink()
  const isFound = async () => (await link.scan(undefined, 300)).some(({ bleId }) => bleId === 'TPCBQ0')
  const seen = [await isFound()]
  const { accessToken } = await shop.signIn()
  const request = { command: 'ble_open', params: { ttlSec: 300 } }
  await shop.call('POST /devices/22/command', request, accessToken)
  seen.push(await isFound())
  await shop.call('POST /service/clock', { forward: 301 })
  seen.push(await isFound())
  expect(seen).toEqual([false, true, false])
})

it('goes on when the phone never answers a call', async () => {
  const link = await getBleLink()
  const phone = (window as unknown as { Capacitor: { nativePromise: () => Promise<unknown> } }).Capacitor
  vi.useFakeTimers()
  const call = vi.spyOn(phone, 'nativePromise').mockReturnValueOnce(new Promise(() => {}))
  const scan = link.scan(undefined, 300)
  await vi.advanceTimersByTimeAsync(14_000)
  expect(call).toHaveBeenCalledOnce()
  await vi.advanceTimersByTimeAsync(2000)
  vi.useRealTimers()
  await scan
  expect(call.mock.calls.length).toBeGreaterThan(1)
})

const ANDROID_11 = 'Mozilla/5.0 (Linux; Android 11; SM-A515F)'
const ANDROID_12 = 'Mozilla/5.0 (Linux; Android 12; SM-A515F)'

it.each([
  [{}, ANDROID_11, 'ready'],
  [{ on: false }, ANDROID_12, 'bluetooth_off'],
  [{ permission: 'denied' }, ANDROID_12, 'permission_denied'],
  [{ location: false }, ANDROID_11, 'location_off'],
  [{ location: false }, ANDROID_12, 'ready'],
])('tells whether Bluetooth can be used: %j', async (changes, userAgent, availability) => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(userAgent)
  Object.assign(bluetooth, changes)
  const link = await getBleLink()
  expect(await link.availability()).toBe(availability)
  Object.assign(bluetooth, { on: true, permission: 'granted', location: true })
})
