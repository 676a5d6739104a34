/*
 * Agrees on session keys with the display and seals messages with them. Each side makes a key pair
 * and a nonce; `deriveSessionKeys` turns the phone's private key, the display's public key and
 * both nonces into one AES key per direction and a code for people to compare. `BleCipher` then
 * uses these keys with a counter per direction, so it has to open messages in exactly the order in
 * which they were sealed.
 */
import { BleError } from './bleError'
import { concatBytes, utf8Bytes, type Bytes } from './bytes'
import { KDF_INFO_LABEL, TAG_DEVICE_TO_PHONE, TAG_PHONE_TO_DEVICE } from './displayProtocol'

const CURVE = { name: 'ECDH', namedCurve: 'P-256' } as const
const PUBLIC_KEY_BYTES = 65
const UNCOMPRESSED_POINT = 0x04
const NONCE_BYTES = 16

/**
 * A nonce is the 4-byte tag followed by an 8-byte counter, 12 bytes together. `SEAL_BYTES` is the
 * length of the authentication tag that AES-GCM appends.
 */
const TAG_BYTES = 4
const IV_BYTES = 12
const SEAL_BYTES = 16

export interface EphemeralKeyPair {
  privateKey: CryptoKey
  pub: Bytes
  nonce: Bytes
}

export interface SessionKeys {
  kP2D: CryptoKey
  kD2P: CryptoKey
  /** Six digits that both sides show, so that the merchant sees whom the phone talks to. */
  code: string
}

/** Insecure pages and old web views have no such cryptography. */
export const hasCryptography = (): boolean => typeof globalThis.crypto.subtle?.deriveBits === 'function'

export async function createEphemeralKeyPair(): Promise<EphemeralKeyPair> {
  // `false` keeps the private key from being exported; the public key can be exported regardless.
  const { privateKey, publicKey } = await crypto.subtle.generateKey(CURVE, false, ['deriveBits'])
  const pub = new Uint8Array(await crypto.subtle.exportKey('raw', publicKey))
  return { privateKey, pub, nonce: crypto.getRandomValues(new Uint8Array(NONCE_BYTES)) }
}

export async function deriveSessionKeys(
  privateKey: CryptoKey,
  displayPub: Bytes,
  phoneNonce: Bytes,
  displayNonce: Bytes,
): Promise<SessionKeys> {
  const isWellFormed =
    displayPub.length === PUBLIC_KEY_BYTES &&
    displayPub[0] === UNCOMPRESSED_POINT &&
    phoneNonce.length === NONCE_BYTES &&
    displayNonce.length === NONCE_BYTES
  if (!isWellFormed) throw new BleError('protocol')
  // The form check looks at length and first byte only. A point that is not on the curve fails
  // here and is reported as the same `protocol` error.
  const publicKey = await crypto.subtle.importKey('raw', displayPub, CURVE, false, []).catch(() => {
    throw new BleError('protocol')
  })

  const secret = await crypto.subtle.deriveBits({ name: 'ECDH', public: publicKey }, privateKey, 256)
  const source = await crypto.subtle.importKey('raw', secret, 'HKDF', false, ['deriveBits'])
  // The phone's nonce comes first. Both sides must use this order, or they derive different keys
  // and codes.
  const salt = concatBytes(phoneNonce, displayNonce)
  const derivation = { name: 'HKDF', hash: 'SHA-256', salt, info: utf8Bytes(KDF_INFO_LABEL) }
  // Of the 80 bytes, 0 to 31 become the key from phone to display, 32 to 63 the key from display
  // to phone, and 64 to 67 the number behind the code.
  const bits = await crypto.subtle.deriveBits(derivation, source, 80 * 8)

  const sealingKey = (from: number) =>
    crypto.subtle.importKey('raw', bits.slice(from, from + 32), 'AES-GCM', false, ['encrypt', 'decrypt'])
  return {
    kP2D: await sealingKey(0),
    kD2P: await sealingKey(32),
    code: pairingCode(new DataView(bits).getUint32(64)),
  }
}

export const pairingCode = (number: number): string => String(number % 1_000_000).padStart(6, '0')

function nonceOf(tag: Bytes, counter: bigint): Bytes {
  const iv = new Uint8Array(IV_BYTES)
  iv.set(tag)
  // Written big-endian after the tag, so with counter 1 the last byte is 1 and the seven before it
  // are 0.
  new DataView(iv.buffer).setBigUint64(TAG_BYTES, counter)
  return iv
}

/** Seals and opens the messages of one connection. Both sides count, so none is lost, repeated or swapped unseen. */
export class BleCipher {
  constructor(
    private readonly sendKey: CryptoKey,
    private readonly receiveKey: CryptoKey,
    private readonly sendTag: Bytes,
    private readonly receiveTag: Bytes,
    private sendCounter = 0n,
    private receiveCounter = 0n,
  ) {}

  static forPhone({ kP2D, kD2P }: SessionKeys): BleCipher {
    return new BleCipher(kP2D, kD2P, utf8Bytes(TAG_PHONE_TO_DEVICE), utf8Bytes(TAG_DEVICE_TO_PHONE))
  }

  async seal(plain: Bytes): Promise<Bytes> {
    // The counter moves on before the first await, so two calls at once never share a nonce. Under
    // one key a repeated nonce would break the protection of AES-GCM.
    const iv = nonceOf(this.sendTag, this.sendCounter++)
    const sealed = await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, this.sendKey, plain)
    return concatBytes(iv, new Uint8Array(sealed))
  }

  async open(sealed: Bytes): Promise<Bytes> {
    const iv = sealed.slice(0, IV_BYTES)
    const expected = nonceOf(this.receiveTag, this.receiveCounter)
    // The nonce must equal the expected one in full, so a repeated, skipped or foreign message is
    // refused before decryption and without moving the counter.
    const isNext = sealed.length >= IV_BYTES + SEAL_BYTES && expected.every((byte, at) => iv[at] === byte)
    if (!isNext) throw new BleError('protocol')
    // Moves on before decrypting, so an overlapping call expects the next message. A message that
    // then fails to decrypt has used up its number too.
    this.receiveCounter++
    try {
      const parameters = { name: 'AES-GCM', iv }
      return new Uint8Array(await crypto.subtle.decrypt(parameters, this.receiveKey, sealed.slice(IV_BYTES)))
    } catch {
      throw new BleError('protocol')
    }
  }
}
