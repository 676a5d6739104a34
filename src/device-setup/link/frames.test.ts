/*
 * Checks how messages are cut into Bluetooth frames and joined again, with plain byte arrays and
 * no connection. The sample frames are cut once at the top by `splitFrames` and then fed to a new
 * `BleFrameAssembler` per case, in whole, mixed or broken order. A mock callback records what
 * comes out, so a dropped message shows as a missing call and not as an error.
 */
import { expect, it, vi } from 'vitest'
import { BleFrameAssembler, splitFrames } from './frames'

const message = (length: number) => Uint8Array.from({ length }, (_, index) => index % 251)

it.each([
  ['an empty one', 0, 23, [2]],
  ['one that just fits', 18, 23, [20]],
  ['one byte more', 19, 23, [20, 3]],
  ['a large connection', 511, 517, [512, 3]],
  ['a connection that carries nothing', 2, 3, [3, 3]],
])('cuts a message to the size of the connection: %s', (_, length, mtu, sizes) => {
  // The id is written as one byte, so 263 arrives as 7. With an mtu of 23 a frame carries 23 - 3 -
  // 2 = 18 message bytes, hence 19 bytes become frames of 20 and 3.
  const frames = splitFrames(256 + 7, message(length), mtu)
  expect(frames.map((frame) => frame.length)).toEqual(sizes)
  expect(frames.map(([id, mark]) => [id, mark])).toEqual(
    sizes.map((_size, index) => [7, index === sizes.length - 1 ? index + 128 : index]),
  )
})

it('refuses a message of more than 128 frames', () => {
  expect(splitFrames(0, message(128 * 18), 23)).toHaveLength(128)
  expect(() => splitFrames(0, message(128 * 18 + 1), 23)).toThrow('message too large')
})

const ONE = message(50)
const OTHER = message(40).reverse()
const [one0, one1, one2] = splitFrames(1, ONE, 23)
const [other0, other1, other2] = splitFrames(2, OTHER, 23)

it.each([
  ['two messages at once', [one0, other0, one1, other1, other2, one2], [OTHER, ONE]],
  ['a gap', [one0, one2, one1, one2], []],
  ['a new beginning', [one0, one1, one0, one1, one2], [ONE]],
  ['no beginning', [one1, one2], []],
  ['a scrap', [Uint8Array.of(1), one0, one1, one2], [ONE]],
])('joins only what is whole and in order: %s', (_, frames, messages) => {
  // In the gap case `one2` comes while index 1 is expected. That discards the partial message, so
  // the later `one1` and `one2` find nothing to join.
  const received = vi.fn()
  const assembler = new BleFrameAssembler(received)
  for (const frame of frames) if (frame) assembler.push(frame)
  expect(received.mock.calls).toEqual(messages.map((bytes) => [bytes]))
})

it.each([
  [5000, 1],
  [5001, 0],
])('waits five seconds for the next frame: %i ms', (pause, count) => {
  const received = vi.fn()
  // The fake clock moves on after each push. A pause of exactly 5000 ms still joins, because the
  // assembler drops a partial message only beyond its limit.
  let now = 0
  const assembler = new BleFrameAssembler(received, undefined, () => now)
  for (const frame of splitFrames(1, message(30), 23)) {
    assembler.push(frame)
    now += pause
  }
  expect(received).toHaveBeenCalledTimes(count)
})
