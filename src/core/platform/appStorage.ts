import { registerPlugin } from '@capacitor/core'
import { within } from '@/core/async/within'
import { asRecord } from '@/core/records'
import { isNativePlatform } from './platform'

/** What can be cleared, as it is fetched or made again: what the web view loaded, and what picking media left. */
export const CACHE_ITEM_KEYS = ['webCache', 'tempFiles'] as const
export type CacheItemKey = (typeof CACHE_ITEM_KEYS)[number]

export interface CacheInfo {
  items: Record<CacheItemKey, number>
  /** The app's own data, which clearing keeps. */
  appDataBytes: number
  /** Free on the whole phone. */
  freeBytes: number
}

export interface CacheClearResult {
  key: CacheItemKey
  ok: boolean
  freedBytes: number
  remainingBytes: number
}

interface StoragePlugin {
  getCacheInfo: () => Promise<unknown>
  clearCache: (options: { items: readonly CacheItemKey[] }) => Promise<unknown>
}

/** Only the phone's app can measure its cache; a browser keeps that to itself. */
export const cacheManagementAvailable = isNativePlatform

/** Clearing locks its page, which a silent plugin must not do for good. */
const ANSWERS_WITHIN = 60_000

let plugin: StoragePlugin | undefined

// Not async: a promise would take the plugin for another promise.
export function loadStoragePlugin(): StoragePlugin {
  if (!isNativePlatform()) throw new Error('native only')
  return (plugin ??= registerPlugin<StoragePlugin>('TarvoStorage'))
}

const isByteCount = (value: unknown): value is number => Number.isFinite(value) && Number(value) >= 0

export async function readCacheInfo(): Promise<CacheInfo> {
  const { webCache, tempFiles, appData, free } = asRecord(
    await within(ANSWERS_WITHIN, loadStoragePlugin().getCacheInfo()),
  )
  if (!isByteCount(webCache) || !isByteCount(tempFiles) || !isByteCount(appData) || !isByteCount(free)) {
    throw new Error('invalid cache info')
  }
  return { items: { webCache, tempFiles }, appDataBytes: appData, freeBytes: free }
}

/** One result for each key, in the order asked. What the phone does not answer for counts as not cleared. */
export async function clearCacheItems(keys: readonly CacheItemKey[]): Promise<CacheClearResult[]> {
  const { results } = asRecord(await within(ANSWERS_WITHIN, loadStoragePlugin().clearCache({ items: keys })))
  if (!Array.isArray(results)) throw new Error('invalid clear result')
  const answers = results.map(asRecord)
  return keys.map((key) => {
    const { ok, freedBytes, remainingBytes } = answers.find((answer) => answer.key === key) ?? {}
    return isByteCount(freedBytes) && isByteCount(remainingBytes)
      ? { key, ok: Boolean(ok), freedBytes, remainingBytes }
      : { key, ok: false, freedBytes: 0, remainingBytes: 0 }
  })
}
