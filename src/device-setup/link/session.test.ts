/*
 * Tests the session's commands and the readers of what a display sends, without Bluetooth or
 * encryption. `talk` puts a fake channel under a real session: it records requests, gives them all
 * the same answer and lets a test send events through `tell`. The other tests call the parsing and
 * checking functions directly. Throughout, display data counts as untyped input, which is either
 * reduced to known values or refused.
 */
import { expect, it, vi } from 'vitest'
import { BleError } from './bleError'
import { normalizeWifiList, parseOpResult, parsePlainInfo } from './displayRecords'
import type { BleRpcChannel } from './rpcChannel'
import { createBleSession } from './session'
import { isValidWifiPassword, validateWifiCredentials, type WifiCredentials } from './wifiCredentials'

const STATUS = { wifiState: 'CONNECTED', internetReachable: true, cloudConnected: true, autoReconnect: true }
const PLAIN = { bleId: '7K2M9A', state: 'offline', bound: false }

/** A session whose channel answers every request like this. */
function talk(request: () => Promise<unknown>, plain: object = PLAIN) {
  const asked = vi.fn(request)
  let tell: (type: string, data: unknown) => void = () => {}
  const onEvent = (listener: typeof tell) => {
    tell = listener
    return () => {}
  }
  // Only these two members exist, so a session that used another part of the channel would fail in
  // these tests.
  const channel = { request: asked, onEvent } as unknown as BleRpcChannel
  const device = { id: '0:a', bleId: '7K2M9A', rssi: -50, simulated: false }
  const session = createBleSession(device, parsePlainInfo(plain), '000042', channel)
  return { session, asked, tell: (type: string, data: unknown) => tell(type, data) }
}

it.each<[WifiCredentials, object]>([
  [
    { ssid: ' Shop ', security: 'WPA2', password: 'wonton-2026', hidden: true },
    { ssid: ' Shop ', security: 'WPA2', password: 'wonton-2026', hidden: true },
  ],
  [
    { ssid: 'Street', security: 'OPEN', password: 'unused', hidden: false },
    { ssid: 'Street', security: 'OPEN' },
  ],
])('sends what the display needs to join %j', async (credentials, args) => {
  const { session, asked } = talk(() => Promise.resolve(STATUS))
  await session.connectWifi(credentials, undefined, 'a1')
  // The round trip through JSON removes undefined fields such as the missing progress callback,
  // which leaves what would be sent.
  const sent: unknown = JSON.parse(JSON.stringify(asked.mock.calls))
  expect(sent).toEqual([[{ op: 'wifi.connect', timeout: 90_000, args, id: 'a1' }]])
})

it('proves the owner with the device ID as the display has it', async () => {
  const { session, asked } = talk(() => Promise.resolve())
  // Outer white space goes and letters become capitals, but the space inside stays, as the display
  // compares the ID in its own spelling.
  await session.auth(' sv-7k 2m9a\n')
  expect(asked).toHaveBeenCalledWith(expect.objectContaining({ args: { bindingCode: 'SV-7K 2M9A' } }))
})

it.each([
  [
    { ...STATUS, rollback: 'restored' },
    { ...STATUS, rollback: 'restored' },
  ],
  [{ ...STATUS, rollback: 'perhaps' }, STATUS],
  [{ rollback: 'restored' }, undefined],
])('tells how the network is after a failed change: %j', async (data, known) => {
  // An unknown rollback is left out while the status beside it is kept. A rollback without a
  // complete status gives no data at all, but the error code survives in each case.
  const { session } = talk(() => Promise.reject(new BleError('dhcp_failed', data)))
  const error = await session.reconnectWifi().catch((failure: unknown) => failure)
  expect(error).toMatchObject({ code: 'dhcp_failed' })
  expect((error as BleError).data).toEqual(known)
})

it('takes only what is a status from the display', async () => {
  // A status that lacks one field is refused as a whole: as an answer it fails the call, as an
  // event it is ignored.
  const { autoReconnect: _, ...incomplete } = STATUS
  const { session, tell } = talk(() => Promise.resolve(incomplete))
  await expect(session.networkStatus()).rejects.toMatchObject({ code: 'protocol' })
  const heard = vi.fn()
  session.onNetwork(heard)
  tell('network', incomplete)
  // A complete status under another event type must not reach the network listener either, so just
  // the last of the three events is heard.
  tell('battery', STATUS)
  tell('network', STATUS)
  expect(heard).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(STATUS))
})

it('asks only displays that can tell how an earlier change ended', async () => {
  // The first display does not list `op_query_v1`, so the session refuses without sending
  // anything. The second lists it and is asked.
  const answer = () => Promise.resolve({ state: 'unknown' })
  const { session, asked } = talk(answer)
  await expect(session.opResult('a1')).rejects.toMatchObject({ code: 'unsupported' })
  expect(asked).not.toHaveBeenCalled()
  const newer = talk(answer, { ...PLAIN, features: ['op_query_v1'] })
  expect(await newer.session.opResult('a1')).toMatchObject({ state: 'unknown' })
})

// The state decides which fields count. An error is read only from a failed change, where a
// missing one becomes `protocol`, and an incomplete network is left out without spoiling the
// success.
it.each([
  [
    { state: 'failed', error: { code: 'busy' }, rollback: 'none' },
    { error: 'busy', rollback: 'none' },
  ],
  [{ state: 'failed', id: 'a1' }, { error: 'protocol' }],
  [
    { state: 'processing', stage: 'router', error: { code: 'busy' } },
    { stage: 'router', error: undefined },
  ],
  [{ state: 'succeeded', network: { ...STATUS, ssid: 'Shop' } }, { network: { ssid: 'Shop' } }],
  [{ state: 'succeeded', network: {} }, { network: undefined }],
])('reads how an earlier change ended from %j', (answer, result) => {
  expect(parseOpResult(answer, 'a1')).toMatchObject(result)
})

// An answer that names another request is refused even though its state is valid, while an answer
// without an id is accepted above.
it.each([{ state: 'done' }, { state: 'succeeded', id: 'b2' }, null])('reads no outcome from %j', (answer) => {
  expect(() => parseOpResult(answer, 'a1')).toThrow('ble:protocol')
})

it('lists each network once, the strongest first', () => {
  const wifi = (ssid: unknown, rssi: unknown, more = {}) => ({
    ssid,
    rssi,
    band: '2.4',
    security: 'WPA2',
    ...more,
  })
  // Of the three entries for `Shop` the strongest, -40, remains with its own band. Entries with a
  // signal given as text, an empty name or a name of 33 bytes (11 characters of 3 bytes) are
  // dropped. `Door` stays although its band is a number, and is listed as 2.4. `Street` and `Door`
  // are equally strong and keep their order.
  const networks = [
    wifi('Shop', -60),
    wifi('Street', -50, { security: 'WEP' }),
    wifi('Shop', -40, { band: '5' }),
    wifi('Shop', -70),
    wifi('Silent', '-30'),
    wifi('', -30),
    wifi('茶'.repeat(11), -30),
    wifi('Door', -50, { band: 5 }),
    null,
  ]
  expect(normalizeWifiList({ networks })).toEqual([
    wifi('Shop', -40, { band: '5' }),
    wifi('Street', -50, { security: 'UNSUPPORTED' }),
    wifi('Door', -50),
  ])
  expect(normalizeWifiList(null)).toEqual([])
})

it('reads what a display says of itself, and nothing without its id, state and owner', () => {
  // The first two entries are refused, one for its 33 characters and one for not being text. Of
  // the 20 valid ones the first 16 are kept, which are the entries 2 to 17.
  const features = ['x'.repeat(33), 7, ...Array.from({ length: 20 }, (_, index) => `feature ${index}`)]
  // Optional fields are repaired or left out: the text '1' becomes the number 1, protocols that
  // are not whole numbers vanish and an empty version name becomes undefined. The required fields
  // below are refused when wrong, so `bound: 0` does not pass for false.
  const info = parsePlainInfo({ ...PLAIN, v: '1', protocols: [1, '2', 2.5, 3], versionName: '', features })
  expect(info).toMatchObject({ ...PLAIN, v: 1, protocols: [1, 3], versionName: undefined })
  expect(info.features).toEqual(features.slice(2, 18))
  for (const wrong of [{ bleId: '7K2M9I' }, { state: 'asleep' }, { bound: 0 }]) {
    expect(() => parsePlainInfo({ ...PLAIN, ...wrong })).toThrow('ble:protocol')
  }
})

// WPA2 takes 8 to 63 characters, or 64 if they are all hexadecimal digits, which is the form of a
// raw key. WPA3 has no such form, so it refuses the same 64 digits, but it accepts a single
// character.
it.each([
  ['OPEN', '', true],
  ['WPA2', '1234567', false],
  ['WPA2', '12345678', true],
  ['WPA2', 'x'.repeat(63), true],
  ['WPA2', 'x'.repeat(64), false],
  ['WPA2', 'aF'.repeat(32), true],
  ['WPA3', '', false],
  ['WPA3', '1', true],
  ['WPA3', 'aF'.repeat(32), false],
] as const)('%s takes the password "%s": %s', (security, password, isValid) => {
  expect(isValidWifiPassword(security, password)).toBe(isValid)
})

it('refuses networks that cannot be before it asks the display', () => {
  // A network name is limited to 32 bytes, not characters: ten of these make 30 bytes and pass,
  // eleven make 33 and fail.
  const valid = { ssid: '茶'.repeat(10), security: 'OPEN' } as const
  expect(() => validateWifiCredentials(valid)).not.toThrow()
  for (const wrong of [{ ssid: '' }, { ssid: '茶'.repeat(11) }, { security: 'WEP' as 'OPEN' }]) {
    expect(() => validateWifiCredentials({ ...valid, ...wrong })).toThrow('ble:bad_args')
  }
})
