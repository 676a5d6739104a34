import type { Ad } from '@/core/api/adRecord'
import { videoSnapshotUrl } from '@/core/media/imageUrl'
import { playableMedia } from '@/playback/works/playableMedia'

export interface PosterMedium {
  type: 'image' | 'video'
  /** Empty when there is no picture of it. */
  thumbnail: string
}

/** What a display shows of an ad, one picture each. */
export function posterMedia(ad: Ad | undefined): PosterMedium[] {
  if (!ad) return []
  const cover = ad.coverUrl ?? ''
  const { images, videos } = playableMedia(ad) ?? { images: [], videos: [] }
  const media = [
    ...images.map((thumbnail): PosterMedium => ({ type: 'image', thumbnail })),
    ...videos.map(({ url }): PosterMedium => ({
      type: 'video',
      thumbnail: cover || videoSnapshotUrl(url, { w: 480 }),
    })),
  ]
  return media.length ? media : [{ type: 'image', thumbnail: cover }]
}
