import { beforeEach, expect, it, vi } from 'vitest'
import type { Device } from '@/core/api/devices'
import { BleError, bleIdFromSerialHash, type NetworkStatus } from '../link/deviceLink'
import { findNetworkOp } from '../operations/networkOps'
import { noticeBluetooth } from './availability'
import { pageLevelBack } from './back'
import { findManagedDevice } from './finding'
import { changeWifi, disconnectOrForget, readNetworkStatus } from './managing'
import { pickScanEntry } from './nearby'
import { displayNearby, found, linkTo, MEI, online, openPage, store } from './testDisplay'
import { show, type NetworkPage, type NetworkRequest } from './networkPage'
import { confirmPairing } from './pairing'
import { giveUpChange, mayGiveUp, readPending } from './pendingResult'
import { initNetworkPage } from './start'
import { pickWifi } from './wifi'
import { checkAgain, reconnectSavedWifi, submitWifi } from './wifiChange'

const serialHash = '5e'.repeat(32)
const bleId = (await bleIdFromSerialHash(serialHash)) ?? ''
const device: Device = {
  id: 21,
  name: 'Window left',
  uniqueCode: ' sv-1',
  storeId: store.id,
  status: 'online',
  serialHash,
}
const guests = { ssid: 'Guests', rssi: -50, band: '5', security: 'OPEN' } as const
const offline: NetworkStatus = {
  ...online,
  wifiState: 'DISCONNECTED',
  internetReachable: false,
  cloudConnected: false,
  ssid: undefined,
}

let display: ReturnType<typeof displayNearby>
let link: ReturnType<typeof linkTo>
let page: NetworkPage
const loadDevice = vi.fn<(id: number) => Promise<Device | null>>()
const tell = vi.fn()

const openNetwork = (mode: NetworkRequest['mode'] = 'network') =>
  openPage(link, { loadDevice, tell }, { mode, deviceId: device.id })

beforeEach(() => {
  tell.mockReset()
  loadDevice.mockReset().mockResolvedValue(device)
  display = displayNearby()
  display.device = { ...found, bleId }
  display.plainInfo.bound = true
  link = linkTo(display)
  link.scan.mockResolvedValue([found, display.device])
  page = openNetwork()
})

async function pairedPage(): Promise<void> {
  await initNetworkPage(page)
  await findManagedDevice(page)
  await confirmPairing(page)
}

async function switchToGuests(): Promise<void> {
  await pairedPage()
  await changeWifi(page)
  pickWifi(page, guests)
  await submitWifi(page)
}

const storedOp = () => findNetworkOp(MEI, { deviceId: device.id })

it('moves a display to another network once it has proven to be the right one', async () => {
  const seen: string[] = []
  await initNetworkPage(page)
  seen.push(page.shownState)
  await findManagedDevice(page)
  seen.push(page.shownState)
  expect(page.tools.wake).toHaveBeenCalledWith(device)
  await confirmPairing(page)
  seen.push(page.shownState)
  expect(display.auth).toHaveBeenCalledWith(device.uniqueCode)

  display.connectWifi.mockImplementationOnce(async () => {
    expect(storedOp()).toMatchObject({ mode: 'network', switching: true, previousSsid: 'Shop', bleId })
    return { ...online, ssid: 'Guests' }
  })
  await changeWifi(page)
  pickWifi(page, guests)
  await submitWifi(page)
  expect([...seen, page.shownState]).toEqual(['unread', 'pair', 'network', 'switched'])
  expect(storedOp()).toBeNull()
})

it.each([
  ['the service does not answer', () => loadDevice.mockRejectedValue(new Error()), 'net.blockedUnreadable'],
  ['there is no such display', () => loadDevice.mockResolvedValue(null), 'net.blockedOwner'],
  [
    'it is in no store of the merchant',
    () => loadDevice.mockResolvedValue({ ...device, storeId: 99 }),
    'net.blockedOwner',
  ],
  [
    'the stores did not load',
    () =>
      vi
        .spyOn(page.tools, 'loadShop')
        .mockResolvedValue({ stores: [], devices: [], currentStore: null, failed: true }),
    'net.blockedUnreadable',
  ],
])('opens no network when %s', async (_, prepare, blockedMessage) => {
  prepare()
  await initNetworkPage(page)
  expect(page).toMatchObject({ shownState: 'blocked', blockedMessage })
})

it.each([
  [null, 'net.blockedChanged'],
  [{ ...device, storeId: 12 }, 'net.blockedChanged'],
  [{ ...device, storeId: undefined }, 'net.blockedBinding'],
  [{ ...device, status: 'unbound' }, 'net.blockedBinding'],
  [{ ...device, uniqueCode: 'SV-2' }, 'net.blockedBinding'],
])('changes nothing on a display that has become %j', async (now, blockedMessage) => {
  await pairedPage()
  loadDevice.mockResolvedValue(now)
  show(page, 'confirmForget')
  await disconnectOrForget(page)
  expect(page).toMatchObject({ shownState: 'blocked', blockedMessage, bleSession: null })
  expect(display.forgetWifi).not.toHaveBeenCalled()
})

it('changes nothing while nobody can tell whose display it is', async () => {
  await pairedPage()
  loadDevice.mockRejectedValue(new Error())
  pickWifi(page, guests)
  await submitWifi(page)
  expect(tell).toHaveBeenCalledWith('net.recheckFailed')
  expect(page).toMatchObject({ shownState: 'password', busy: false })

  await findManagedDevice(page)
  expect(page).toMatchObject({ shownState: 'opError', errorCode: 'recheck' })
  expect(display.connectWifi).not.toHaveBeenCalled()
})

it.each([
  [
    'refuses its device ID',
    () => display.auth.mockRejectedValue(new BleError('auth_denied')),
    'net.err.auth_denied',
  ],
  [
    'has another device ID',
    () => display.info.mockResolvedValue({ bleId, bound: true, state: 'online', bindingCode: 'SV-2' }),
    'net.blockedOther',
  ],
])('leaves a display alone that %s', async (_, prepare, blockedMessage) => {
  prepare()
  await pairedPage()
  expect(page).toMatchObject({ shownState: 'blocked', blockedMessage })
  expect(display.networkStatus).not.toHaveBeenCalled()
})

it('repairs a display that has lost its network', async () => {
  page = openNetwork('repair')
  await pairedPage()
  expect(page.shownState).toBe('network')

  display.networkStatus.mockResolvedValue(offline)
  await pairedPage()
  expect(page.shownState).toBe('diagnose')
  await reconnectSavedWifi(page)
  expect(page).toMatchObject({ shownState: 'switched', shownTargetSsid: 'Shop', switchingNetwork: false })
})

it('reads how a switch ended whose link dropped, after the page was opened again', async () => {
  display.connectWifi.mockImplementationOnce(() => {
    display.drop()
    return Promise.reject(new BleError('disconnected'))
  })
  await switchToGuests()
  expect(page).toMatchObject({ shownState: 'pending', pendingReason: 'disconnected' })

  page = openNetwork()
  await initNetworkPage(page)
  expect(page).toMatchObject({ shownState: 'pending', pendingReason: 'reopened', previousNetwork: 'Shop' })
  link.scan.mockResolvedValueOnce([])
  await readPending(page)
  expect(page.shownState).toBe('notFound')
  pageLevelBack(page)
  expect(page.shownState).toBe('pending')

  await readPending(page)
  await confirmPairing(page)
  expect(page).toMatchObject({ shownState: 'switched', switchingNetwork: true })
})

it('leads back to the settings when a display never gets done with a change', async () => {
  display.plainInfo.features = []
  display.connectWifi.mockRejectedValueOnce(new BleError('timeout', undefined, true))
  await switchToGuests()
  display.networkStatus.mockResolvedValue({ ...offline, wifiState: 'CONNECTING' })
  await readPending(page)
  expect(page).toMatchObject({ shownState: 'pending', pendingProcessing: true })
  expect(mayGiveUp(page)).toBe(false)

  vi.spyOn(page.tools, 'now').mockReturnValue(Date.now() + 120_000)
  expect(mayGiveUp(page)).toBe(true)
  await giveUpChange(page)
  expect(page.shownState).toBe('network')
  expect(storedOp()).toBeNull()
})

it('does not call a switch done when the display is online on its old network', async () => {
  display.connectWifi.mockRejectedValueOnce(new BleError('cloud_unreachable', online))
  await switchToGuests()
  expect(page).toMatchObject({ shownState: 'wifiError', rollbackOutcome: 'restored' })
  await checkAgain(page)
  expect(page).toMatchObject({ shownState: 'wifiError', errorCode: 'not_applied' })
})

it('finds a switch done by a display that names only the network it has saved', async () => {
  display.connectWifi.mockRejectedValueOnce(new BleError('cloud_unreachable', offline))
  await switchToGuests()
  display.networkStatus.mockResolvedValue({ ...online, ssid: undefined, savedSsid: 'Guests' })
  await checkAgain(page)
  expect(page.shownState).toBe('switched')
})

it('disconnects, and says when that or a reading fails', async () => {
  await pairedPage()
  show(page, 'confirmDisconnect')
  display.disconnectWifi.mockResolvedValue(offline)
  await disconnectOrForget(page)
  expect(page).toMatchObject({ shownState: 'disconnected', forgotten: false, lastStatus: offline })

  display.networkStatus.mockRejectedValue(new BleError('timeout'))
  await readNetworkStatus(page, 'diagnose')
  expect(page).toMatchObject({ shownState: 'opError', errorCode: 'timeout' })
  pageLevelBack(page)
  // What it said last is better than nothing.
  await vi.waitFor(() => expect(page.shownState).toBe('network'))
})

it('neither sends a change nor leads back once the merchant has gone on', async () => {
  await pairedPage()
  pickWifi(page, guests)
  const submitted = submitWifi(page)
  pageLevelBack(page)
  pickWifi(page, { ...guests, ssid: 'Shop' })
  await submitted
  pageLevelBack(page)
  expect(page).toMatchObject({ shownState: 'wifi', busy: false })
  expect(display.connectWifi).not.toHaveBeenCalled()

  const read = readNetworkStatus(page)
  pickWifi(page, guests)
  await read
  expect(page.shownState).toBe('password')

  show(page, 'confirmForget')
  const forgotten = disconnectOrForget(page)
  pageLevelBack(page)
  await forgotten
  expect(page).toMatchObject({ shownState: 'network', busy: false })
  expect(display.forgetWifi).not.toHaveBeenCalled()
})

it('returns to the list of networks when Bluetooth is on again', async () => {
  await pairedPage()
  await changeWifi(page)
  link.availability.mockResolvedValue('bluetooth_off')
  display.drop()
  await vi.waitFor(() => expect(page.shownState).toBe('availability'))
  link.availability.mockResolvedValue('ready')
  await noticeBluetooth(page)
  await confirmPairing(page)
  expect(page.shownState).toBe('wifi')
})

it('lets only the one display be chosen by hand, and any while nobody knows what it goes by', async () => {
  await initNetworkPage(page)
  pickScanEntry(page, found)
  expect(tell).toHaveBeenCalledWith('net.onlyThisDevice', { name: device.name })

  loadDevice.mockResolvedValue({ ...device, serialHash: undefined })
  await initNetworkPage(page)
  await findManagedDevice(page)
  expect(page.shownState).toBe('scan')
  pickScanEntry(page, found)
  expect(page.shownState).toBe('verify')
})
