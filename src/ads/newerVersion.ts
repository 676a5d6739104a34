import type { Ad } from '@/core/api/adRecord'
import { listAdVersions } from '@/core/api/ads'
import { readPageState, writePageState } from '@/core/navigation/pageState'
import { isFinished } from './shownWork'

const KEY = 'adVersions'

export interface NewerVersions {
  /**
   * The newest finished version, where one was saved since the merchant opened this page; 0 for none. Whoever comes back
   * from replacing the artwork, or from an earlier version that is used again, must not go on with what was replaced.
   */
  savedId: number
  /** The newest version of all, where that is not finished. */
  draft: Ad | null
}

export async function newerVersions(work: Ad): Promise<NewerVersions> {
  const { id, versionNo = Infinity, versionCount = 0 } = work
  const seen = readPageState<{ count: number }>(KEY, id)
  if (!seen) writePageState(KEY, id, { count: versionCount })
  const isSaved = seen !== null && versionCount > seen.count
  if (!isSaved && versionNo >= versionCount) return { savedId: 0, draft: null }

  const answer = await listAdVersions(id).catch((error: unknown) => {
    if (isSaved) throw error
    return null
  })
  const { list, latestId = 0 } = answer?.data ?? { list: [] }
  const [newest] = list
  const savedId = list.find(isFinished)?.id ?? latestId
  return {
    savedId: isSaved && savedId !== id ? savedId : 0,
    draft: newest && newest.id !== id && !isFinished(newest) ? newest : null,
  }
}
