/*
 * Answers a phone over one connection: frames passed to receive are gathered into a message, a
 * hello agrees on the keys, and each message after that is decrypted and handed to onRequest.
 * Answers go back through sendSealed, which encrypts them and lets sendPlain cut them into frames
 * for notify. Two promise chains, one per direction, keep messages in order, since both counters
 * have to advance in step with the phone's. An error while reading ends in hangUp.
 */
import { FROM_PHONE, KEY_INFO, TO_PHONE } from './protocol'

/*
 * A display's end of one Bluetooth connection, as the displays' own software would have it. It shares nothing
 * with the app, so that each side is held against the other.
 */

type Bytes = Uint8Array<ArrayBuffer>
export type Message = Record<string, unknown>

interface LineOptions {
  mtu: number
  /** Gives the phone one frame. */
  notify: (frame: Bytes) => void
  onPairingCode: (code: string) => void
  /** A request, and the way to send what belongs to it. */
  onRequest: (request: Message, reply: (message: Message) => void) => void
  hangUp: () => void
}

export interface PhoneLine {
  receive: (frame: Bytes) => void
  /** Says something unasked. Nothing is said before the phone's first request, which it could not open yet. */
  tell: (message: Message) => void
}

const bytesOf = (text: string): Bytes => new TextEncoder().encode(text)
const textOf = (bytes: Bytes): string => new TextDecoder('utf-8', { fatal: true }).decode(bytes)
const fromBase64 = (text: unknown): Bytes =>
  new Uint8Array([...atob(String(text))].map((character) => character.charCodeAt(0)))
const toBase64 = (bytes: Bytes): string => btoa([...bytes].map((byte) => String.fromCharCode(byte)).join(''))
const join = (...parts: Bytes[]): Bytes => new Uint8Array(parts.flatMap((part) => [...part]))

async function hmac(key: Bytes, data: Bytes): Promise<Bytes> {
  const signing = await crypto.subtle.importKey('raw', key, { name: 'HMAC', hash: 'SHA-256' }, false, [
    'sign',
  ])
  return new Uint8Array(await crypto.subtle.sign('HMAC', signing, data))
}

/** HKDF, step by step. */
async function stretch(secret: Bytes, salt: Bytes, length: number): Promise<Bytes> {
  const key = await hmac(salt, secret)
  let last: Bytes = new Uint8Array()
  let all: Bytes = new Uint8Array()
  // Each round adds 32 bytes, so the 80 that greet wants take three rounds, and the surplus is cut
  // off.
  for (let round = 1; all.length < length; round++) {
    last = await hmac(key, join(last, bytesOf(KEY_INFO), Uint8Array.of(round)))
    all = join(all, last)
  }
  return all.slice(0, length)
}

/**
 * Four bytes of tag and the count as eight big-endian bytes make the 12 of an AES-GCM IV; a count
 * of 258 ends in the bytes 1 and 2. Under one key no count may be used twice.
 */
function ivOf(tag: string, count: number): Bytes {
  const digits = count.toString(16).padStart(16, '0').match(/../g) ?? []
  return join(
    bytesOf(tag),
    Uint8Array.from(digits, (pair) => parseInt(pair, 16)),
  )
}

export function openLine({ mtu, notify, onPairingCode, onRequest, hangUp }: LineOptions): PhoneLine {
  let keys: { forPhone: CryptoKey; fromPhone: CryptoKey } | undefined
  let frames: Bytes[] = []
  let sentMessages = 0
  let sealed = 0
  let opened = 0
  let receiving = Promise.resolve()
  let sending = Promise.resolve()

  function sendPlain(message: Message): void {
    const bytes = bytesOf(JSON.stringify(message))
    // Three bytes of the MTU go to the ATT header, 512 is the longest value, and two more hold id
    // and mark. An MTU of 247 leaves room for 242, so 500 bytes go out as 242, 242 and 16, with
    // the marks 0, 1 and 130.
    const room = Math.min(mtu - 3, 512) - 2
    const id = sentMessages++ & 255
    for (let from = 0, index = 0; index === 0 || from < bytes.length; from += room, index++) {
      const isLast = from + room >= bytes.length
      notify(join(Uint8Array.of(id, isLast ? index + 128 : index), bytes.subarray(from, from + room)))
    }
  }

  function sendSealed(message: Message): void {
    sending = sending.then(async () => {
      if (!keys) return
      const iv = ivOf(TO_PHONE, sealed++)
      const text = await crypto.subtle.encrypt(
        { name: 'AES-GCM', iv },
        keys.forPhone,
        bytesOf(JSON.stringify(message)),
      )
      sendPlain({ e: toBase64(join(iv, new Uint8Array(text))) })
    })
  }

  async function greet({ v, pub, nonce }: Message): Promise<void> {
    if (v !== 1) return sendPlain({ kind: 'hello', error: { code: 'unsupported' } })
    const phoneNonce = fromBase64(nonce)
    if (phoneNonce.length !== 16) throw new Error('Not a nonce.')
    const curve = { name: 'ECDH', namedCurve: 'P-256' }
    const own = await crypto.subtle.generateKey(curve, false, ['deriveBits'])
    const phone = await crypto.subtle.importKey('raw', fromBase64(pub), curve, false, [])
    const ownNonce = crypto.getRandomValues(new Uint8Array(16))
    const secret = await crypto.subtle.deriveBits({ name: 'ECDH', public: phone }, own.privateKey, 256)
    // Both nonces salt the secret, the phone's first; in another order the two sides would get
    // different keys.
    const material = await stretch(new Uint8Array(secret), join(phoneNonce, ownNonce), 80)

    const key = (bytes: Bytes) =>
      crypto.subtle.importKey('raw', bytes, 'AES-GCM', false, ['encrypt', 'decrypt'])
    keys = { fromPhone: await key(material.slice(0, 32)), forPhone: await key(material.slice(32, 64)) }
    // Multiplied rather than shifted, so that 32 bits never turn negative. The bytes 1, 0, 0, 5
    // make 16777221, shown as 777221; a plain 42 is shown as 000042.
    const number = material.slice(64, 68).reduce((sum, byte) => sum * 256 + byte, 0)
    onPairingCode(`00000${number % 1e6}`.slice(-6))
    sendPlain({
      kind: 'hello',
      v: 1,
      pub: toBase64(new Uint8Array(await crypto.subtle.exportKey('raw', own.publicKey))),
      nonce: toBase64(ownNonce),
    })
  }

  async function hear(bytes: Bytes): Promise<void> {
    const message = JSON.parse(textOf(bytes)) as Message
    if (!keys) return message.op === 'hello' ? greet(message) : undefined
    const given = fromBase64(message.e)
    const iv = ivOf(FROM_PHONE, opened++)
    // A repeated, skipped or truncated message does not begin with the expected IV, and ends the
    // connection before anything is decrypted.
    if (iv.some((byte, at) => given[at] !== byte)) throw new Error('Not the next message.')
    const plain = await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, keys.fromPhone, given.slice(12))
    onRequest(JSON.parse(textOf(new Uint8Array(plain))) as Message, sendSealed)
  }

  return {
    receive(frame) {
      const [id, mark = 0] = frame
      if ((mark & 127) === 0) frames = []
      // A frame fits only if its index equals the number already gathered and its id is the same
      // as theirs. After a gap the whole message is dropped silently, and nothing is gathered
      // until a frame with index 0 comes.
      const isNext = frames.length === (mark & 127) && frames.every(([other]) => other === id)
      frames = isNext ? [...frames, frame] : []
      if (!isNext || mark < 128) return
      const message = join(...frames.map((part) => part.subarray(2)))
      frames = []
      receiving = receiving.then(() => hear(message)).catch(hangUp)
    },
    tell(message) {
      if (opened > 0) sendSealed(message)
    },
  }
}
