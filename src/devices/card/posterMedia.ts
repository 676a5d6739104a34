/*
 * Turns an ad into the pictures for a card's poster. The media that mediaOfSchedule gives go
 * first, then the ad's playable content, then the bare cover, so an existing ad yields at least
 * one entry.
 */
import type { Ad } from '@/core/api/adRecord'
import { mediumPicture } from '@/core/media/imageUrl'
import { playableMedia } from '@/playback/works/playableMedia'
import { mediaOfSchedule } from '@/playback/works/playedMedia'

export interface PosterMedium {
  type: 'image' | 'video'
  /** Empty when there is no picture of it. */
  thumbnail: string
}

/** What a display shows of an ad, one picture each. */
export function posterMedia(ad: Ad | undefined): PosterMedium[] {
  if (!ad) return []
  const cover = ad.coverUrl ?? ''
  const assets = mediaOfSchedule({ ad })
  const media = assets.length ? assets : contentMedia(ad)
  if (!media.length) return [{ type: 'image', thumbnail: cover }]
  // The cover also stands in for a single medium without a picture.
  return media.map(({ type, url }) => ({
    type,
    thumbnail: mediumPicture({ type, url }, 'thumb-lg') || cover,
  }))
}

/**
 * Puts images before videos, whatever their order in the ad.
 */
function contentMedia(ad: Ad) {
  const { images, videos } = playableMedia(ad) ?? { images: [], videos: [] }
  return [
    ...images.map((url) => ({ type: 'image' as const, url })),
    ...videos.map(({ url }) => ({ type: 'video' as const, url })),
  ]
}
