import { concatBytes, type Bytes } from './bytes'

/*
 * A message travels in frames that each fit one Bluetooth write: the message's id, the frame's index with the top
 * bit set on the last one, and a slice of the message.
 */
const MAX_FRAMES = 128
const MAX_FRAME_BYTES = 512
const LAST_FRAME_FLAG = 0x80
const ATTRIBUTE_HEADER = 3
const FRAME_HEADER = 2

export function splitFrames(messageId: number, message: Bytes, mtu: number): Bytes[] {
  const size = Math.max(1, Math.min(mtu - ATTRIBUTE_HEADER, MAX_FRAME_BYTES) - FRAME_HEADER)
  const count = Math.max(1, Math.ceil(message.length / size))
  if (count > MAX_FRAMES) throw new RangeError('message too large')
  return Array.from({ length: count }, (_, index) => {
    const flag = index === count - 1 ? LAST_FRAME_FLAG : 0
    return concatBytes(
      Uint8Array.of(messageId, index | flag),
      message.slice(index * size, (index + 1) * size),
    )
  })
}

interface PartialMessage {
  nextIndex: number
  bytes: Bytes
  lastFrameAt: number
}

/** Joins received frames. What is incomplete, late or out of order is dropped without a word. */
export class BleFrameAssembler {
  private readonly partial = new Map<number, PartialMessage>()

  constructor(
    private readonly onMessage: (message: Bytes) => void,
    private readonly idleMs = 5000,
    private readonly clock = Date.now,
  ) {}

  push(frame: Bytes): void {
    const [id, marks] = frame
    if (id === undefined || marks === undefined) return
    const now = this.clock()
    for (const [other, { lastFrameAt }] of this.partial) {
      if (now - lastFrameAt > this.idleMs) this.partial.delete(other)
    }

    const index = marks & ~LAST_FRAME_FLAG
    const before = index === 0 ? { nextIndex: 0, bytes: new Uint8Array() } : this.partial.get(id)
    this.partial.delete(id)
    if (before?.nextIndex !== index) return

    const bytes = concatBytes(before.bytes, frame.slice(FRAME_HEADER))
    if (marks & LAST_FRAME_FLAG) this.onMessage(bytes)
    else this.partial.set(id, { nextIndex: index + 1, bytes, lastFrameAt: now })
  }

  reset(): void {
    this.partial.clear()
  }
}
