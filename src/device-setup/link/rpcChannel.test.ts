/*
 * Runs the real channel, framing and encryption against a simulated display in the same process.
 * `connect` builds both ends: frames written by the channel go into the display's own assembler,
 * are opened, recorded and answered through `notify`. Tests that need sealed requests go through
 * `secured`, which gives the phone's cipher to the channel, while the greeting tests stay with
 * `connect`. The timers are real but short, so silence is tested by waiting.
 */
import { expect, it, vi } from 'vitest'
import type { BleConnection } from '@/core/platform/bluetooth'
import {
  bytesToBase64,
  decodeJsonMessage,
  encodeJsonMessage,
  base64ToBytes,
  utf8Bytes,
  type Bytes,
} from './bytes'
import { BLE_NOTIFY_CHAR_UUID, TAG_DEVICE_TO_PHONE, TAG_PHONE_TO_DEVICE } from './displayProtocol'
import { BleFrameAssembler, splitFrames } from './frames'
import { BleRpcChannel } from './rpcChannel'
import { BleCipher, createEphemeralKeyPair, deriveSessionKeys } from './securedChannel'

interface Request {
  id: string
  op: string
  args?: object
}

const phone = await createEphemeralKeyPair()
const display = await createEphemeralKeyPair()
const keys = await deriveSessionKeys(phone.privateKey, display.pub, phone.nonce, display.nonce)
/**
 * Both waits are short so that a silent display is noticed quickly. `LONG` is far above two waits
 * of 40 ms, so in the tests that use it unchanged the acknowledgement timer decides and not the
 * request's own timeout.
 */
const TIMING = { ackMs: 40, helloMs: 40 }
const LONG = 5000

/** A channel and the display at its other end, which does what `answer` says. */
async function connect(answer: (request: Request, count: number) => object[] = () => [], writeTime = 0) {
  // The display's cipher is the mirror of the phone's: it sends with `kD2P` and receives with
  // `kP2D`, and the tags are swapped in the same way. With the phone's order neither side could
  // open the other's messages.
  const cipher = new BleCipher(
    keys.kD2P,
    keys.kP2D,
    utf8Bytes(TAG_DEVICE_TO_PHONE),
    utf8Bytes(TAG_PHONE_TO_DEVICE),
  )
  const requests: Request[] = []
  // These do nothing until the channel subscribes and registers its disconnect listener, which put
  // the real callbacks in their place.
  let notify: (frame: Bytes) => void = () => {}
  let drop = () => {}
  // Message id 0 can be used again and again because the frames of one message are delivered
  // together, before the next message begins. At an mtu of 64 each frame holds up to 59 bytes of
  // it.
  const sendPlain = (message: object) =>
    splitFrames(0, encodeJsonMessage(message), 64).forEach((frame) => notify(frame))
  const send = async (message: object) =>
    sendPlain({ e: bytesToBase64(await cipher.seal(encodeJsonMessage(message))) })

  const assembler = new BleFrameAssembler(async (bytes) => {
    const { e } = decodeJsonMessage(bytes) as { e?: string }
    // A plain greeting has no `e`, so the display leaves it unanswered and the greeting tests send
    // their replies by hand.
    if (e === undefined) return
    const request = decodeJsonMessage(await cipher.open(base64ToBytes(e))) as Request
    requests.push(request)
    // The reply repeats the request's id, which is how the channel finds the request that is
    // waiting for it.
    for (const reply of answer(request, requests.length)) await send({ id: request.id, ...reply })
  })
  const connection: BleConnection = {
    mtu: 64,
    read: () => Promise.reject(new Error('Nothing to read.')),
    write: async (_, frame) => {
      // The write settles only after `writeTime`, which lets a test make a long request slow to
      // send.
      await new Promise((done) => setTimeout(done, writeTime))
      assembler.push(frame)
    },
    subscribe: (characteristic, listener) => {
      if (characteristic === BLE_NOTIFY_CHAR_UUID) notify = listener
      return Promise.resolve()
    },
    onDisconnect: (listener) => void (drop = listener),
    disconnect: vi.fn(() => Promise.resolve()),
  }
  const channel = new BleRpcChannel(connection, TIMING)
  await channel.start()
  const closed = vi.fn()
  channel.onClose(closed)
  return { channel, connection, requests, closed, send, sendPlain, drop: () => drop() }
}

async function secured(...options: Parameters<typeof connect>) {
  const ends = await connect(...options)
  ends.channel.secure(BleCipher.forPhone(keys))
  return ends
}

const ask = { op: 'info', timeout: LONG }

it('brings the answer, with the progress before it', async () => {
  const { channel, requests } = await secured(() => [
    { kind: 'progress', stage: 'router' },
    { kind: 'result', ok: true, data: { bound: false } },
  ])
  const onProgress = vi.fn()
  const args = { ssid: '陳記燒臘' }
  expect(await channel.request({ ...ask, args, onProgress, id: 'a1' })).toEqual({ bound: false })
  expect(onProgress.mock.calls).toEqual([['router']])
  expect(requests).toEqual([{ id: 'a1', op: 'info', args }])
})

it.each([
  ['a refusal', { ok: false, error: { code: 'busy' }, data: 1 }, { code: 'busy', data: 1, local: false }],
  ['a refusal in unknown words', { ok: false, error: { code: 'tired' } }, { code: 'protocol' }],
  ['a success that is none', { ok: 'true' }, { code: 'protocol' }],
])('fails with %s', async (_, result, error) => {
  const { channel } = await secured(() => [{ kind: 'result', ...result }])
  await expect(channel.request(ask)).rejects.toMatchObject(error)
})

it('asks once more when the display is silent, then gives up', async () => {
  // The first copy stays unanswered and the second, sent after 40 ms, gets the result. The single
  // id in the set below shows that the display can recognise the repeat as the same request.
  const answersSecond = await secured((_, count) =>
    count === 2 ? [{ kind: 'result', ok: true, data: 'late' }] : [],
  )
  expect(await answersSecond.channel.request(ask)).toBe('late')
  expect(new Set(answersSecond.requests.map(({ id }) => id)).size).toBe(1)

  const silent = await secured()
  // Two unanswered copies cost about 80 ms, and then the channel gives up long before `LONG`.
  // `local` tells that the phone ran out of patience and the display did not report a timeout.
  await expect(silent.channel.request(ask)).rejects.toMatchObject({ code: 'timeout', local: true })
  expect(silent.requests).toHaveLength(2)
})

it('gives the display its time only after the last write', async () => {
  // The 200 characters alone fill more than three frames of 59 bytes, so at 15 ms a write sending
  // takes longer than the 40 ms allowed for the acknowledgement. A timer started before the writes
  // would send the request twice.
  const { channel, requests } = await secured(() => [{ kind: 'ack' }, { kind: 'result', ok: true }], 15)
  await channel.request({ ...ask, args: { password: 'x'.repeat(200) } })
  expect(requests).toHaveLength(1)
})

it('waits for a request that the display has, until its own time is over', async () => {
  const { channel, requests } = await secured(() => [{ kind: 'ack' }])
  // The timeout of 160 ms leaves room for the resend after 40 ms and the giving up after 80 ms.
  // The acknowledgement must prevent both, so exactly one request is seen.
  const late = channel.request({ ...ask, timeout: 4 * TIMING.ackMs })
  await expect(late).rejects.toMatchObject({ code: 'timeout', local: true })
  expect(requests).toHaveLength(1)
})

it.each([
  ['the connection drops', 'disconnected', ({ drop }) => drop()],
  ['a message is not sealed', 'protocol', ({ sendPlain }) => sendPlain({ kind: 'hello' })],
  ['a message is no JSON', 'protocol', ({ sendPlain }) => sendPlain({ e: 'AAAA' })],
] satisfies [string, string, (ends: Awaited<ReturnType<typeof connect>>) => void][])(
  'ends with everything that is open when %s',
  async (_, code, happen) => {
    // The display acknowledges but never answers, so both requests are still open when the
    // connection ends.
    const ends = await secured(() => [{ kind: 'ack' }])
    const open = [ends.channel.request(ask), ends.channel.request(ask)]
    happen(ends)
    for (const request of open) await expect(request).rejects.toMatchObject({ code })
    expect(ends.closed).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ code }))
    expect(ends.connection.disconnect).toHaveBeenCalledOnce()
    // A request made after the end fails at once with `disconnected`, whatever the reason for the
    // end was.
    await expect(ends.channel.request(ask)).rejects.toMatchObject({ code: 'disconnected' })
  },
)

it('tells nobody when the app closes it', async () => {
  const { channel, closed } = await secured()
  const open = channel.request(ask)
  // The open request still fails, but the close listeners are removed first, so the app does not
  // hear of an end that it caused itself.
  channel.close()
  await expect(open).rejects.toMatchObject({ code: 'disconnected' })
  expect(closed).not.toHaveBeenCalled()
})

it('hears nothing but the greeting before it is secured', async () => {
  const { channel, sendPlain, closed } = await connect()
  await expect(channel.request(ask)).rejects.toMatchObject({ code: 'not_confirmed' })
  const greeting = channel.hello(phone.pub, phone.nonce)
  // This event comes unsealed before there is a cipher. It is dropped and does not end the
  // connection, so the greeting after it still succeeds.
  sendPlain({ kind: 'event', type: 'network' })
  sendPlain({ kind: 'hello', v: 1, pub: bytesToBase64(display.pub), nonce: bytesToBase64(display.nonce) })
  expect(await greeting).toEqual({ pub: display.pub, nonce: display.nonce })
  expect(closed).not.toHaveBeenCalled()
})

// A version must be the number 1, so the text '1' fails, as do a missing nonce and a key that is
// not base64. Of the display's own errors `unsupported` keeps its name and `busy` becomes
// `protocol`. `null` stands for no answer, which runs into the 40 ms limit.
it.each([
  [{ error: { code: 'unsupported' } }, 'unsupported'],
  [{ error: { code: 'busy' } }, 'protocol'],
  [{ v: '1', pub: 'AA==', nonce: 'AA==' }, 'protocol'],
  [{ v: 1, pub: 'AA==' }, 'protocol'],
  [{ v: 1, pub: '?', nonce: 'AA==' }, 'protocol'],
  [null, 'timeout'],
])('greets nobody who answers %j', async (reply, code) => {
  const { channel, sendPlain } = await connect()
  const greeting = channel.hello(phone.pub, phone.nonce)
  if (reply) sendPlain({ kind: 'hello', ...reply })
  await expect(greeting).rejects.toMatchObject({ code })
})
