/*
 * Keeps two small records for the session: which cache items are chosen for clearing and what a
 * clearing freed. Stored values are not taken as they are; both readers rebuild them from the
 * known keys, in the order of CACHE_ITEM_KEYS.
 */
import { CACHE_ITEM_KEYS, type CacheItemKey } from '@/core/platform/appStorage'
import { asRecord, isRecord } from '@/core/records'
import { storedRecord } from '@/core/storage/storedRecord'

const selection = storedRecord<readonly CacheItemKey[]>({
  key: 'tarvo-cache-selection-v1',
  storage: 'session',
  // An empty list stays an empty choice; only null falls back to everything.
  read: (value) => (Array.isArray(value) ? CACHE_ITEM_KEYS.filter((key) => value.includes(key)) : null),
})

/** What the merchant chose to clear; everything at first. */
export const readCacheSelection = () => selection.read() ?? CACHE_ITEM_KEYS
export const saveCacheSelection = selection.write

/** What the last complete clearing freed. */
export interface CacheClearReceipt {
  at: string
  items: readonly { key: CacheItemKey; freedBytes: number }[]
}

const receipt = storedRecord<CacheClearReceipt>({
  key: 'tarvo-cache-receipt-v1',
  storage: 'session',
  read(value) {
    if (!isRecord(value) || !Array.isArray(value.items)) return null
    const given = value.items.map(asRecord)
    // Of two entries with one key the first counts; a key without an entry is left out, and a size
    // that is no number becomes 0.
    const items = CACHE_ITEM_KEYS.flatMap((key) => {
      const item = given.find((entry) => entry.key === key)
      return item ? [{ key, freedBytes: Number(item.freedBytes) || 0 }] : []
    })
    return { at: String(value.at ?? ''), items }
  },
})
export const readCacheReceipt = receipt.read
export const saveCacheReceipt = receipt.write
