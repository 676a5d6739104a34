import { assetPlace, type AssetPlace } from '@/playback/works/positions'
import type { InsertPlan, PlannedAsset } from './plans'

/** Assets that follow each other. */
export interface AssetRun {
  position: AssetPlace
  length: number
}

/**
 * What leaves when the asset at this place is replaced. A film that plays three times stands there three times, and goes
 * as a whole from the chosen place on. Given the groups, so does an ad of several pictures, whichever of them was chosen.
 */
export function replaceRun(
  { assets }: Pick<InsertPlan, 'assets'>,
  place: AssetPlace,
  groupOf: (assetId: number) => string | undefined = () => undefined,
): AssetRun {
  const chosen = assets[place]
  const group = chosen && groupOf(chosen.id)
  function goesAlong(asset?: PlannedAsset): boolean {
    if (!asset || !chosen) return false
    return group ? groupOf(asset.id) === group : chosen.type === 'video' && isSameFilm(asset, chosen)
  }

  let first: number = place
  let next = place + 1
  while (group && goesAlong(assets[first - 1])) first--
  while (goesAlong(assets[next])) next++
  return { position: assetPlace(first), length: next - first }
}

/** How the pictures of a run stay, and how often its film plays; nothing for what it has none of. */
export function ruleOfRun({ assets }: Pick<InsertPlan, 'assets'>, { position, length }: AssetRun) {
  const run = assets.slice(position, position + length)
  const film = run.find(({ type }) => type === 'video')
  return {
    seconds: run.find(({ type }) => type !== 'video')?.duration,
    plays: run.filter((asset) => film && isSameFilm(asset, film)).length,
  }
}

const isSameFilm = (a: PlannedAsset, b: PlannedAsset) => a.type === b.type && a.url === b.url
