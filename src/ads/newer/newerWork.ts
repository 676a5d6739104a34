import type { Ad } from '@/core/api/adRecord'
import { listAdVersions } from '@/core/api/ads'
import { errorCode } from '@/core/http/errors'
import { isFinished } from '../shownWork'

/** Of a work's versions, newest first: the newest one with media, where that was saved after all that are known. */
export function newerOf(versions: readonly Ad[], ...knownIds: readonly number[]): Ad | null {
  const end = versions.findIndex(({ id }) => knownIds.includes(id))
  const newer = end < 0 ? versions : versions.slice(0, end)
  return newer.find(isFinished) ?? null
}

/**
 * Whether somebody has saved a newer version that can be played; null also for a work that is gone. `knownId` is another
 * version that the merchant has seen and does not mean.
 */
export async function findNewerWork(id: number, knownId = id): Promise<Ad | null> {
  try {
    return newerOf((await listAdVersions(id)).data.list, id, knownId)
  } catch (error) {
    if (errorCode(error) === 404) return null
    throw error
  }
}
