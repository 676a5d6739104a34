import { listTemplateBackdrops } from './api'
import { listCache } from './listCache'
import type { BackdropItem } from './rows'

const cache = listCache<BackdropItem>({ entries: 1 })

/** The pictures that an ad of this merchant can stand in front of. */
export function loadBackdrops(userId: number | undefined, force = false): Promise<BackdropItem[]> {
  return cache.load([userId ?? ''], () => listTemplateBackdrops({ silent: true }), force)
}

export const clearBackdropCache = cache.clear
