/*
 * Turns the message stream of one connection into requests that can be awaited, plus events and
 * one notice of the end. The order is `start`, `hello`, `secure`, then `request`, which refuses to
 * run before the cipher is set. Each open request waits in `pending` under its id until `dispatch`
 * brings its result, a timer runs out or `giveUp` fails it. Two timers guard a request: a short
 * one until the display shows that it has it, with one resend, and the caller's timeout over the
 * whole.
 */
import type { BleConnection } from '@/core/platform/bluetooth'
import { asRecord } from '@/core/records'
import { asBleError, BleError, deviceErrorCode } from './bleError'
import { bytesToBase64, bytesToHex, encodeJsonMessage, type Bytes } from './bytes'
import { BLE_PROTOCOL_VERSION } from './displayProtocol'
import { BleSealedMessages, readBase64, type BleMessage } from './sealedMessages'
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

type Timer = ReturnType<typeof setTimeout>

interface Waiting<T> {
  resolve: (value: T) => void
  reject: (error: BleError) => void
}

interface PendingRequest extends Waiting<unknown> {
  onProgress?: (stage: string) => void
  /** Kept until the display has them. */
  bytes: Bytes | null
  /**
   * Allows a single resend; the next missed acknowledgement fails the request.
   */
  wasResent: boolean
  ackTimer?: Timer
}

export const newBleRequestId = (): string => bytesToHex(crypto.getRandomValues(new Uint8Array(8)))

/**
 * The third argument marks the timeout as the phone's own, in contrast to an error that the
 * display reports.
 */
const gaveUp = () => new BleError('timeout', undefined, true)

/** Requests and replies over one connection. */
export class BleRpcChannel {
  private readonly messages: BleSealedMessages
  private readonly pending = new Map<string, PendingRequest>()
  private readonly eventListeners = new Set<(type: string, data: unknown) => void>()
  private readonly closeListeners = new Set<(error: BleError) => void>()
  /**
   * Set only while `hello` waits, so a greeting that comes at another time has no effect.
   */
  private greeting: Waiting<BleMessage> | null = null

  constructor(
    connection: BleConnection,
    private readonly timing: BleTiming = BLE_TIMING,
  ) {
    // The callbacks are the channel's whole input: messages already opened and checked to be
    // records, and a single end.
    this.messages = new BleSealedMessages(connection, {
      onMessage: (message) => this.dispatch(message),
      onEnd: (error) => this.giveUp(error),
    })
  }

  start(): Promise<void> {
    return this.messages.start()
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
    const reply = await new Promise<BleMessage>((resolve, reject) => {
      // Registered before sending, so that an answer cannot arrive with nobody waiting for it.
      this.greeting = { resolve, reject }
      timer = setTimeout(() => reject(gaveUp()), this.timing.helloMs)
      this.messages.send(encodeJsonMessage(request)).catch(reject)
    }).finally(() => {
      clearTimeout(timer)
      this.greeting = null
    })
    if (reply.error !== undefined) {
      throw new BleError(asRecord(reply.error).code === 'unsupported' ? 'unsupported' : 'protocol')
    }
    // Compared strictly, so a version sent as text is refused like a wrong one.
    if (reply.v !== BLE_PROTOCOL_VERSION) throw new BleError('protocol')
    return { pub: readBase64(reply.pub), nonce: readBase64(reply.nonce) }
  }

  /** From now on both sides seal everything. */
  secure(cipher: BleCipher): void {
    this.messages.secure(cipher)
  }

  /** Brings the "data" of the display's answer. */
  request({ op, args, timeout, onProgress, id = newBleRequestId() }: BleRequest): Promise<unknown> {
    const { state } = this.messages
    if (state === 'ended') return Promise.reject(new BleError('disconnected'))
    if (state === 'open') return Promise.reject(new BleError('not_confirmed'))
    let timer: Timer | undefined
    return new Promise((resolve, reject) => {
      const bytes = encodeJsonMessage({ id, op, args })
      const request: PendingRequest = { resolve, reject, onProgress, bytes, wasResent: false }
      // Started before the first write, so time spent in the send queue, writing and resending
      // counts towards the timeout as well.
      timer = setTimeout(() => reject(gaveUp()), timeout)
      this.pending.set(id, request)
      void this.ask(request)
    }).finally(() => {
      clearTimeout(timer)
      // Must come before the entry is deleted, since it is looked up there. It also stops an `ask`
      // that is still writing from starting a timer for a request that is over.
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
    // Comes first because `end` calls `giveUp` synchronously, which would otherwise tell the
    // listeners.
    this.closeListeners.clear()
    this.messages.end(new BleError('disconnected'))
  }

  private async ask(request: PendingRequest): Promise<void> {
    // Without bytes the display already has the request or the request is over, so there is
    // nothing left to send.
    if (!request.bytes) return
    try {
      await this.messages.send(request.bytes)
    } catch (error) {
      return request.reject(asBleError(error, 'disconnected'))
    }
    // A long request takes many writes: the display's time to answer begins after the last one.
    if (request.bytes) request.ackTimer = setTimeout(() => this.askAgain(request), this.timing.ackMs)
  }

  private askAgain(request: PendingRequest): void {
    // With `ackMs` at 3000 a silent display is asked again about 3 s after the first copy was
    // written, and the request fails about 3 s after the second.
    if (request.wasResent) return request.reject(gaveUp())
    request.wasResent = true
    void this.ask(request)
  }

  private stopAsking(request?: PendingRequest): void {
    // The id may be gone or may never have been registered, for example when encoding the request
    // threw.
    if (!request) return
    clearTimeout(request.ackTimer)
    // Clearing the timer is not enough: `ask` may still be waiting for its write, and it checks
    // the bytes afterwards before it sets a new timer.
    request.bytes = null
  }

  private dispatch(message: BleMessage): void {
    if (message.kind === 'hello') return this.greeting?.resolve(message)
    if (message.kind === 'event') {
      return this.eventListeners.forEach((listener) => listener(String(message.type), message.data))
    }
    const request = typeof message.id === 'string' ? this.pending.get(message.id) : undefined
    // A reply to a request that has already timed out or been answered ends here without effect.
    if (!request) return
    switch (message.kind) {
      case 'ack':
        return this.stopAsking(request)
      case 'progress':
        // Progress proves that the display has the request, even if its acknowledgement never
        // came.
        this.stopAsking(request)
        return request.onProgress?.(String(message.stage))
      case 'result':
        // Anything but a real `true` counts as a failure, so `ok: 'true'` without an error code
        // ends as `protocol`.
        if (message.ok === true) return request.resolve(message.data)
        return request.reject(new BleError(deviceErrorCode(asRecord(message.error).code), message.data))
    }
  }

  private giveUp(error: BleError): void {
    this.greeting?.reject(error)
    for (const request of [...this.pending.values()]) request.reject(error)
    const listeners = [...this.closeListeners]
    // Emptied before the listeners run, so none is told twice; the copy above keeps them for this
    // one round.
    this.closeListeners.clear()
    this.eventListeners.clear()
    listeners.forEach((listener) => listener(error))
  }
}
