import type { LocationQuery } from 'vue-router'
import { assetPlace, type AssetPlace } from '@/playback/works/positions'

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

export function placeOfQuery({ replace, position }: LocationQuery, assets: number): Place {
  const usual = usualPlace(replace === '1', assets)
  const isInteger = typeof position === 'string' && /^\d+$/.test(position)
  return usual.isReplacing && isInteger && Number(position) < assets
    ? { ...usual, position: assetPlace(Number(position)) }
    : usual
}
