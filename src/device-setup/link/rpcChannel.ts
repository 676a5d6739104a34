import type { BleConnection } from '@/core/platform/bluetooth'
import { asRecord, isRecord } from '@/core/records'
import { asBleError, BleError, deviceErrorCode } from './bleError'
import {
  base64ToBytes,
  bytesToBase64,
  bytesToHex,
  decodeJsonMessage,
  encodeJsonMessage,
  type Bytes,
} from './bytes'
import { BLE_NOTIFY_CHAR_UUID, BLE_PROTOCOL_VERSION, BLE_WRITE_CHAR_UUID } from './displayProtocol'
import { BleFrameAssembler, splitFrames } from './frames'
import type { BleCipher } from './securedChannel'

export const BLE_TIMING = {
  /** How long a display may take to say that it has a request. */
  ackMs: 3000,
  helloMs: 5000,
}
export type BleTiming = typeof BLE_TIMING

export interface BleRequest {
  op: string
  args?: object
  timeout: number
  onProgress?: (stage: string) => void
  /** Names the request, so that its outcome can be asked for later. No other open request may have it. */
  id?: string
}

type Message = Record<string, unknown>
type Timer = ReturnType<typeof setTimeout>

interface Waiting<T> {
  resolve: (value: T) => void
  reject: (error: BleError) => void
}

interface PendingRequest extends Waiting<unknown> {
  onProgress?: (stage: string) => void
  /** Kept until the display has them. */
  bytes: Bytes | null
  wasResent: boolean
  ackTimer?: Timer
}

export const newBleRequestId = (): string => bytesToHex(crypto.getRandomValues(new Uint8Array(8)))

const gaveUp = () => new BleError('timeout', undefined, true)

/** Runs one task after another, whether or not the one before succeeded. */
function createQueue() {
  let last: Promise<unknown> = Promise.resolve()
  return <T>(task: () => Promise<T>): Promise<T> => {
    const run = last.then(task)
    last = run.catch(() => {})
    return run
  }
}

function readMessage(bytes: Bytes): Message {
  const message = decodeJsonMessage(bytes)
  if (!isRecord(message)) throw new BleError('protocol')
  return message
}

function readBase64(text: unknown): Bytes {
  if (typeof text !== 'string') throw new BleError('protocol')
  try {
    return base64ToBytes(text)
  } catch {
    throw new BleError('protocol')
  }
}

/** Requests and replies over one connection. Whatever goes wrong with the channel ends it and the connection. */
export class BleRpcChannel {
  private readonly assembler = new BleFrameAssembler((message) => this.receive(message))
  private readonly inSendQueue = createQueue()
  private readonly inReceiveQueue = createQueue()
  private readonly pending = new Map<string, PendingRequest>()
  private readonly eventListeners = new Set<(type: string, data: unknown) => void>()
  private readonly closeListeners = new Set<(error: BleError) => void>()
  private cipher: BleCipher | null = null
  private greeting: Waiting<Message> | null = null
  private nextMessageId = 0
  private isClosed = false

  constructor(
    private readonly connection: BleConnection,
    private readonly timing: BleTiming = BLE_TIMING,
  ) {
    connection.onDisconnect(() => this.fail(new BleError('disconnected')))
  }

  start(): Promise<void> {
    return this.connection.subscribe(BLE_NOTIFY_CHAR_UUID, (frame) => this.assembler.push(frame))
  }

  /** The only exchange that is not sealed. */
  async hello(pub: Bytes, nonce: Bytes): Promise<{ pub: Bytes; nonce: Bytes }> {
    const request = {
      op: 'hello',
      v: BLE_PROTOCOL_VERSION,
      pub: bytesToBase64(pub),
      nonce: bytesToBase64(nonce),
    }
    let timer: Timer | undefined
    const reply = await new Promise<Message>((resolve, reject) => {
      this.greeting = { resolve, reject }
      timer = setTimeout(() => reject(gaveUp()), this.timing.helloMs)
      this.send(encodeJsonMessage(request), false).catch(reject)
    }).finally(() => {
      clearTimeout(timer)
      this.greeting = null
    })
    if (reply.error !== undefined) {
      throw new BleError(asRecord(reply.error).code === 'unsupported' ? 'unsupported' : 'protocol')
    }
    if (reply.v !== BLE_PROTOCOL_VERSION) throw new BleError('protocol')
    return { pub: readBase64(reply.pub), nonce: readBase64(reply.nonce) }
  }

  /** From now on both sides seal everything. */
  secure(cipher: BleCipher): void {
    this.cipher = cipher
  }

  /** Brings the "data" of the display's answer. */
  request({ op, args, timeout, onProgress, id = newBleRequestId() }: BleRequest): Promise<unknown> {
    if (this.isClosed) return Promise.reject(new BleError('disconnected'))
    if (!this.cipher) return Promise.reject(new BleError('not_confirmed'))
    let timer: Timer | undefined
    return new Promise((resolve, reject) => {
      const bytes = encodeJsonMessage({ id, op, args })
      const request: PendingRequest = { resolve, reject, onProgress, bytes, wasResent: false }
      timer = setTimeout(() => reject(gaveUp()), timeout)
      this.pending.set(id, request)
      void this.ask(request)
    }).finally(() => {
      clearTimeout(timer)
      this.stopAsking(this.pending.get(id))
      this.pending.delete(id)
    })
  }

  onEvent(listener: (type: string, data: unknown) => void): () => void {
    this.eventListeners.add(listener)
    return () => void this.eventListeners.delete(listener)
  }

  /** Hears of every end but one by `close`. */
  onClose(listener: (error: BleError) => void): () => void {
    this.closeListeners.add(listener)
    return () => void this.closeListeners.delete(listener)
  }

  close(): void {
    this.closeListeners.clear()
    this.fail(new BleError('disconnected'))
  }

  private async ask(request: PendingRequest): Promise<void> {
    if (!request.bytes) return
    try {
      await this.send(request.bytes, true)
    } catch (error) {
      return request.reject(asBleError(error, 'disconnected'))
    }
    // A long request takes many writes: the display's time to answer begins after the last one.
    if (request.bytes) request.ackTimer = setTimeout(() => this.askAgain(request), this.timing.ackMs)
  }

  private askAgain(request: PendingRequest): void {
    if (request.wasResent) return request.reject(gaveUp())
    request.wasResent = true
    void this.ask(request)
  }

  private stopAsking(request?: PendingRequest): void {
    if (!request) return
    clearTimeout(request.ackTimer)
    request.bytes = null
  }

  private send(message: Bytes, isSealed: boolean): Promise<void> {
    return this.inSendQueue(async () => {
      if (this.isClosed) throw new BleError('disconnected')
      try {
        const payload = isSealed ? await this.seal(message) : message
        const messageId = this.nextMessageId
        this.nextMessageId = (messageId + 1) % 256
        for (const frame of splitFrames(messageId, payload, this.connection.mtu)) {
          await this.connection.write(BLE_WRITE_CHAR_UUID, frame)
        }
      } catch (cause) {
        const error = asBleError(cause, 'disconnected')
        this.fail(error)
        throw error
      }
    })
  }

  private async seal(message: Bytes): Promise<Bytes> {
    if (!this.cipher) throw new BleError('disconnected')
    return encodeJsonMessage({ e: bytesToBase64(await this.cipher.seal(message)) })
  }

  private receive(bytes: Bytes): void {
    void this.inReceiveQueue(async () => {
      if (this.isClosed) return
      try {
        const message = readMessage(bytes)
        if (this.cipher) this.dispatch(readMessage(await this.cipher.open(readBase64(message.e))))
        else if (message.kind === 'hello') this.dispatch(message)
      } catch (error) {
        this.fail(asBleError(error, 'protocol'))
      }
    })
  }

  private dispatch(message: Message): void {
    if (message.kind === 'hello') return this.greeting?.resolve(message)
    if (message.kind === 'event') {
      return this.eventListeners.forEach((listener) => listener(String(message.type), message.data))
    }
    const request = typeof message.id === 'string' ? this.pending.get(message.id) : undefined
    if (!request) return
    switch (message.kind) {
      case 'ack':
        return this.stopAsking(request)
      case 'progress':
        this.stopAsking(request)
        return request.onProgress?.(String(message.stage))
      case 'result':
        if (message.ok === true) return request.resolve(message.data)
        return request.reject(new BleError(deviceErrorCode(asRecord(message.error).code), message.data))
    }
  }

  private fail(error: BleError): void {
    if (this.isClosed) return
    this.isClosed = true
    this.cipher = null
    this.assembler.reset()
    this.greeting?.reject(error)
    for (const request of [...this.pending.values()]) request.reject(error)
    const listeners = [...this.closeListeners]
    this.closeListeners.clear()
    this.eventListeners.clear()
    listeners.forEach((listener) => listener(error))
    // It may be gone already.
    this.connection.disconnect().catch(() => {})
  }
}
