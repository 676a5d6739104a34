import { BLE_ID_ALPHABET, BLE_ID_HASH_PREFIX, OP_QUERY_FEATURE } from '@/device-setup/link/displayProtocol'
import { SHOP_WIFI, STREET, type StreetWifi } from './street'
import { openLine, type Message, type PhoneLine } from './phoneLine'

/** What the online service knows of a display. */
export interface KnownDisplay {
  id: number
  uniqueCode: string
  serialHash: string
  isBound: boolean
  isOnline: boolean
}

const STAGES = ['sent', 'router', 'internet', 'cloud'] as const
/** How many of the stages are reached before the refusal. */
const REACHED: Record<string, number> = { dhcp_failed: 2, no_internet: 2, cloud_unreachable: 3 }

/** One attempt to join a network. How far it got follows from the clock, so it goes on while nobody looks. */
interface WifiChange {
  id: string
  ssid: string
  startedAt: number
  /** Milliseconds from one stage to the next. */
  pace: number
  /** Why it fails; empty when it succeeds. */
  refusal: string
  /** The network before; empty when there was none. */
  before: string
  isOver: boolean
}

/** What a display remembers when it is switched off. */
export interface DisplayMemory {
  /** The network it is on; empty without one. */
  ssid: string
  savedSsid: string
  autoReconnect: boolean
  changes: WifiChange[]
}

/** How the display's surroundings behave. */
export interface Surroundings {
  pace: number
  /** The next attempt to join a network ends with this refusal. */
  nextRefusal: string
}

export interface DisplayOptions {
  known: KnownDisplay
  memory?: DisplayMemory
  surroundings: Surroundings
  /** Tells the online service. */
  report: (isOnline: boolean) => Promise<void>
  /** The memory or the screen is not what it was. */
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

class Refusal extends Error {
  constructor(
    readonly code: string,
    readonly data?: object,
  ) {
    super(code)
  }
}

const until = (time: number) => new Promise((done) => setTimeout(done, Math.max(0, time - Date.now())))
const pause = (time: number) => until(Date.now() + time)

/** The stages that a change reaches, each with its time. */
const stagesOf = ({ refusal, startedAt, pace }: WifiChange) =>
  STAGES.slice(0, refusal ? (REACHED[refusal] ?? 1) : undefined).map((stage, index) => ({
    stage,
    time: startedAt + (index + 0.5) * pace,
  }))
const endOf = (change: WifiChange) => change.startedAt + (stagesOf(change).length + 0.5) * change.pace

/** The name a display goes by over Bluetooth: the first thirty bits of a hash, five at a time. */
async function bluetoothId(serialHash: string): Promise<string> {
  const text = new TextEncoder().encode(BLE_ID_HASH_PREFIX + serialHash)
  const hash = new Uint8Array(await crypto.subtle.digest('SHA-256', text))
  const bits = [...hash.slice(0, 4)].map((byte) => byte.toString(2).padStart(8, '0')).join('')
  const groups = bits.match(/.{5}/g) ?? []
  return groups.map((group) => BLE_ID_ALPHABET[parseInt(group, 2)]).join('')
}

function judge(wifi: StreetWifi | undefined, { security, password }: Message): string {
  if (!wifi) return 'wifi_not_found'
  if (wifi.security !== 'OPEN' && (wifi.password !== password || security === 'OPEN'))
    return 'wifi_auth_failed'
  return wifi.problem ?? ''
}

export type Display = Awaited<ReturnType<typeof createDisplay>>

export async function createDisplay({ known, memory, surroundings, report, onChange }: DisplayOptions) {
  const bleId = await bluetoothId(known.serialHash)
  const ssid = known.isOnline ? SHOP_WIFI : ''
  const state: DisplayMemory = memory ?? { ssid, savedSsid: ssid, autoReconnect: true, changes: [] }
  const answers = new Map<unknown, Promise<Message>>()
  let line: PhoneLine | undefined
  let pairingCode = ''
  let isConfirmed = false
  let isProven = false

  const runningChange = () => state.changes.find(({ isOver }) => !isOver)
  const isOnline = () => known.isOnline && state.ssid !== ''

  function aboutItself() {
    const offline = state.savedSsid ? 'offline' : 'unprovisioned'
    return { bleId, bound: known.isBound, state: isOnline() ? 'online' : offline }
  }

  function network() {
    const wifi = STREET.find(({ ssid: name }) => name === state.ssid)
    const joining = runningChange()
    const isJoined = state.ssid !== '' && !joining
    return {
      wifiState: joining ? 'CONNECTING' : isJoined ? 'CONNECTED' : 'DISCONNECTED',
      internetReachable: isJoined && wifi?.problem === undefined,
      cloudConnected: isJoined && isOnline(),
      autoReconnect: state.autoReconnect,
      ssid: isJoined ? state.ssid : undefined,
      savedSsid: state.savedSsid || undefined,
      ip: isJoined ? '192.168.8.137' : undefined,
      ethernetConnected: false,
    }
  }

  function changed(): void {
    onChange()
    line?.tell({ kind: 'event', type: 'network', data: network() })
  }

  async function setOnline(value: boolean): Promise<void> {
    known.isOnline = value
    await report(value)
  }

  /** Goes on where it was, also after the display's page was loaded again. */
  async function follow(change: WifiChange, onStage: (stage: string) => void): Promise<void> {
    for (const { stage, time } of stagesOf(change)) {
      await until(time)
      onStage(stage)
    }
    await until(endOf(change))
    const { refusal, before } = change
    const isWithoutService = refusal === 'no_internet' || refusal === 'cloud_unreachable'
    // Without an older network to go back to, it stays on one that leads nowhere.
    const isKept = refusal === '' || (isWithoutService && before === '')
    state.ssid = isKept ? change.ssid : before
    state.savedSsid = state.ssid || state.savedSsid
    if (isKept) state.autoReconnect = true
    if (refusal === '' || before !== '') await setOnline(true)
    change.isOver = true
    changed()
    if (refusal === 'cloud_unreachable' && isKept) void reachService(8 * change.pace)
  }

  /** It goes on trying, and gets through after a while. */
  async function reachService(time: number): Promise<void> {
    await pause(time)
    if (state.ssid !== '') await setOnline(true)
    changed()
  }

  const outcomeOf = ({ refusal, before }: WifiChange) =>
    refusal ? { ...network(), rollback: before ? 'restored' : 'none' } : network()

  async function join(id: string, ssidToJoin: string, refusal: string, progress: (stage: string) => void) {
    let change = state.changes.find((other) => other.id === id)
    if (!change) {
      if (runningChange()) throw new Refusal('busy')
      const { pace, nextRefusal } = surroundings
      const before = isOnline() ? state.ssid : ''
      const startedAt = Date.now()
      change = {
        id,
        ssid: ssidToJoin,
        startedAt,
        pace,
        refusal: nextRefusal || refusal,
        before,
        isOver: false,
      }
      surroundings.nextRefusal = ''
      state.changes = [change, ...state.changes].slice(0, 8)
      changed()
      await follow(change, progress)
    }
    if (change.refusal) throw new Refusal(change.refusal, outcomeOf(change))
    return outcomeOf(change)
  }

  async function leave(isForgotten: boolean) {
    await pause(surroundings.pace)
    Object.assign(state, { ssid: '', autoReconnect: false, ...(isForgotten && { savedSsid: '' }) })
    await setOnline(false)
    changed()
    return network()
  }

  function earlier(id: unknown) {
    const change = state.changes.find((other) => other.id === id)
    if (!change) return { id, state: 'unknown' }
    if (!change.isOver) {
      const reached = stagesOf(change).findLast(({ time }) => time <= Date.now())
      return { id, state: 'processing', stage: reached?.stage, network: network() }
    }
    const outcome = { id, stage: stagesOf(change).at(-1)?.stage, network: network() }
    if (!change.refusal) return { ...outcome, state: 'succeeded' }
    const rollback = change.before ? 'restored' : 'none'
    return { ...outcome, state: 'failed', error: { code: change.refusal }, rollback }
  }

  async function run({ id, op, args }: Message, progress: (stage: string) => void): Promise<unknown> {
    const given = (args ?? {}) as Message
    if (op === 'confirm') {
      isConfirmed = true
      return onChange()
    }
    if (!isConfirmed) throw new Refusal('not_confirmed')
    if (op === 'auth') {
      isProven = given.bindingCode === known.uniqueCode
      if (!isProven) throw new Refusal('auth_denied')
      return
    }
    if (op === 'info') return { ...aboutItself(), bindingCode: known.uniqueCode }
    if (known.isBound && !isProven) throw new Refusal('auth_denied')
    switch (op) {
      case 'net.status':
        return network()
      case 'op.result':
        return earlier(given.id)
      case 'wifi.scan':
        await pause(1.5 * surroundings.pace)
        return {
          networks: STREET.filter(({ isHidden }) => !isHidden).map(
            ({ ssid: name, rssi, band, security }) => ({ ssid: name, rssi, band, security }),
          ),
        }
      case 'wifi.connect': {
        const wifi = STREET.find(
          ({ ssid: name, isHidden = false }) => name === given.ssid && (!isHidden || given.hidden === true),
        )
        return join(String(id), String(given.ssid), judge(wifi, given), progress)
      }
      case 'wifi.reconnect':
        return join(String(id), state.savedSsid, state.savedSsid ? '' : 'wifi_not_found', progress)
      case 'wifi.disconnect':
      case 'wifi.forget':
        return leave(op === 'wifi.forget')
      default:
        throw new Refusal('unsupported')
    }
  }

  async function answer(request: Message, progress: (stage: string) => void): Promise<Message> {
    const { id } = request
    try {
      return { kind: 'result', id, ok: true, data: await run(request, progress) }
    } catch (error) {
      const { code, data } = error instanceof Refusal ? error : new Refusal('bad_args')
      return { kind: 'result', id, ok: false, error: { code }, data }
    }
  }

  function words(): Omit<DisplayScreen, 'isLinked'> {
    const joining = runningChange()
    const idNote = `Bluetooth ID ${bleId}`
    if (pairingCode && !isConfirmed) {
      return { title: 'Pairing code', main: pairingCode.replace(/^.../, '$& '), note: idNote }
    }
    if (joining) return { title: 'Connecting to', main: joining.ssid, note: idNote }
    if (known.isBound) return { title: 'Playing', main: known.uniqueCode, note: idNote }
    if (isOnline()) return { title: 'Online, not bound yet', main: known.uniqueCode, note: idNote }
    if (pairingCode) return { title: 'Paired', main: 'Choose a Wi-Fi', note: idNote }
    return { title: 'Set me up by Bluetooth', main: bleId, note: 'This is my Bluetooth ID' }
  }

  const unfinished = runningChange()
  if (unfinished) void follow(unfinished, () => {})

  return {
    id: known.id,
    name: `TARVO-${bleId}`,
    state,
    known,

    plainInfo: () => ({
      v: 1,
      protocols: [1],
      ...aboutItself(),
      versionName: '3.8.2',
      features: [OP_QUERY_FEATURE],
    }),

    /** A phone has connected. */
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
