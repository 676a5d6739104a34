import type { Ad } from '@/core/api/adRecord'
import { listAds, listAdVersions, type AdQuery } from '@/core/api/ads'
import { inGroups } from '@/core/async/inGroups'
import type { ApiRequestOptions } from '@/core/http/client'
import { needsMediaResolve, playableMedia } from '@/playback/works/playableMedia'

/** A work as it is shown and offered: its newest version that has something to show. */
export type ShownWork = Ad & {
  /** A newer version that is not finished, or that failed. */
  draft?: Ad
}

export function isFinished(version: Ad): boolean {
  return playableMedia(version) !== null || needsMediaResolve(version)
}

/** The merchant's works. The service lists the newest version of each, which may have nothing to show yet. */
export async function listShownWorks(query: AdQuery, options?: ApiRequestOptions) {
  const answer = await listAds(query, options)
  const { list } = answer.data
  const shown = await inGroups(list, shownVersion)
  return {
    ...answer,
    data: {
      ...answer.data,
      list: shown.flatMap((result) => (result.status === 'fulfilled' ? result.value : [])),
    },
  }
}

async function shownVersion(newest: Ad): Promise<ShownWork> {
  if (isFinished(newest) || !((newest.versionCount ?? 0) > 1)) return newest
  // Whoever has no answer sees the newest one.
  const answer = await listAdVersions(newest.id).catch(() => null)
  const finished = answer?.data.list.find(isFinished)
  if (!finished) return newest
  // The newest one tells of the tasks of all versions.
  const { playback, schedules } = newest
  return { ...finished, playback, schedules, draft: newest }
}
