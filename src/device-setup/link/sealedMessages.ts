/*
 * Carries JSON messages over a connection, cutting them into frames and, once a cipher is set,
 * sealing them. Outgoing messages pass through one queue and incoming ones through another, so the
 * cipher's counters advance in the order of the messages on the wire. A failure in either
 * direction leads to `end`, which tells the listener once and disconnects. After that, sending
 * fails and received messages are ignored.
 */
import type { BleConnection } from '@/core/platform/bluetooth'
import { isRecord } from '@/core/records'
import { asBleError, BleError } from './bleError'
import { base64ToBytes, bytesToBase64, decodeJsonMessage, encodeJsonMessage, type Bytes } from './bytes'
import { BLE_NOTIFY_CHAR_UUID, BLE_WRITE_CHAR_UUID } from './displayProtocol'
import { BleFrameAssembler, splitFrames } from './frames'
import type { BleCipher } from './securedChannel'

export type BleMessage = Record<string, unknown>

interface Listener {
  onMessage: (message: BleMessage) => void
  onEnd: (error: BleError) => void
}

/** Runs one task after another, whether or not the one before succeeded. */
function createQueue() {
  let last: Promise<unknown> = Promise.resolve()
  return <T>(task: () => Promise<T>): Promise<T> => {
    const run = last.then(task)
    // The queue continues from a copy that cannot fail, while the caller gets the original promise
    // with its error. Without the catch one failed task would block those after it.
    last = run.catch(() => {})
    return run
  }
}

function readMessage(bytes: Bytes): BleMessage {
  const message = decodeJsonMessage(bytes)
  if (!isRecord(message)) throw new BleError('protocol')
  return message
}

export function readBase64(text: unknown): Bytes {
  if (typeof text !== 'string') throw new BleError('protocol')
  try {
    return base64ToBytes(text)
  } catch {
    throw new BleError('protocol')
  }
}

/**
 * Messages over one connection, each whole and in its turn; all but the greeting are sealed. Whatever goes wrong ends
 * them and the connection.
 */
export class BleSealedMessages {
  private readonly assembler = new BleFrameAssembler((message) => this.receive(message))
  private readonly inSendQueue = createQueue()
  private readonly inReceiveQueue = createQueue()
  private cipher: BleCipher | null = null
  /**
   * Fits the single id byte of a frame: after 255 comes 0 again.
   */
  private nextMessageId = 0
  private hasEnded = false

  constructor(
    private readonly connection: BleConnection,
    private readonly listener: Listener,
  ) {
    connection.onDisconnect(() => this.end(new BleError('disconnected')))
  }

  get state(): 'open' | 'sealed' | 'ended' {
    if (this.hasEnded) return 'ended'
    return this.cipher ? 'sealed' : 'open'
  }

  start(): Promise<void> {
    return this.connection.subscribe(BLE_NOTIFY_CHAR_UUID, (frame) => this.assembler.push(frame))
  }

  /** From now on both sides seal everything. */
  secure(cipher: BleCipher): void {
    this.cipher = cipher
  }

  send(message: Bytes): Promise<void> {
    // Sealing happens inside the queue together with the writes. If it ran outside, frames of two
    // messages could mix or a later counter could arrive first, which the receiver refuses.
    return this.inSendQueue(async () => {
      if (this.hasEnded) throw new BleError('disconnected')
      try {
        const payload = this.cipher ? await seal(message, this.cipher) : message
        const messageId = this.nextMessageId
        this.nextMessageId = (messageId + 1) % 256
        for (const frame of splitFrames(messageId, payload, this.connection.mtu)) {
          await this.connection.write(BLE_WRITE_CHAR_UUID, frame)
        }
      } catch (cause) {
        const error = asBleError(cause, 'disconnected')
        // A message that was sealed but not fully written has used up a counter, so the display
        // could not open the next one. The connection therefore ends and is not tried again.
        this.end(error)
        throw error
      }
    })
  }

  end(error: BleError): void {
    if (this.hasEnded) return
    // Set before the listener is called, so that an `end` from within it, or from the disconnect
    // that follows, returns at once.
    this.hasEnded = true
    this.cipher = null
    this.assembler.reset()
    this.listener.onEnd(error)
    // It may be gone already.
    this.connection.disconnect().catch(() => {})
  }

  private receive(bytes: Bytes): void {
    void this.inReceiveQueue(async () => {
      // Messages already in the queue when the connection ended are dropped here.
      if (this.hasEnded) return
      try {
        const message = readMessage(bytes)
        // Once there is a cipher, a message without a sealed `e` ends the connection. An exception
        // thrown by the listener lands in the same catch and has the same effect.
        if (this.cipher) this.listener.onMessage(readMessage(await this.cipher.open(readBase64(message.e))))
        else if (message.kind === 'hello') this.listener.onMessage(message)
      } catch (error) {
        this.end(asBleError(error, 'protocol'))
      }
    })
  }
}

async function seal(message: Bytes, cipher: BleCipher): Promise<Bytes> {
  return encodeJsonMessage({ e: bytesToBase64(await cipher.seal(message)) })
}
