import { phoneStorage } from '@/core/storage/phoneStorage'
import { createDisplay, type Display, type KnownDisplay } from './display'
import type { Surroundings, WifiMemory } from './wifi'

/** The displays that a phone in Mei's shop on Nathan Road receives, by their ids in the service, and how well. */
const NEARBY: Readonly<Record<number, number>> = {
  // Just out of its box.
  37: -46,
  // Mei's own, in this shop and in the other one.
  21: -58,
  24: -83,
  // On the neighbour's Wi-Fi, and nobody's yet.
  31: -71,
  // The mall's.
  501: -78,
}

const MEMORY = 'phone.displays'
const UNKNOWN_SIGNAL = -90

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

const readMemory = () => JSON.parse(phoneStorage.read(MEMORY) ?? '{}') as Partial<Record<number, WifiMemory>>

function changed(): void {
  const memories = Object.fromEntries(displays.map(({ id, memory }) => [id, memory]))
  phoneStorage.write(MEMORY, JSON.stringify(memories))
  listeners.forEach((listener) => listener())
}

export const onDisplaysChange = (listener: () => void) => void listeners.add(listener)

export const signalOf = ({ id }: Display): number => NEARBY[id] ?? UNKNOWN_SIGNAL

export const displaysSeen = (): readonly Display[] => displays

let search: Promise<readonly Display[]> | undefined

/** The displays as the service knows them now, each with its own memory. Whoever asks meanwhile gets the same ones. */
export function findDisplays(): Promise<readonly Display[]> {
  search ??= lookAround().finally(() => (search = undefined))
  return search
}

/** What a display had begun goes on when the page is loaded again. */
export function wakeDisplays(): void {
  if (phoneStorage.read(MEMORY) !== null) void findDisplays()
}

async function lookAround(): Promise<readonly Display[]> {
  const all = (await askService()).filter(({ id }) => id in NEARBY)
  const memory = readMemory()
  displays = await Promise.all(
    all.map(async (known) => {
      const display = displays.find(({ id }) => id === known.id)
      if (!display) {
        return createDisplay({
          known,
          memory: memory[known.id],
          surroundings,
          report: (online) => reportOnline(known.id, online),
          onChange: changed,
        })
      }
      Object.assign(display.known, known)
      return display
    }),
  )
  changed()
  return displays
}

/** What somebody put on Wi-Fi and did not bind is as good as new again. */
export async function resetDisplays(): Promise<void> {
  const setUp = displays.filter(({ known, memory }) => !known.isBound && memory.changes.length > 0)
  displays = []
  phoneStorage.remove(MEMORY)
  await Promise.all(setUp.map(({ id }) => reportOnline(id, false)))
}
