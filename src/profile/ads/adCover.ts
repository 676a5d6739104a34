import type { Ad } from '@/core/api/adRecord'
import { type Orientation, ratioShape } from '@/core/media/orientation'

export type CoverOrientation = Orientation | 'square'

export const ORIENTATION_ASPECT = {
  portrait: '9 / 16',
  landscape: '16 / 9',
  square: '1 / 1',
} as const satisfies Record<CoverOrientation, string>

/** The picture that stands for an ad, or an empty text. */
export function adCover({ coverUrl, assets }: Ad): string {
  return coverUrl || (assets?.find(({ type }) => type === 'image')?.url ?? '')
}

/** How an ad hangs in the gallery: as its picture really is, once that has been seen. */
export function coverOrientation(ad: Ad, seenRatio?: number): CoverOrientation {
  const ratio = seenRatio ?? ratioShape(ad.aspectRatio)
  if (ratio >= 1.2) return 'landscape'
  return ratio > 0.85 ? 'square' : 'portrait'
}

/** "1:15"; empty for an ad without a film, and for one that does not say how long it is. */
export function filmLength({ assets }: Ad): string {
  const seconds = Math.round(assets?.find(({ type }) => type === 'video')?.duration ?? 0)
  return seconds > 0 ? `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}` : ''
}
