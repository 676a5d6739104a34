import type { Ad } from '@/core/api/adRecord'
import { listAdVersions } from '@/core/api/ads'
import { within } from '@/core/async/within'
import { isFinished } from '../shownWork'

/** Of a work's versions, newest first: the newest one with media, where that was saved after all that are known. */
export function newerOf(versions: readonly Ad[], ...knownIds: readonly number[]): Ad | null {
  const end = versions.findIndex(({ id }) => knownIds.includes(id))
  const newer = end < 0 ? versions : versions.slice(0, end)
  return newer.find(isFinished) ?? null
}

/** Saving and publishing go on without an answer: the shop must not wait for a question. */
const PATIENCE = 5000

/**
 * The newer version that somebody has saved and that can be played, if there is one. `knownId` is another version that the
 * merchant has seen and does not mean.
 */
export async function findNewerWork(id: number, knownId = id): Promise<Ad | null> {
  const versions = await within(PATIENCE, listAdVersions(id)).catch(() => null)
  return versions && newerOf(versions.data.list, id, knownId)
}
