import { nextId, now, type World } from '../core/world'
import { keptAds } from './kept'
import type { Ad } from './records'

/** An ad that shows what another one shows, and has not been published. */
export function copyAd(world: World, ad: Ad, changes: Partial<Ad>): Ad {
  const copy: Ad = {
    ...structuredClone(ad),
    id: nextId(world),
    copyOf: ad.id,
    requestId: '',
    status: 'draft',
    publishedAt: null,
    editVersion: 1,
    createdAt: now(world),
    updatedAt: now(world),
    ...changes,
  }
  world.state.ads.push(copy)
  return copy
}

/** What is made of the copy later belongs to its store, too, and is no newer version of the original. */
function contentIn(storeId: number, { contentData }: Ad): unknown {
  const content = { ...Object(contentData) } as { creation?: object }
  if (!content.creation) return contentData
  const lineage = { parentAdId: 0, revision: 1, ancestors: [] }
  return { ...content, storeId, creation: { ...content.creation, ...lineage, storeId } }
}

/** The work as a store's displays play it: that of another store as a copy, which is made once. */
export function adInStore(world: World, ad: Ad, storeId: number | null): Ad {
  if (!ad.storeId || !storeId || ad.storeId === storeId) return ad
  const known = keptAds(world.state).find((one) => one.copyOf === ad.id && one.storeId === storeId)
  if (known) return known
  const copy = copyAd(world, ad, { versionNo: 1, storeId, contentData: contentIn(storeId, ad) })
  return Object.assign(copy, { workId: copy.id })
}
