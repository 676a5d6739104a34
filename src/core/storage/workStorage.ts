import { isNativePlatform } from '@/core/platform/platform'
import { asRecord } from '@/core/records'
import { phoneDatabase } from './phoneDatabase'
import { visitStorage } from './phoneStorage'

/** How long unfinished work waits for the merchant. */
const KEPT_FOR = 7 * 86_400_000

const database = phoneDatabase('sovella-work', 'records')
/** All of it, so that a page finds its work at once. */
const records = new Map<string, string>()
const changed = new Set<string>()
let isWriting = false
let isRefused = false

async function writeChanged(): Promise<void> {
  if (isWriting) return
  isWriting = true
  while (changed.size) {
    const keys = [...changed]
    changed.clear()
    const values = keys.map((key) => {
      const text = records.get(key)
      return [key, text === undefined ? undefined : { text, keptAt: Date.now() }] as const
    })
    isRefused = await database.writeEach(new Map(values)).then(
      () => false,
      () => true,
    )
  }
  isWriting = false
}

function change(key: string): void {
  changed.add(key)
  void writeChanged()
}

const onPhone: typeof visitStorage = {
  read: (key) => records.get(key) ?? null,
  write(key, value) {
    records.set(key, value)
    change(key)
    return !isRefused
  },
  keys: (start) => [...records.keys()].filter((key) => key.startsWith(start)),
  remove(key) {
    if (records.delete(key)) change(key)
    return true
  },
}

/**
 * Where unfinished work is kept: in the phone's app for some days, as the phone closes an app whenever it likes; in a
 * browser as long as the tab, so that each window has its own.
 */
export const workStorage = () => (isNativePlatform() ? onPhone : visitStorage)

/** What follows this beginning in the names of the records that are kept. */
export function keptNames(start: string): string[] {
  return workStorage()
    .keys(start)
    .map((key) => key.slice(start.length))
}

/** Before any page looks for its work. What is too old goes. */
export async function loadWork(): Promise<void> {
  if (!isNativePlatform()) return
  const kept = await database.readAll().catch(() => new Map<string, unknown>())
  for (const [key, value] of kept) {
    const { text, keptAt } = asRecord(value)
    // Where the database was slow, the merchant may have begun anew.
    if (records.has(key) || changed.has(key)) continue
    if (typeof text === 'string' && Date.now() - Number(keptAt) <= KEPT_FOR) records.set(key, text)
    else change(key)
  }
}
