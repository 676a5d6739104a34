import { STREET, type StreetWifi } from './street'

const STAGES = ['sent', 'router', 'internet', 'cloud'] as const
/** How many of the stages are reached before a refusal; one before any other. */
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
  wayBack?: StreetWifi['wayBack']
  isOver: boolean
}

/** What a display remembers when it is switched off. */
export interface WifiMemory {
  /** The network it is on; empty without one. */
  ssid: string
  savedSsid: string
  autoReconnect: boolean
  /** The newest first. */
  changes: WifiChange[]
}

/** How the displays' surroundings behave. */
export interface Surroundings {
  pace: number
  /** The next attempt to join a network ends with this refusal. */
  nextRefusal: string
}

interface WifiOptions {
  memory: WifiMemory
  surroundings: Surroundings
  /** Whether the online service hears from the display. */
  isHeard: () => boolean
  report: (isOnline: boolean) => Promise<void>
  onChange: () => void
}

/** The network to join, as the phone names it. */
interface WifiChoice {
  ssid: string
  security: string
  password?: string
  hidden?: true
}

/** What a display answers in place of a result. */
export class Refusal extends Error {
  constructor(
    readonly code: string,
    readonly data?: object,
  ) {
    super(code)
  }
}

const until = (time: number) => new Promise((done) => setTimeout(done, Math.max(0, time - Date.now())))
const pause = (time: number) => until(Date.now() + time)

const stagesOf = ({ refusal, startedAt, pace }: WifiChange) =>
  STAGES.slice(0, refusal ? (REACHED[refusal] ?? 1) : undefined).map((stage, index) => ({
    stage,
    time: startedAt + (index + 0.5) * pace,
  }))
const endOf = (change: WifiChange) => change.startedAt + (stagesOf(change).length + 0.5) * change.pace

/** What became of the network before. A display that is still on its way back does not say. */
function rollbackOf({ before, wayBack }: WifiChange) {
  if (!before) return 'none'
  if (wayBack === 'takes long') return undefined
  return wayBack === 'fails' ? 'not_restored' : 'restored'
}

/** What a password looks like for each kind of lock; an open network has none. */
const PASSWORDS: Readonly<Record<string, RegExp>> = {
  OPEN: /^$/,
  WPA2: /^(.{8,63}|[\dA-Fa-f]{64})$/s,
  WPA3: /^.{1,63}$/s,
}

function readChoice(given: Record<string, unknown>): WifiChoice {
  const { ssid, security, password = '', hidden = true } = given
  const bytes = new TextEncoder().encode(String(ssid)).length
  const isRight =
    typeof ssid === 'string' &&
    bytes >= 1 &&
    bytes <= 32 &&
    typeof password === 'string' &&
    PASSWORDS[String(security)]?.test(password) &&
    hidden === true
  if (!isRight) throw new Refusal('bad_args')
  return given as unknown as WifiChoice
}

function judge({ ssid, security, password, hidden }: WifiChoice): string {
  const isMeant = (wifi: StreetWifi) => wifi.ssid === ssid && (!wifi.isHidden || hidden === true)
  const wifi = STREET.find(isMeant)
  if (!wifi) return 'wifi_not_found'
  const mayJoin = wifi.security === 'OPEN' || (security !== 'OPEN' && wifi.password === password)
  return mayJoin ? (wifi.problem ?? '') : 'wifi_auth_failed'
}

/** The part of a display that joins networks and leaves them. */
export function createWifi({ memory, surroundings, isHeard, report, onChange }: WifiOptions) {
  const running = () => memory.changes.find(({ isOver }) => !isOver)
  const isOnline = () => memory.ssid !== '' && isHeard()

  function status() {
    const isJoined = memory.ssid !== '' && !running()
    const [last] = memory.changes
    const leadsNowhere = last?.refusal === 'no_internet' && last.ssid === memory.ssid
    return {
      wifiState: running() ? 'CONNECTING' : isJoined ? 'CONNECTED' : 'DISCONNECTED',
      internetReachable: isJoined && !leadsNowhere,
      cloudConnected: isJoined && isHeard(),
      autoReconnect: memory.autoReconnect,
      ssid: isJoined ? memory.ssid : undefined,
      savedSsid: memory.savedSsid || undefined,
      ip: isJoined ? '192.168.8.137' : undefined,
      ethernetConnected: false,
    }
  }

  /** It goes on trying, and gets through after a while. */
  async function reachService(time: number): Promise<void> {
    await pause(time)
    if (memory.ssid !== '') await report(true)
    onChange()
  }

  async function goBack(ssid: string, time: number): Promise<void> {
    await pause(time)
    if (running() || memory.ssid || memory.savedSsid !== ssid) return
    memory.ssid = ssid
    await report(true)
    onChange()
  }

  async function follow(change: WifiChange, onStage: (stage: string) => void = () => {}): Promise<void> {
    for (const { stage, time } of stagesOf(change)) {
      await until(time)
      onStage(stage)
    }
    await until(endOf(change))
    const { ssid, refusal, before, pace, wayBack } = change
    // Without an older network to go back to, it stays on one that leads nowhere.
    const isStuck = before === '' && (refusal === 'no_internet' || refusal === 'cloud_unreachable')
    memory.ssid = refusal === '' || isStuck ? ssid : wayBack ? '' : before
    if (memory.ssid !== '') Object.assign(memory, { savedSsid: memory.ssid, autoReconnect: true })
    if (memory.ssid !== '' && !isStuck) await report(true)
    if (memory.ssid === '' && before) await report(false)
    change.isOver = true
    onChange()
    if (memory.ssid === '' && wayBack === 'takes long') void goBack(before, 4 * pace)
    if (refusal === 'cloud_unreachable' && isStuck) void reachService(8 * pace)
  }

  async function change(id: string, ssid: string, refusal: string, onStage: (stage: string) => void) {
    let own = memory.changes.find((other) => other.id === id)
    if (!own) {
      if (running()) throw new Refusal('busy')
      const before = isOnline() ? memory.ssid : ''
      const { pace, nextRefusal } = surroundings
      const wayBack = STREET.find((wifi) => wifi.ssid === ssid)?.wayBack
      own = {
        id,
        ssid,
        startedAt: Date.now(),
        pace,
        before,
        wayBack,
        refusal: nextRefusal || refusal,
        isOver: false,
      }
      surroundings.nextRefusal = ''
      memory.changes = [own, ...memory.changes].slice(0, 8)
      onChange()
      await follow(own, onStage)
    }
    if (own.refusal) throw new Refusal(own.refusal, { ...status(), rollback: rollbackOf(own) })
    return status()
  }

  // It was switched off, or its page loaded again, while it joined a network.
  const unfinished = running()
  if (unfinished) void follow(unfinished)

  return {
    status,
    isOnline,
    joining: () => running()?.ssid,

    async scan() {
      await pause(Math.min(1.5 * surroundings.pace, 2000))
      const audible = STREET.filter(({ isHidden }) => !isHidden)
      return audible.map(({ ssid, rssi, band, security }) => ({ ssid, rssi, band, security }))
    },

    async join(id: string, given: Record<string, unknown>, onStage: (stage: string) => void) {
      const choice = readChoice(given)
      return change(id, choice.ssid, judge(choice), onStage)
    },

    rejoin: (id: string, onStage: (stage: string) => void) =>
      change(id, memory.savedSsid, memory.savedSsid ? '' : 'wifi_not_found', onStage),

    async leave(isForgotten: boolean) {
      await pause(surroundings.pace)
      Object.assign(memory, { ssid: '', autoReconnect: false }, isForgotten && { savedSsid: '' })
      await report(false)
      onChange()
      return status()
    },

    /** How an earlier attempt went. */
    outcome(id: unknown) {
      const own = memory.changes.find((other) => other.id === id)
      if (!own) return { id, state: 'unknown' }
      const stage = stagesOf(own).findLast(({ time }) => time <= Date.now())?.stage
      const known = { id, stage, network: status() }
      if (!own.isOver) return { ...known, state: 'processing' }
      if (!own.refusal) return { ...known, state: 'succeeded' }
      return { ...known, state: 'failed', error: { code: own.refusal }, rollback: rollbackOf(own) }
    },
  }
}
