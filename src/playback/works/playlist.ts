import type { Ad } from '@/core/api/adRecord'
import { mediumPicture } from '@/core/media/imageUrl'
import { t } from '@/core/messages/catalog'
import { taskItemTitle, type TaskItem } from '../delivery/taskItem'
import type { Schedule } from '../schedule/schedule'
import { playableMedia } from './playableMedia'
import { mediaOfSchedule } from './playedMedia'
import type { PlaylistPlace } from './positions'
import { workName } from './workFace'

/** The most works in one task. */
export const MAX_TASK_ITEMS = 12

/** One entry of the playlist player. */
export type PlaylistItem = {
  /** Unique within one playlist. */
  key: string
  title: string
  src: string
  thumb: string
} & ({ mediaType: 'image'; durationSeconds: number } | { mediaType: 'video'; repeat: number })

/** One medium of a task that is held for review. */
export interface ReviewItem {
  type: 'image' | 'video'
  url: string
  imageSeconds?: number
  videoPlays?: number
}

interface Medium {
  type: 'image' | 'video'
  url: string
  /** For a film of which no still can be had. */
  cover?: string
  seconds?: number
  plays?: number
}

function playlistItem(
  key: string,
  title: string,
  { type, url, cover = '', seconds, plays }: Medium,
): PlaylistItem {
  return type === 'video'
    ? {
        key,
        title,
        mediaType: 'video',
        src: url,
        thumb: mediumPicture({ type, url }, 'thumb-sm') || cover,
        repeat: Math.max(1, plays ?? 1),
      }
    : { key, title, mediaType: 'image', src: url, thumb: url, durationSeconds: clampImageSeconds(seconds) }
}

type ByWork = Readonly<Partial<Record<number, number>>>

/** Seconds and plays stand by work id and hold for all media of the work. */
export function playlistFromWorks(
  works: readonly Ad[],
  secondsOf: ByWork,
  playsOf: ByWork = {},
): PlaylistItem[] {
  return works.flatMap((work) => {
    const { id, coverUrl: cover } = work
    const name = workName(work)
    const { images, videos } = playableMedia(work) ?? { images: [], videos: [] }
    const seconds = secondsOf[id]
    const plays = playsOf[id]
    return [
      ...images.map((url, at) => playlistItem(`${id}-i${at}`, name, { type: 'image', url, seconds })),
      ...videos.map(({ url }, at) =>
        playlistItem(`${id}-v${at}`, name, { type: 'video', url, cover, plays }),
      ),
    ]
  })
}

/** Where a playlist of works begins to play one of them. */
export function placeOfWork(playlist: readonly PlaylistItem[], { id }: Pick<Ad, 'id'>): PlaylistPlace {
  const index = playlist.findIndex(({ key }) => key.startsWith(`${id}-`))
  return Math.max(0, index) as PlaylistPlace
}

/** A task as its display plays it. Everything in it is called like its ad. */
export function playlistFromSchedule(schedule: Pick<Schedule, 'id' | 'ad' | 'duration'>): PlaylistItem[] {
  const { id, ad, duration: usual } = schedule
  const title = ad ? workName(ad) : t('dev.unnamedAd')
  const cover = ad?.coverUrl
  const media = mediaOfSchedule(schedule)
  if (!media.length) {
    return cover ? [playlistItem(`${id}-cover`, title, { type: 'image', url: cover, seconds: usual })] : []
  }
  return media.map(({ id: assetId, type, url, duration }) => {
    const key = `${id}-${assetId}`
    return type === 'video'
      ? playlistItem(key, title, { type: 'video', url, cover })
      : playlistItem(key, title, { type: 'image', url, seconds: duration || usual })
  })
}

export function playlistFromTaskItems(items: readonly TaskItem[]): PlaylistItem[] {
  return items.map((item) => {
    const { index, assetIds, duration: seconds } = item
    return playlistItem(`${index}-${assetIds[0]}`, taskItemTitle(item), { ...item, seconds })
  })
}

/** The position counts from 0. */
export function reviewItemTitle({ type }: ReviewItem, position: number): string {
  return t(type === 'video' ? 'td.itemVideo' : 'td.itemImage', { n: position + 1 })
}

export function playlistFromReviewItems(items: readonly ReviewItem[]): PlaylistItem[] {
  return items.map((item, position) => {
    const { type, url, imageSeconds: seconds, videoPlays: plays } = item
    const title = reviewItemTitle(item, position)
    return playlistItem(`${position}-${url}`, title, { type, url, seconds, plays })
  })
}

/** How long a picture stays: 1 to 600 seconds, 10 when nobody said. */
export function clampImageSeconds(value: unknown): number {
  return Math.min(600, Math.max(1, Number(value) || 10))
}
