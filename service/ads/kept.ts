import type { Call } from '../core/answers'
import { own } from '../core/owner'
import type { State } from '../core/state'
import type { Ad } from './records'

/** What the service keeps as an ad and a merchant does not know as one. */
export const NOT_LISTED = ['character', 'task_copy']

/** All but what lies in the recycle bin, which only restoring can reach. */
export const keptAds = ({ ads }: State): Ad[] => ads.filter(({ deletedAt }) => !deletedAt)

export const ownAd = (c: Call, id: unknown = c.req.param('id')): Ad =>
  own(c, keptAds(c.get('world').state), id)

/** The newest version of each work. */
export function newestVersions(ads: readonly Ad[]): Ad[] {
  const newest = new Map<number, Ad>()
  for (const ad of ads) if (ad.versionNo > (newest.get(ad.workId)?.versionNo ?? 0)) newest.set(ad.workId, ad)
  return [...newest.values()]
}
