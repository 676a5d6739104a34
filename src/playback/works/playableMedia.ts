import { parseContentData, type Ad, type AdAsset } from '@/core/api/adRecord'
import type { ApiEnvelope } from '@/core/http/errors'
import { videoSnapshotUrl } from '@/core/media/imageUrl'
import { asRecord, asTexts } from '@/core/records'

/** What a display would play of one work. */
export interface PlayableMedia {
  /** "video" for a work of videos only. */
  kind: 'image' | 'video'
  images: readonly string[]
  /** Seconds; 0 when not known. */
  videos: readonly { url: string; duration: number }[]
  cover: string
}

type Media = Pick<PlayableMedia, 'images' | 'videos'>

/** Null while the work is being generated and when it has nothing to play. */
export function playableMedia(work: Ad): PlayableMedia | null {
  if (isGenerating(work)) return null
  const { images, videos } = assetMedia(work) ?? contentMedia(work)
  const [firstVideo] = videos
  if (!images.length && !firstVideo) return null
  return {
    kind: images.length ? 'image' : 'video',
    images,
    videos,
    cover: work.coverUrl || images[0] || videoSnapshotUrl(firstVideo?.url, { w: 360 }),
  }
}

function isGenerating({ latestGenStatus }: Ad): boolean {
  return latestGenStatus === 'pending' || latestGenStatus === 'processing'
}

function assetMedia({ assets }: Ad): Media | null {
  const media = (assets ?? [])
    .filter(({ type, url }) => url && (type === 'image' || type === 'video'))
    .sort((a, b) => (a.sortOrder ?? 0) - (b.sortOrder ?? 0) || a.id - b.id)
  if (!media.length) return null
  return {
    images: media.filter(({ type }) => type === 'image').map(({ url }) => url),
    videos: media
      .filter(({ type }) => type === 'video')
      .map(({ url, duration }) => ({ url, duration: duration ?? 0 })),
  }
}

/** What was generated, else what the merchant supplied, else what the library holds, else the cover. */
function contentMedia(work: Ad): Media {
  const content = parseContentData(work)
  const generated = asRecord(content.generated)
  const library = asRecord(content.library)
  const durations = asRecord(library.videoMeta)
  const sources = [
    [generated.imageUrls, generated.videoUrls],
    [content.images, content.refVideos],
    [library.images, library.videos],
  ]
  for (const [imageUrls, videoUrls] of sources) {
    const images = asTexts(imageUrls)
    const videos = asTexts(videoUrls).map((url) => {
      const { duration } = asRecord(durations[url])
      return { url, duration: typeof duration === 'number' ? duration : 0 }
    })
    if (images.length || videos.length) return { images, videos }
  }
  return { images: work.coverUrl ? [work.coverUrl] : [], videos: [] }
}

/** Whether the service may still have media for a work that shows none. */
export function needsMediaResolve(work: Ad): boolean {
  if (isGenerating(work) || playableMedia(work)) return false
  const { products } = parseContentData(work)
  return Array.isArray(products) && products.length > 0
}

/** Works by id and time of change, so that each version is asked for once. */
const resolvedWorks = new Map<string, Ad>()
const versionKey = ({ id, updatedAt = '' }: Ad) => `${id}:${updatedAt}`

/** The media that the service gave for a work since the app was opened. */
export function resolvedMedia(work: Ad): PlayableMedia | null {
  const known = resolvedWorks.get(versionKey(work))
  return known ? playableMedia(known) : null
}

type FetchMedia = (id: number) => Promise<ApiEnvelope>

/** The work with the media that the service has for it; unchanged when there are none or nobody answers. */
export async function resolvePlayableMedia(work: Ad, fetchMedia: FetchMedia): Promise<Ad> {
  if (isGenerating(work) || playableMedia(work)) return work
  const key = versionKey(work)
  const known = resolvedWorks.get(key)
  if (known) return known
  try {
    const assets = readAssets(asRecord((await fetchMedia(work.id)).data).media, work.id)
    if (!assets.length) return work
    const resolved = { ...work, assets }
    resolvedWorks.set(key, resolved)
    return resolved
  } catch {
    return work
  }
}

/** Negative ids mark assets that the service does not know by an id. */
function readAssets(media: unknown, adId: number): AdAsset[] {
  const entries: unknown[] = Array.isArray(media) ? media : []
  return entries
    .map(asRecord)
    .flatMap(({ type, url, duration }) =>
      (type === 'image' || type === 'video') && typeof url === 'string' && url !== ''
        ? [{ type, url, duration: typeof duration === 'number' ? duration : 0 }]
        : [],
    )
    .map((medium, index) => ({ ...medium, id: -(index + 1), adId, sortOrder: index + 1 }))
}
