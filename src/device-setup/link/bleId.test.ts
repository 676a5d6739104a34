/*
 * Checks that an id is read only from the exact prefix plus six characters of the alphabet, and
 * that an id made from a serial hash passes that same reading.
 */
import { expect, it } from 'vitest'
import { bleIdFromName, bleIdFromSerialHash } from './bleId'

it.each([
  ['TARVO-7K2M9A', '7K2M9A'],
  [' TARVO-000000\n', '000000'],
  ['TARVO-7k2m9a', null],
  ['TARVO-7K2M9I', null],
  ['TARVO-7K2M9', null],
  ['TARVO-7K2M9AB', null],
  ['Speaker 7K2M9A', null],
  [undefined, null],
])('reads the Bluetooth id in the name %j', (name, id) => {
  expect(bleIdFromName(name)).toBe(id)
})

it('finds the same id for a serial hash however it is written, and none for anything else', async () => {
  // 64 hex digits, the only length accepted; `others` below tries 63 and 65.
  const hash = 'ab'.repeat(32)
  const id = await bleIdFromSerialHash(hash)
  expect(bleIdFromName(`TARVO-${id ?? ''}`)).toBe(id)
  expect(await bleIdFromSerialHash(` ${hash.toUpperCase()} `)).toBe(id)
  const others = await Promise.all([undefined, '', hash.slice(1), `${hash}0`].map(bleIdFromSerialHash))
  expect(others).toEqual([null, null, null, null])
})
