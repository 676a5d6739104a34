import { parseContentData, type Ad } from '@/core/api/adRecord'
import type { MediaItem } from '@/core/media/mediaItem'
import { asRecord } from '@/core/records'
import { assetMedia, currentCreation, listGeneratedMedia, mediaOf } from '../../adContent'

const hasEntries = (...lists: unknown[]) => lists.some((list) => Array.isArray(list) && list.length > 0)

/** All that the page of a work shows of it. A work without any is shown by its layout or its cover. */
export function adDetailMedia(work: Ad): MediaItem[] {
  const created = currentCreation(work) ? listGeneratedMedia(work) : []
  if (created.length) return created
  const assets = assetMedia(work)
  if (work.adType === 'template_image' && assets.length) return assets

  const { generated, images, refVideos, products } = parseContentData(work)
  const { imageUrls, videoUrls } = asRecord(generated)
  // What a generation left empty is not replaced by what it was made from.
  if (hasEntries(imageUrls, videoUrls)) return mediaOf(imageUrls, videoUrls)
  if (hasEntries(images, refVideos)) return mediaOf(images, refVideos)
  return hasEntries(products) ? assets : []
}
