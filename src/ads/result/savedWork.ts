import type { MediaItem } from '@/core/media/mediaItem'
import { ratioOrientation } from '@/core/media/orientation'
import { t } from '@/core/messages/catalog'
import { joined } from '@/core/text/joined'
import type { Measures } from './useMeasures'

type SavedKind = 'image' | 'imageSet' | 'video' | 'mixed'

function savedKind(media: readonly MediaItem[]): SavedKind {
  const films = media.filter(({ type }) => type === 'video').length
  if (films) return films === media.length ? 'video' : 'mixed'
  return media.length > 1 ? 'imageSet' : 'image'
}

/** How a work lies, as its first medium was measured, else as its ratio says. */
export function workOrientation({ width, height }: Measures, ratio: string) {
  return ratioOrientation(width && height ? `${width}:${height}` : ratio)
}

/** The line below the name of a saved work: "Ad saved · Image · Portrait 1080 × 1920". */
export function savedFacts(media: readonly MediaItem[], measures: Measures, ratio: string): string {
  const { width, height, seconds } = measures
  const orientation = workOrientation(measures, ratio)
  const words = { portrait: 'creatorFlow.savedPortrait', landscape: 'creatorFlow.savedLandscape' } as const
  const kind = savedKind(media)
  const isFilm = kind === 'video' && media.length === 1 && Math.round(seconds) > 0
  return joined(
    t('creatorFlow.savedAd'),
    t(`creatorFlow.savedKind_${kind}`),
    [
      orientation && t(words[orientation]),
      // Width before height, in Arabic too.
      width && height && `\u2066${width} × ${height}\u2069`,
    ]
      .filter(Boolean)
      .join(' '),
    isFilm && t('creator.videoSeconds', { n: Math.round(seconds) }),
  )
}
