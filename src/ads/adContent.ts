import { parseContentData, type Ad } from '@/core/api/adRecord'
import type { MediaItem } from '@/core/media/mediaItem'
import { asRecord, asText, asTexts } from '@/core/records'

type Content = Pick<Ad, 'contentData'>

/** What the merchant asked AI or a template for; null for other works and for those of earlier releases. */
export function currentCreation(work: Content): Record<string, unknown> | null {
  const creation = asRecord(parseContentData(work).creation)
  return creation.schemaVersion === 2 ? creation : null
}

/** The record tells how the work came about, so that a merchant can go on from there. */
export function isCurrentRecord(work: Content): boolean {
  return currentCreation(work) !== null || asRecord(parseContentData(work).creationUpload).version === 2
}

/** The service keeps it as an ad, and a merchant changes it elsewhere, if at all. */
export function isCarrier({ adType }: Pick<Ad, 'adType'>): boolean {
  return adType === 'character' || adType === 'task_copy'
}

/** Such a work can be shown, renamed, played and deleted, but not changed. */
export function isFromEarlierRelease(work: Pick<Ad, 'contentData' | 'adType'>): boolean {
  return !isCurrentRecord(work) && work.adType !== 'upload' && !isCarrier(work)
}

const as = (type: MediaItem['type']) => (url: string) => ({ type, url })

/** The media behind two lists of addresses as the service has them. */
export function mediaOf(images: unknown, videos: unknown): MediaItem[] {
  return [...asTexts(images).map(as('image')), ...asTexts(videos).map(as('video'))]
}

/** What a generation made of a work. A layout is put together by the service, which keeps it as the work's assets. */
export function listGeneratedMedia(work: Pick<Ad, 'contentData' | 'assets'> | null | undefined): MediaItem[] {
  if (!work) return []
  const { imageUrls, videoUrls } = asRecord(parseContentData(work).generated)
  const generated = mediaOf(imageUrls, videoUrls)
  const isLayout = asRecord(currentCreation(work)?.template).kind === 'layout'
  if (generated.length || !isLayout) return generated
  return assetMedia(work).filter(({ type }) => type === 'image')
}

export function assetMedia({ assets }: Pick<Ad, 'assets'>): MediaItem[] {
  return (assets ?? [])
    .filter(({ url }) => url)
    .map(({ type, url }) => as(type === 'video' ? 'video' : 'image')(url))
}

/** What the merchant brought along, also with an earlier release. */
export function uploadedMedia(work: Content): MediaItem[] {
  const { kind, url } = asRecord(asRecord(parseContentData(work).creationUpload).media)
  return asTexts([url]).map(as(kind === 'video' ? 'video' : 'image'))
}

/** How the service understood what a work is to show; it generated from these words. */
export function getVisualBrief(work: Content): string {
  const { visualBrief } = asRecord(parseContentData(work).generated)
  return asText(visualBrief).trim()
}

/** The one medium that stands for a work. */
export function adPreviewMedia(work: Ad | null | undefined): MediaItem | null {
  if (!work) return null
  const { images, refVideos } = parseContentData(work)
  const media = [
    ...listGeneratedMedia(work),
    ...(work.adType === 'template_image' ? assetMedia(work) : []),
    ...uploadedMedia(work),
    ...mediaOf(images, refVideos),
    ...assetMedia(work),
    ...mediaOf([work.coverUrl], []),
  ]
  return media[0] ?? null
}
