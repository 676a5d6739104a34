import type { Ad as ListedAd, AdAsset } from '@/core/api/adRecord'
import { without } from '../core/answers'
import { fieldsOf } from '../core/body'
import { isoTime } from '../core/time'
import type { World } from '../core/world'
import { generationOf, generationsOf } from './progress'
import type { Ad, Generation } from './records'

/** The content goes back as it came; a finished generation is added to it. A layout has its pictures as assets alone. */
function contentOf({ adType, contentData }: Ad, result: Generation | undefined): unknown {
  if (!result || adType === 'template_image') return contentData
  const imageUrls = result.images
  const videoUrls = result.videos.map(({ url }) => url)
  const generated = { imageUrls, videoUrls, visualBrief: result.visualBrief }
  if (typeof contentData !== 'string') return { ...Object(contentData), generated }
  return JSON.stringify({ ...Object(JSON.parse(contentData || '{}')), generated })
}

type AdMedium = Pick<AdAsset, 'type' | 'url' | 'duration'>

export function generatedMedia({ images, videos }: Generation): AdMedium[] {
  return [
    ...images.map((url) => ({ type: 'image' as const, url, duration: 0 })),
    ...videos.map((video) => ({ type: 'video' as const, ...video })),
  ]
}

function uploadedMedia({ contentData }: Ad): AdMedium[] {
  const medium = fieldsOf(contentData).record('creationUpload').record('media')
  const url = medium.words('url')
  const type = medium.raw('kind') === 'video' ? 'video' : 'image'
  return url ? [{ type, url, duration: Number(medium.raw('duration')) || 0 }] : []
}

/** The cover that the media store makes of a film. */
function stillOf(media: readonly AdMedium[]): string {
  const film = media.find(({ type }) => type === 'video')
  return film ? `${film.url}?x-oss-process=video/snapshot,t_1000,f_jpg,m_fast` : ''
}

/** What was made before stays until something new is done, and a copy shows what it is a copy of. */
function resultOf(world: World, { id, copyOf }: Ad): Generation | undefined {
  const done = generationsOf(world, id).find((one) => generationOf(world, one).status === 'done')
  const copied = done ? undefined : world.state.ads.find((ad) => ad.id === copyOf)
  return copied ? resultOf(world, copied) : done
}

export function adOf(world: World, ad: Ad): ListedAd {
  const [latest] = generationsOf(world, ad.id)
  const status = latest && generationOf(world, latest).status
  const result = resultOf(world, ad)
  const media: (AdMedium & { id?: number })[] =
    ad.entries?.map(({ id, type, url, duration }) => ({ id, type, url, duration })) ??
    (result ? generatedMedia(result) : uploadedMedia(ad))
  return {
    ...without(ad, 'accountId', 'workId', 'requestId', 'entries', 'copyOf', 'deletedAt', 'isListedOnly'),
    code: `AD${String(ad.id).padStart(6, '0')}`,
    contentData: contentOf(ad, result),
    coverUrl: ad.coverUrl || (result?.images[0] ?? stillOf(media)),
    assets: media.map((asset, index) => ({
      id: ad.id * 100 + index,
      adId: ad.id,
      sortOrder: index,
      ...asset,
    })),
    createdAt: isoTime(ad.createdAt),
    updatedAt: isoTime(ad.updatedAt),
    publishedAt: ad.publishedAt === null ? undefined : isoTime(ad.publishedAt),
    versionCount: world.state.ads.filter((other) => other.workId === ad.workId).length,
    latestGenStatus: status === 'done' ? undefined : status,
  }
}
