import { openLine, type Message, type PhoneLine } from './phoneLine'
import { ANSWERS_LATER, ID_ALPHABET, ID_HASH_PREFIX, NAME_PREFIX } from './protocol'
import { SHOP_WIFI } from './street'
import { createWifi, Refusal, type Surroundings, type WifiMemory } from './wifi'

/** What the online service knows of a display. */
export interface KnownDisplay {
  id: number
  uniqueCode: string
  serialHash: string
  isBound: boolean
  isOnline: boolean
  /** A phone is looking for it. */
  isAskedToListen: boolean
}

export interface DisplayOptions {
  known: KnownDisplay
  memory?: WifiMemory
  surroundings: Surroundings
  /** Tells the online service whether the display is there. */
  report: (isOnline: boolean) => Promise<void>
  /** Its memory or its screen is not what it was. */
  onChange: () => void
}

export interface DisplayScreen {
  /** A phone is connected to it. */
  isLinked: boolean
  title: string
  /** The largest words on it. */
  main: string
  note: string
}

type OnStage = (stage: string) => void

/** The name a display goes by over Bluetooth: the first thirty bits of a hash, five at a time. */
async function bluetoothId(serialHash: string): Promise<string> {
  const text = new TextEncoder().encode(ID_HASH_PREFIX + serialHash)
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', text))
  const bits = [...hash.slice(0, 4)].map((byte) => byte.toString(2).padStart(8, '0')).join('')
  const groups = bits.match(/.{5}/g) ?? []
  return groups.map((group) => ID_ALPHABET[parseInt(group, 2)]).join('')
}

/** One that belongs to somebody and is offline has lost its Wi-Fi. */
function wifiAtFirst({ isBound, isOnline }: KnownDisplay): WifiMemory {
  return {
    ssid: isOnline ? SHOP_WIFI : '',
    savedSsid: isOnline || isBound ? SHOP_WIFI : '',
    autoReconnect: true,
    changes: [],
  }
}

export type Display = Awaited<ReturnType<typeof createDisplay>>

export async function createDisplay(options: DisplayOptions) {
  const { known, surroundings, onChange, memory = wifiAtFirst(options.known) } = options
  const bleId = await bluetoothId(known.serialHash)
  const answers = new Map<unknown, Promise<Message>>()
  let line: PhoneLine | undefined
  let pairingCode = ''
  let isConfirmed = false
  let isProven = false

  const wifi = createWifi({
    memory,
    surroundings,
    isHeard: () => known.isOnline,
    report: (isOnline) => {
      known.isOnline = isOnline
      return options.report(isOnline)
    },
    onChange: () => {
      onChange()
      line?.tell({ kind: 'event', type: 'network', data: wifi.status() })
    },
  })

  function about() {
    const offline = memory.savedSsid ? 'offline' : 'unprovisioned'
    return { bleId, bound: known.isBound, state: wifi.isOnline() ? 'online' : offline }
  }

  async function run({ id, op, args }: Message, onStage: OnStage): Promise<unknown> {
    const given = (args ?? {}) as Message
    if (op === 'confirm') {
      isConfirmed = true
      return onChange()
    }
    if (!isConfirmed) throw new Refusal('not_confirmed')
    if (op === 'info') return { ...about(), bindingCode: known.uniqueCode }
    if (op === 'auth') isProven = given.bindingCode === known.uniqueCode
    if (known.isBound && !isProven) throw new Refusal('auth_denied')
    switch (op) {
      case 'auth':
        return undefined
      case 'net.status':
        return wifi.status()
      case 'op.result':
        return wifi.outcome(given.id)
      case 'wifi.scan':
        return { networks: await wifi.scan() }
      case 'wifi.connect':
        return wifi.join(String(id), given, onStage)
      case 'wifi.reconnect':
        return wifi.rejoin(String(id), onStage)
      case 'wifi.disconnect':
      case 'wifi.forget':
        return wifi.leave(op === 'wifi.forget')
      default:
        throw new Refusal('unsupported')
    }
  }

  async function answer(request: Message, onStage: OnStage): Promise<Message> {
    const result = { kind: 'result', id: request.id }
    try {
      return { ...result, ok: true, data: await run(request, onStage) }
    } catch (error) {
      const { code, data } = error instanceof Refusal ? error : new Refusal('bad_args')
      return { ...result, ok: false, error: { code }, data }
    }
  }

  function words(): Omit<DisplayScreen, 'isLinked'> {
    const joining = wifi.joining()
    const note = `Bluetooth ID ${bleId}`
    if (pairingCode && !isConfirmed)
      return { title: 'Pairing code', main: pairingCode.replace(/^.../, '$& '), note }
    if (joining) return { title: 'Connecting to', main: joining, note }
    if (known.isBound) return { title: 'Playing', main: known.uniqueCode, note }
    if (wifi.isOnline()) return { title: 'Online, not bound yet', main: known.uniqueCode, note }
    if (pairingCode) return { title: 'Paired', main: 'Choose a Wi-Fi', note }
    return { title: 'Set me up by Bluetooth', main: bleId, note: 'This is my Bluetooth ID' }
  }

  return {
    id: known.id,
    name: NAME_PREFIX + bleId,
    known,
    memory,

    /** Said to anybody who asks. */
    plainInfo: () => ({
      v: 1,
      protocols: [1],
      ...about(),
      versionName: '3.8.2',
      features: [ANSWERS_LATER],
    }),

    /** A phone has connected, and hears what `notify` is given. */
    connect(mtu: number, notify: (frame: Uint8Array<ArrayBuffer>) => void, hangUp: () => void): PhoneLine {
      isConfirmed = false
      isProven = false
      line = openLine({
        mtu,
        notify,
        hangUp,
        onPairingCode: (code) => {
          pairingCode = code
          onChange()
        },
        onRequest: (request, reply) => {
          const { id } = request
          reply({ kind: 'ack', id })
          // A request that comes twice is run once.
          const result = answers.get(id) ?? answer(request, (stage) => reply({ kind: 'progress', id, stage }))
          answers.set(id, result)
          void result.then(reply)
        },
      })
      return line
    },

    disconnect(): void {
      line = undefined
      pairingCode = ''
      onChange()
    },

    screen: (): DisplayScreen => ({ isLinked: line !== undefined, ...words() }),
  }
}
