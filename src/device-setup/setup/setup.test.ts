/*
 * Plays whole set-up runs against a faked display and link, with the page's own logic in between.
 * The helpers lead a page to a certain screen, then a test makes one answer fail, hang or come
 * late and looks at the resulting page. Display, link and page are new for each test, whereas the
 * mocks for the tools are shared and have to be cleared. What the page stores about an open change
 * is read back through `storedOp`.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import type { Device } from '@/core/api/devices'
import { ApiError } from '@/core/http/errors'
import { BleError, bleIdFromSerialHash, type BleSession } from '../link/deviceLink'
import { findNetworkOp, putNetworkOp } from '../operations/networkOps'
import { noticeBluetooth } from './availability'
import { isPageLevelBack, pageLevelBack } from './back'
import { connectSelected } from './connecting'
import { forgetPendingDevice } from './finding'
import { pickScanEntry, startNearbyScan } from './nearby'
import { displayNearby, found, linkTo, MEI, online, openPage, store } from './testDisplay'
import type { NetworkPage, NetworkPageTools } from './networkPage'
import { confirmPairing } from './pairing'
import { readPending } from './pendingResult'
import { initNetworkPage } from './start'
import { pickWifi } from './wifi'
import { checkAgain, submitWifi } from './wifiChange'

/**
 * Never settles, so the step that waits for it hangs for the rest of the test.
 */
const noAnswer = () => new Promise<never>(() => {})

let display: ReturnType<typeof displayNearby>
let link: ReturnType<typeof linkTo>
const lookUp = vi.fn<NetworkPageTools['lookUp']>()
/**
 * Resolves at once, so repeated scans and lookups take no real time.
 */
const pause = vi.fn(async () => {})
let page: NetworkPage
const tell = vi.fn()
const manage = vi.fn()
const devices: Device[] = []

/**
 * Hands over the `devices` array itself, so a test may still push to it until `initNetworkPage`
 * loads the shop.
 */
const openSetup = () => openPage(link, { lookUp, pause, tell, manage }, {}, devices)

beforeEach(() => {
  vi.clearAllMocks()
  devices.length = 0
  display = displayNearby()
  link = linkTo(display)
  // Clearing only forgets the calls. The reset also drops answers that an earlier test queued but
  // did not use up; after it, lookups say 'bindable'.
  lookUp.mockReset().mockResolvedValue('bindable')
  page = openSetup()
})

/**
 * Takes the way from the scan through the comparison of the digits. With the default display,
 * which is offline and not bound, it ends on 'wifi'.
 */
async function pairedPage(): Promise<void> {
  await initNetworkPage(page)
  pickScanEntry(page, found)
  await connectSelected(page)
  await confirmPairing(page)
}

/**
 * Stops just before `submitWifi`, so a test can still decide how the display will answer.
 */
async function typePassword(password = 'noodles88'): Promise<void> {
  await pairedPage()
  pickWifi(page, { ssid: 'Shop', rssi: -50, band: '5', security: 'WPA2' })
  page.passwordInput = password
}

/**
 * Looks under the same user and store as the page does; null means that no change is open.
 */
const storedOp = () => findNetworkOp(MEI, { storeId: store.id })

it('leads from the first scan to a display that can be bound', async () => {
  const seen: string[] = []
  await initNetworkPage(page)
  seen.push(page.shownState)
  pickScanEntry(page, found)
  seen.push(page.shownState)
  await connectSelected(page)
  seen.push(page.shownState)
  await confirmPairing(page)
  seen.push(page.shownState)
  // The list loads in the background after pairing, so `confirmPairing` does not wait for it.
  await vi.waitFor(() => expect(page.wifiListState).toBe('ready'))
  pickWifi(page, { ssid: 'Shop', rssi: -50, band: '5', security: 'WPA2' })
  page.passwordInput = 'noodles88'

  // One unknown answer and one error come before the default 'bindable', which makes the three
  // lookups expected below.
  lookUp.mockResolvedValueOnce('not_registered').mockRejectedValueOnce(new Error())
  // Checked inside the call, because the change must be stored before the display is asked: if the
  // link drops from here on, the stored change is what remains. The password must not be stored
  // with it.
  display.connectWifi.mockImplementationOnce(async () => {
    expect(storedOp()).toMatchObject({ targetSsid: 'Shop', bleId: found.bleId })
    expect(JSON.stringify(localStorage)).not.toContain('noodles88')
    return online
  })
  await submitWifi(page)
  expect([...seen, page.shownState]).toEqual(['scan', 'verify', 'pair', 'wifi', 'success'])
  expect(page).toMatchObject({ deviceBindingCode: 'SV-1', passwordInput: '', busy: false })
  expect(lookUp).toHaveBeenCalledTimes(3)
  expect(storedOp()).toBeNull()
})

it('tells its own displays from new ones', async () => {
  // The id is derived from the hash in the same way as the page does it, so the scan entry and the
  // device match.
  const serialHash = '5e'.repeat(32)
  const bleId = (await bleIdFromSerialHash(serialHash)) ?? ''
  devices.push({ id: 21, storeId: store.id, serialHash } as Device)
  await initNetworkPage(page)
  pickScanEntry(page, { ...found, bleId })
  expect(manage).toHaveBeenCalledWith(devices[0])

  // Store 12 is not the page's store 11, so the same display now counts as one of another store.
  page.knownDevices = new Map([[bleId, { id: 21, storeId: 12 } as Device]])
  pickScanEntry(page, { ...found, bleId })
  expect(tell).toHaveBeenCalledWith('net.otherStoreHint', expect.anything())
  expect(page.shownState).toBe('scan')
})

it('gives up after three scans that fail while Bluetooth is on', async () => {
  link.scan.mockRejectedValue(new BleError('link_failed'))
  await initNetworkPage(page)
  expect(link.scan).toHaveBeenCalledTimes(3)
  // The pauses lie between the tries: three scans, two pauses.
  expect(pause).toHaveBeenCalledTimes(2)
  expect(page).toMatchObject({ shownState: 'bleError', errorCode: 'link_failed', scan: null })
})

it('says so when Bluetooth cannot be loaded, and loads it with the next try', async () => {
  // Fails only once; the second call reaches the real `getLink` of the test page.
  const getLink = vi.spyOn(page.tools, 'getLink').mockRejectedValueOnce(new BleError('link_failed'))
  await initNetworkPage(page)
  expect(page).toMatchObject({ shownState: 'bleError', errorCode: 'link_failed' })
  await startNearbyScan(page)
  expect(page.shownState).toBe('scan')
  expect(getLink).toHaveBeenCalledTimes(2)
})

// Two rows share the code 'timeout' and differ only in the third argument. With it the outcome is
// unknown and the change stays open; without it the display itself has reported a failure.
it.each([
  ['wifi_auth_failed', new BleError('wifi_auth_failed'), 'wifiError'],
  ['no answer in time', new BleError('timeout', undefined, true), 'pending'],
  ['a time-out of the display', new BleError('timeout'), 'wifiError'],
])('after %s shows the right screen', async (_, error, state) => {
  await typePassword()
  display.connectWifi.mockRejectedValueOnce(error)
  await submitWifi(page)
  expect(page).toMatchObject({ shownState: state, busy: false })
  expect(storedOp() !== null).toBe(state === 'pending')
})

it('keeps what was typed for another try after a wrong password', async () => {
  await typePassword()
  display.connectWifi.mockRejectedValueOnce(new BleError('wifi_auth_failed'))
  await submitWifi(page)
  pageLevelBack(page)
  expect(page).toMatchObject({ shownState: 'password', passwordInput: 'noodles88' })
})

it('reads the result of a change whose link dropped, after the page was opened again', async () => {
  await typePassword()
  // A drop shows itself twice, through the close listener and through the rejected call. Both
  // together must lead to a single pending screen.
  display.connectWifi.mockImplementationOnce(() => {
    display.drop()
    return Promise.reject(new BleError('disconnected'))
  })
  await submitWifi(page)
  expect(page).toMatchObject({ shownState: 'pending', pendingReason: 'disconnected', passwordInput: '' })

  // The new page shares no state with the old one and learns of the change from storage alone.
  page = openSetup()
  await initNetworkPage(page)
  expect(page).toMatchObject({ shownState: 'pending', pendingReason: 'reopened' })
  // The first search finds nothing and only says so. The second finds the display, which has to be
  // paired again before its result can be read.
  link.scan.mockResolvedValueOnce([])
  await readPending(page)
  expect(tell).toHaveBeenCalledWith('net.pendingNotFound')
  await readPending(page)
  expect(page.shownState).toBe('pair')
  await confirmPairing(page)
  expect(display.opResult).toHaveBeenCalledTimes(1)
  expect(page.shownState).toBe('success')
})

it('makes way for another display while one still joins its network, or once it is bound', async () => {
  const serialHash = '5e'.repeat(32)
  const bleId = (await bleIdFromSerialHash(serialHash)) ?? ''
  const op = {
    opId: '0123456789abcdef',
    kind: 'connect',
    mode: 'first',
    targetSsid: 'Shop',
    security: 'WPA2',
    hidden: false,
    switching: false,
  } as const
  // Puts an open change straight into storage, as if the merchant had left in the middle of it.
  const leaveOpen = () => putNetworkOp(MEI, { ...op, bleId, startedAt: Date.now(), storeId: store.id })

  leaveOpen()
  await initNetworkPage(page)
  expect(page.shownState).toBe('pending')
  await forgetPendingDevice(page)
  expect(page.shownState).toBe('scan')
  expect(storedOp()).toBeNull()

  leaveOpen()
  // Now the shop lists a device with the same derived id. The display must have got online to be
  // bound, so the change is closed without asking.
  devices.push({ id: 37, storeId: store.id, serialHash } as Device)
  await initNetworkPage(page)
  expect(page.shownState).toBe('scan')
  expect(storedOp()).toBeNull()
})

it('speaks of the phone only when none of its questions was answered', async () => {
  const offline = new ApiError('', { isTransportError: true })
  await typePassword()
  lookUp.mockRejectedValue(offline)
  await submitWifi(page)
  expect(page).toMatchObject({ shownState: 'wifiError', errorCode: 'phone_offline' })
  // A single answer from the service, even an error, proves that the phone is online. The other
  // fourteen lookups still fail as offline, yet the code becomes 'verify'.
  lookUp.mockRejectedValueOnce(new ApiError('', { code: 500 }))
  await checkAgain(page)
  expect(page).toMatchObject({ shownState: 'wifiError', errorCode: 'verify' })
})

it('frees the buttons when the merchant goes back from the registration, and drops what comes late', async () => {
  await typePassword()
  let answer = (_: 'bindable') => {}
  // Keeps the lookup open and holds its `resolve`, so the test decides when the answer comes.
  lookUp.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)))
  const submitted = submitWifi(page)
  await vi.waitFor(() => expect(page.progressStage).toBe('register'))
  // The service answers without the link.
  display.drop()
  expect(page).toMatchObject({ shownState: 'wifiConnecting', busy: true })
  pageLevelBack(page)
  expect(page).toMatchObject({ shownState: 'pending', pendingReason: 'left', busy: false })

  link.scan.mockImplementationOnce(noAnswer)
  void readPending(page)
  // Set by hand as a mark of the newer action. If the late answer still counted, it would free the
  // buttons and show 'success'.
  page.busy = true
  answer('bindable')
  await submitted
  expect(page).toMatchObject({ shownState: 'pending', busy: true })
})

it('asks the service fifteen times, and again when the merchant wishes', async () => {
  await typePassword()
  lookUp.mockResolvedValue('not_registered')
  await submitWifi(page)
  // The count is the limit in `awaitRegistration`; `checkAgain` then starts a new round.
  expect(lookUp).toHaveBeenCalledTimes(15)
  expect(page).toMatchObject({ shownState: 'wifiError', errorCode: 'verify' })
  lookUp.mockResolvedValue('bound_to_you')
  await checkAgain(page)
  expect(page.shownState).toBe('mine')
})

it('returns to the password form when Bluetooth is on again', async () => {
  await typePassword()
  link.availability.mockResolvedValue('bluetooth_off')
  display.drop()
  await vi.waitFor(() => expect(page.shownState).toBe('availability'))
  expect(isPageLevelBack(page)).toBe(true)
  // Bluetooth is still off, so this notice must change nothing.
  await noticeBluetooth(page)
  expect(page.shownState).toBe('availability')

  link.availability.mockResolvedValue('ready')
  await noticeBluetooth(page)
  expect(page.shownState).toBe('pair')
  await confirmPairing(page)
  // The network's name survives the interruption, but the password has to be typed again.
  expect(page).toMatchObject({ shownState: 'password', ssidInput: 'Shop', passwordInput: '' })
})

it('does not pair with a display of another account', async () => {
  // Known before pairing, so `connectSelected` ends on 'bound' and closes the link without showing
  // any digits.
  display.plainInfo.bound = true
  await initNetworkPage(page)
  pickScanEntry(page, found)
  await connectSelected(page)
  expect(page.shownState).toBe('bound')
  expect(display.close).toHaveBeenCalled()
})

it('skips the Wi-Fi of a display that is online already', async () => {
  // With state 'online' and a binding code, pairing goes straight to the registration; the
  // network's name comes from `networkStatus`.
  display.info.mockResolvedValue({ bleId: found.bleId, bound: false, state: 'online', bindingCode: 'SV-1' })
  await pairedPage()
  expect(page).toMatchObject({ shownState: 'success', shownTargetSsid: 'Shop' })
  expect(display.scanWifi).not.toHaveBeenCalled()
})

it('closes a connection that comes after the merchant went back', async () => {
  await initNetworkPage(page)
  pickScanEntry(page, found)
  let connected = (_: BleSession) => {}
  link.connect.mockImplementationOnce(() => new Promise((resolve) => (connected = resolve)))
  const connecting = connectSelected(page)
  // Going back overtakes the attempt while `connect` is still open. The session that arrives
  // afterwards must be closed and not kept on the page.
  pageLevelBack(page)
  connected(display as unknown as BleSession)
  await connecting
  expect(page).toMatchObject({ shownState: 'verify', bleSession: null })
  expect(display.close).toHaveBeenCalled()
})
