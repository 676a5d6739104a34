import type { AssetPlace } from '@/playback/works/positions'
import type { InsertPlan } from './plans'

/**
 * How many assets leave when the one at this place is replaced: a film that plays three times stands there three
 * times, and goes as a whole from the chosen place on.
 */
export function replaceRunLength({ assets }: Pick<InsertPlan, 'assets'>, position: AssetPlace): number {
  const chosen = assets[position]
  if (chosen?.type !== 'video') return 1
  const rest = assets.slice(position)
  const next = rest.findIndex(({ type, url }) => type !== 'video' || url !== chosen.url)
  return next < 0 ? rest.length : next
}
