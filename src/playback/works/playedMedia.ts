import type { AdAsset } from '@/core/api/adRecord'
import { mediumPicture, optimizedImageUrl, type ImagePreset } from '@/core/media/imageUrl'
import type { Schedule } from '../schedule/schedule'

type Size = Exclude<ImagePreset, 'full'>
type PlayedAsset = AdAsset & { type: 'image' | 'video' }

/** The pictures and films of a task in the order in which they play. */
export function mediaOfSchedule({ ad }: Pick<Schedule, 'ad'>): PlayedAsset[] {
  return (ad?.assets ?? [])
    .filter((asset): asset is PlayedAsset => Boolean(asset.url) && /^(image|video)$/.test(asset.type))
    .sort((a, b) => (a.sortOrder ?? 0) - (b.sortOrder ?? 0))
}

/** The picture that stands for a task. */
export function scheduleCover(schedule: Pick<Schedule, 'ad'>, size: Size): string {
  return coverOfMedia(mediaOfSchedule(schedule), schedule.ad?.coverUrl, size)
}

/**
 * The first picture that can be had of what a task or a change plays. Its cover may show a work that has left it since,
 * and serves only where there is none.
 */
export function coverOfMedia(
  media: readonly Parameters<typeof mediumPicture>[0][],
  cover: string | undefined,
  size: Size,
): string {
  const pictures = media.map((medium) => mediumPicture(medium, size))
  return pictures.find(Boolean) ?? optimizedImageUrl(cover, size)
}
