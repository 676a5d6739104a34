/*
 * Sums the bytes of the known cache items; no info, or an item without a size, counts as 0.
 */
import { CACHE_ITEM_KEYS, type CacheInfo } from '@/core/platform/appStorage'

export function cacheTotal(info: CacheInfo | null): number {
  return CACHE_ITEM_KEYS.reduce((total, key) => total + (info?.items[key] ?? 0), 0)
}
