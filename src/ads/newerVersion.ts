import type { Ad } from '@/core/api/adRecord'
import { listAdVersions } from '@/core/api/ads'
import { readPageState, writePageState } from '@/core/navigation/pageState'

const KEY = 'adVersions'

/**
 * The newest version, where one was saved since the merchant opened this page; 0 for none. Whoever comes back from
 * replacing the artwork, or from an earlier version that is used again, must not go on with what was replaced.
 */
export async function newerVersion({ id, versionCount = 0 }: Ad): Promise<number> {
  const seen = readPageState<{ count: number }>(KEY, id)
  if (!seen) writePageState(KEY, id, { count: versionCount })
  if (!seen || versionCount <= seen.count) return 0
  const { latestId = 0 } = (await listAdVersions(id)).data
  return latestId === id ? 0 : latestId
}
