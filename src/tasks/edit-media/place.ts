import type { LocationQuery } from 'vue-router'
import { assetPlace, type AssetPlace } from '@/playback/works/positions'
import type { PlannedAsset } from '../impact/plans'

/** Where the new work goes in what a task plays. */
export interface Place {
  position: AssetPlace
  /** It takes the place of the asset there, instead of the gap before it. */
  isReplacing: boolean
}

/** Until the merchant chooses: the first asset leaves, or the work comes last. */
export function usualPlace(isReplacing: boolean, assets: number): Place {
  const canReplace = isReplacing && assets > 0
  return { position: assetPlace(canReplace ? 0 : assets), isReplacing: canReplace }
}

/** In the place of this asset, wherever it stands by now. Once it is gone, none leaves until the merchant chooses. */
export function placeOfAsset(id: number, assets: readonly PlannedAsset[]): Place {
  if (!assets.length) return usualPlace(false, 0)
  return { position: assetPlace(assets.findIndex((asset) => asset.id === id)), isReplacing: true }
}

/** Who comes with a corrected ad means its earlier version, and says which that is where the task plays others too. */
export function placeOfQuery(
  { replace, assetId, adId }: LocationQuery,
  assets: readonly PlannedAsset[],
  isOneAd: boolean,
): Place {
  const isOpen = assetId !== undefined || (adId !== undefined && !isOneAd)
  return replace === '1' && isOpen
    ? placeOfAsset(Number(assetId), assets)
    : usualPlace(replace === '1', assets.length)
}
