import { phoneStorage } from '@/core/storage/phoneStorage'
import { createDisplay, type Display, type KnownDisplay } from './display'
import type { Surroundings, WifiMemory } from './wifi'

/** The displays that a phone in Mei's shop on Nathan Road receives, by their ids in the service, and how well. */
const NEARBY: Readonly<Record<number, number>> = {
  // Just out of its box.
  37: -46,
  // Mei's own, in this shop and in the other one.
  21: -58,
  22: -63,
  23: -66,
  24: -83,
  // On the neighbour's Wi-Fi, and nobody's yet.
  31: -71,
  // The mall's.
  501: -78,
}

const UNKNOWN_SIGNAL = -90
/** While it is online it is silent until the service asks it to listen. */
const SILENT = 22

export const surroundings: Surroundings = { pace: 1100, nextRefusal: '' }

const listeners = new Set<() => void>()
let displays: Display[] = []

async function askService(): Promise<KnownDisplay[]> {
  const answer = (await (await fetch('/service/displays')).json()) as { data: KnownDisplay[] }
  return answer.data
}

async function reportOnline(id: number, online: boolean): Promise<void> {
  await fetch('/service/displays', { method: 'POST', body: JSON.stringify({ id, online }) })
}

const memoryKey = (id: number | string) => `phone.display.${id}`
const readMemory = (id: number | string) => phoneStorage.read(memoryKey(id))

export const onDisplaysChange = (listener: () => void) => void listeners.add(listener)
const tellChange = () => listeners.forEach((listener) => listener())

export const signalOf = ({ id }: Display): number => NEARBY[id] ?? UNKNOWN_SIGNAL

export const displaysSeen = (): readonly Display[] => displays

export const isAdvertising = ({ id, known }: Display): boolean =>
  id !== SILENT || !known.isOnline || known.isAskedToListen

let search: Promise<readonly Display[]> | undefined

/** The displays as the service knows them now, each with its own memory. Whoever asks meanwhile gets the same ones. */
export function findDisplays(): Promise<readonly Display[]> {
  search ??= lookAround().finally(() => (search = undefined))
  return search
}

/** What a display had begun goes on when the page is loaded again. */
export function wakeDisplays(): void {
  if (Object.keys(NEARBY).some((id) => readMemory(id) !== null)) void findDisplays()
}

async function wake(known: KnownDisplay): Promise<Display> {
  const remembered = readMemory(known.id)
  const display = await createDisplay({
    known,
    memory: remembered === null ? undefined : (JSON.parse(remembered) as WifiMemory),
    surroundings,
    report: (online) => reportOnline(known.id, online),
    onChange: () => {
      if (displays.includes(display)) phoneStorage.write(memoryKey(known.id), JSON.stringify(display.memory))
      tellChange()
    },
  })
  return display
}

/** Unless a phone has changed it from another tab. */
const isAsRemembered = ({ id, memory, screen }: Display) =>
  screen().isLinked || JSON.stringify(memory) === readMemory(id)

async function lookAround(): Promise<readonly Display[]> {
  const all = (await askService()).filter(({ id }) => id in NEARBY)
  displays = await Promise.all(
    all.map((known) => {
      const display = displays.find(({ id }) => id === known.id)
      if (!display || !isAsRemembered(display)) return wake(known)
      Object.assign(display.known, known)
      return display
    }),
  )
  tellChange()
  return displays
}

/** What somebody put on Wi-Fi and did not bind is as good as new again. */
export async function resetDisplays(): Promise<void> {
  const setUp = displays.filter(({ known, memory }) => !known.isBound && memory.changes.length > 0)
  displays = []
  Object.keys(NEARBY).forEach((id) => phoneStorage.remove(memoryKey(id)))
  await Promise.all(setUp.map(({ id }) => reportOnline(id, false)))
}
