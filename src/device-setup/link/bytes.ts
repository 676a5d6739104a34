/*
 * Converts between bytes and the text forms used on the link: UTF-8, base64, hex and JSON.
 */
import { BleError } from './bleError'

export type Bytes = Uint8Array<ArrayBuffer>

const encoder = new TextEncoder()
/**
 * Fails on invalid UTF-8 instead of putting replacement characters into the text.
 */
const strictDecoder = new TextDecoder('utf-8', { fatal: true })

export const utf8Bytes = (text: string): Bytes => encoder.encode(text)

export const utf8ByteLength = (text: string): number => encoder.encode(text).length

export const bytesToBase64 = (bytes: Bytes): string => btoa(String.fromCharCode(...bytes))

/** Throws when the text is not base64; the padding may be missing. */
export const base64ToBytes = (text: string): Bytes =>
  Uint8Array.from(atob(text), (character) => character.charCodeAt(0))

/**
 * Two digits for each byte, so 10 becomes `0a` and the text is twice as long as the bytes.
 */
export const bytesToHex = (bytes: Bytes): string =>
  Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')

export function concatBytes(first: Bytes, second: Bytes): Bytes {
  const joined = new Uint8Array(first.length + second.length)
  joined.set(first)
  joined.set(second, first.length)
  return joined
}

export const encodeJsonMessage = (message: object): Bytes => utf8Bytes(JSON.stringify(message))

/**
 * Broken UTF-8 and broken JSON end alike, as a `protocol` error.
 */
export function decodeJsonMessage(bytes: Bytes): unknown {
  try {
    return JSON.parse(strictDecoder.decode(bytes))
  } catch {
    throw new BleError('protocol')
  }
}
