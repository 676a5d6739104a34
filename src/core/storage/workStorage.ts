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
/** What the phone has refused to write or to remove: it is asked again with the next change. */
const refused = new Set<string>()
let isWriting = false

async function writeChanged(): Promise<void> {
  if (isWriting) return
  isWriting = true
  for (const key of refused) changed.add(key)
  // Each by itself, as a drawing may be too large where a word has room. What changes meanwhile comes last.
  for (const key of changed) {
    changed.delete(key)
    const text = records.get(key)
    const written =
      text === undefined ? database.remove(key) : database.write(key, { text, keptAt: Date.now() })
    await written.then(
      () => refused.delete(key),
      () => refused.add(key),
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
    return !refused.has(key)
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
