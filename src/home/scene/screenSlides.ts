import type { Ad, AdAsset } from '@/core/api/adRecord'
import { optimizedImageUrl, videoSnapshotUrl } from '@/core/media/imageUrl'
import type { Schedule } from '@/playback/schedule/schedule'
import type { PlayingReport } from '../playing/currentAd'

/** One medium of an ad as the screen in the drawn shop shows it. */
export interface ScreenSlide {
  key: string
  type: 'image' | 'video'
  src: string
  /** Of a video; empty where none can be had. */
  poster: string
  /** How long a picture stays. */
  seconds: number
}

const SECONDS = 10
const coverOf = (ad: Ad) => optimizedImageUrl(ad.coverUrl, 'thumb-lg')

/** What a task shows in turn; of a display that reports, only what it reported. */
export function screenSlides(schedule: Schedule, report: PlayingReport | null): ScreenSlide[] {
  const { ad, duration = 0 } = schedule
  if (!ad) return []
  const all = ad.assets ?? []
  const shown = report ? all.filter((asset) => asset === report.asset) : all
  const toSlide = (asset: AdAsset): ScreenSlide => {
    const isFilm = asset.type === 'video'
    return {
      key: `${asset.id || 'asset'}-${all.indexOf(asset)}`,
      type: isFilm ? 'video' : 'image',
      src: isFilm ? asset.url : optimizedImageUrl(asset.url, 'thumb-lg'),
      poster: isFilm ? videoSnapshotUrl(asset.url, { w: 720 }) || coverOf(ad) : '',
      seconds: [asset.duration, duration].find((seconds) => Number(seconds) > 0) ?? SECONDS,
    }
  }
  return shown
    .filter(({ type, url }) => url && (type === 'image' || type === 'video'))
    .sort((one, other) => (one.sortOrder ?? 0) - (other.sortOrder ?? 0))
    .map(toSlide)
}

export const slidePicture = (slide: ScreenSlide | undefined): string =>
  (slide?.type === 'video' ? slide.poster : slide?.src) ?? ''

/** What stands on the screen while nothing plays on it. */
export function stillPicture(ad: Ad, slides: readonly ScreenSlide[], report: PlayingReport | null): string {
  const first = slidePicture(slides[0])
  return report?.asset && slides.length ? first : coverOf(ad) || first
}
