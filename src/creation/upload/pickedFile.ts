import { IMAGE_ACCEPT } from '@/core/media/imageFormats'

export const UPLOAD_VIDEO_TYPES = 'video/mp4,video/quicktime,video/webm'

/** For every input that takes a file to upload. */
export const UPLOAD_ACCEPT = `${IMAGE_ACCEPT},${UPLOAD_VIDEO_TYPES}`

const PICKED_FILE_MAX_AGE_MS = 60_000

let slot: { file: File; at: number } | null = null

/** Takes a file that was picked on one page along to the next. */
export function handOffPickedFile(file: File): void {
  slot = { file, at: Date.now() }
}

/** The file, once; nothing when it has lain for a minute, because nobody came for it. */
export function takePickedFile(): File | null {
  const taken = slot
  slot = null
  return taken && Date.now() - taken.at <= PICKED_FILE_MAX_AGE_MS ? taken.file : null
}
