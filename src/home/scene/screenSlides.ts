import type { AdAsset } from '@/core/api/adRecord'
import { optimizedImageUrl, videoSnapshotUrl } from '@/core/media/imageUrl'
import type { Schedule } from '@/playback/schedule/schedule'
import { mediaOfSchedule, scheduleCover } from '@/playback/works/playedMedia'
import type { PlayingReport } from '../playing/currentAd'

/** One medium of an ad as the screen in the drawn shop shows it. */
export interface ScreenSlide {
  key: string
  assetId: number
  type: 'image' | 'video'
  src: string
  /** Of a video; empty where none can be had. */
  poster: string
  /** How long a picture stays. */
  seconds: number
}

const SECONDS = 10

/** What a task shows in turn; of a display that reports, only what it reported. */
export function screenSlides(schedule: Schedule, report: PlayingReport | null): ScreenSlide[] {
  const { ad, duration = 0 } = schedule
  const media = mediaOfSchedule(schedule)
  const shown = report ? media.filter((asset) => asset === report.asset) : media
  const toSlide = (asset: AdAsset): ScreenSlide => {
    const isFilm = asset.type === 'video'
    return {
      key: `${asset.id || 'asset'}-${ad?.assets?.indexOf(asset)}`,
      assetId: asset.id,
      type: isFilm ? 'video' : 'image',
      src: isFilm ? asset.url : optimizedImageUrl(asset.url, 'thumb-lg'),
      poster: isFilm
        ? videoSnapshotUrl(asset.url, { w: 720 }) || optimizedImageUrl(ad?.coverUrl, 'thumb-lg')
        : '',
      seconds: [asset.duration, duration].find((seconds) => Number(seconds) > 0) ?? SECONDS,
    }
  }
  return shown.map(toSlide)
}

export const slidePicture = (slide: ScreenSlide | undefined): string =>
  (slide?.type === 'video' ? slide.poster : slide?.src) ?? ''

/** What stands on the screen while nothing plays on it. */
export function stillPicture(schedule: Schedule, slides: readonly ScreenSlide[]): string {
  return slidePicture(slides[0]) || scheduleCover(schedule, 'thumb-lg')
}
