/*
 * Tests key agreement and sealing with real Web Crypto keys, with both ends in one process. The
 * keys are derived once from the phone's side, and `forDisplay` mirrors them for the other end.
 * Ciphers count their messages, so tests build new ones where a count of zero matters.
 */
import { expect, it } from 'vitest'
import { utf8Bytes } from './bytes'
import { TAG_DEVICE_TO_PHONE, TAG_PHONE_TO_DEVICE } from './displayProtocol'
import {
  BleCipher,
  createEphemeralKeyPair,
  deriveSessionKeys,
  pairingCode,
  type SessionKeys,
} from './securedChannel'

const phone = await createEphemeralKeyPair()
const display = await createEphemeralKeyPair()
const keys = await deriveSessionKeys(phone.privateKey, display.pub, phone.nonce, display.nonce)

const forDisplay = ({ kP2D, kD2P }: SessionKeys) =>
  new BleCipher(kD2P, kP2D, utf8Bytes(TAG_DEVICE_TO_PHONE), utf8Bytes(TAG_PHONE_TO_DEVICE))

it('seals for the other side only, each message once and in order', async () => {
  const [onPhone, onDisplay] = [BleCipher.forPhone(keys), forDisplay(keys)]
  const first = await onPhone.seal(utf8Bytes('first'))
  const second = await onPhone.seal(utf8Bytes('second'))
  // The phone's own message carries the sending tag, not the one it expects to receive. Refusals
  // at this check leave the counter alone, which is why `first` still opens after `second` was
  // refused.
  await expect(onPhone.open(first)).rejects.toMatchObject({ code: 'protocol' })
  await expect(onDisplay.open(second)).rejects.toMatchObject({ code: 'protocol' })
  expect(await onDisplay.open(first)).toEqual(utf8Bytes('first'))
  await expect(onDisplay.open(first)).rejects.toMatchObject({ code: 'protocol' })
  expect(await onDisplay.open(second)).toEqual(utf8Bytes('second'))
  expect(await onPhone.open(await onDisplay.seal(new Uint8Array()))).toEqual(new Uint8Array())
})

it('does not open a message that changed by one bit or lost a byte', async () => {
  const sealed = await forDisplay(keys).seal(utf8Bytes('{}'))
  for (const at of sealed.keys()) {
    // Flips the lowest bit of one byte at a time, through nonce, ciphertext and authentication
    // tag. A new cipher for each try keeps the expected counter at zero.
    const altered = sealed.map((byte, index) => (index === at ? byte ^ 1 : byte))
    await expect(BleCipher.forPhone(keys).open(altered)).rejects.toMatchObject({ code: 'protocol' })
  }
  // One byte below the minimum of 12 + 16 = 28.
  await expect(BleCipher.forPhone(keys).open(sealed.slice(0, 27))).rejects.toMatchObject({ code: 'protocol' })
})

const compressed = Uint8Array.of(2, ...display.pub.slice(1))
/**
 * Has the right length and first byte, so it passes the form check and is refused only when the
 * key is imported.
 */
const noPoint = Uint8Array.of(4, ...new Uint8Array(64).fill(7))

it.each([
  ['a compressed key', compressed, display.nonce],
  ['a short key', display.pub.slice(0, 64), display.nonce],
  ['a key off the curve', noPoint, display.nonce],
  ['a short nonce', display.pub, display.nonce.slice(1)],
])('agrees on nothing with %s', async (_, pub, nonce) => {
  await expect(deriveSessionKeys(phone.privateKey, pub, phone.nonce, nonce)).rejects.toMatchObject({
    code: 'protocol',
  })
})

it('writes the pairing code with six digits', () => {
  // Short numbers are padded in front, and of long ones the last six digits remain.
  expect([42, 4_294_967_295].map(pairingCode)).toEqual(['000042', '967295'])
})
