import { imageMimeType } from '@/core/media/imageFormats'
import { probeVideoMetadata } from '@/core/media/videoMetadata'

export const PRODUCT_MEDIA_MAX = 6
export const PRODUCT_VIDEO_MAX_SECONDS = 60
export const PRODUCT_IMAGE_TYPES = ['image/jpeg', 'image/png', 'image/webp'] as const
export const PRODUCT_VIDEO_TYPES = ['video/mp4', 'video/webm'] as const

/** What a product can show of a picked file; null when it can show nothing. */
export function mediaKindOfFile(file: File): 'image' | 'video' | null {
  if (imageMimeType(file)) return 'image'
  const type = file.type.toLowerCase()
  const isVideo = type === '' || PRODUCT_VIDEO_TYPES.some((known) => known === type)
  return isVideo && /\.(mp4|webm)$/i.test(file.name) ? 'video' : null
}

/** Why none of the picked files can be added; each is the key of its text. */
export function checkMediaBatch(
  files: readonly File[],
  present: number,
): 'prod.mediaLimit' | 'prod.mediaTypeInvalid' | null {
  if (present + files.length > PRODUCT_MEDIA_MAX) return 'prod.mediaLimit'
  return files.every(mediaKindOfFile) ? null : 'prod.mediaTypeInvalid'
}

/** Seconds, not always a number that can be used; or why they cannot be told. */
export async function probeVideoDuration(file: File): Promise<number | 'unplayable' | 'timeout'> {
  const address = URL.createObjectURL(file)
  const found = await probeVideoMetadata(address)
  URL.revokeObjectURL(address)
  if (found === 'timeout') return 'timeout'
  return found === 'error' ? 'unplayable' : found.duration
}
