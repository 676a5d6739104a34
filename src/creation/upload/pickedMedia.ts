import { phonePhotoType } from '@/core/media/fileBytes'
import { checkImageType, MAX_IMAGE_PIXELS, prepareImageFile, readImageSize } from '@/core/media/imageIntake'
import type { ImageProblem } from '@/core/media/imageIntake'
import { probeVideoMetadata } from '@/core/media/videoMetadata'
import { cutText } from '@/core/text/lengths'
import { UPLOAD_VIDEO_TYPES } from './pickedFile'
import type { UploadMedia } from './uploadRecord'

const MAX_UPLOAD_VIDEO_SECONDS = 60

const UPLOAD_IMAGE_PROBLEM_KEYS = {
  type: 'up.errType',
  corrupt: 'up.errDecode',
  unsupported: 'up.errDecode',
  pixels: 'up.errImagePixels',
  failed: 'u.imageFailed',
} as const satisfies Record<ImageProblem, string>

/** A problem is the key of the text that says what to do. */
type Problem = { problem: string }
type Measured = Omit<UploadMedia, 'url'> | Problem

/** What can be uploaded, with a local address that shows it and that its receiver gives back. */
export type UploadInspection = { media: UploadMedia; file: File } | Problem

/** Looks whether a picked file can become an ad. Never throws. */
export async function inspectUploadMedia(picked: File): Promise<UploadInspection> {
  const isVideo = UPLOAD_VIDEO_TYPES.split(',').includes(picked.type)
  const prepared = isVideo ? checkVideoFile(picked) : await preparePicture(picked)
  if ('problem' in prepared) return prepared

  const { file } = prepared
  const url = URL.createObjectURL(file)
  const measured = await (isVideo ? measureVideo(url) : measurePicture(url))
  if (!('problem' in measured)) return { media: { ...measured, url }, file }
  URL.revokeObjectURL(url)
  return measured
}

function checkVideoFile(file: File): { file: File } | Problem {
  return file.size ? { file } : { problem: 'up.errVideoEmpty' }
}

async function preparePicture(picked: File): Promise<{ file: File } | Problem> {
  // Not every phone turns its photos into JPEGs on the way; what it can show itself is encoded anew.
  const anyImage = (await phonePhotoType(picked)) !== ''
  const prepared = await prepareImageFile(picked, { anyImage, verifyDecode: true })
  if (prepared.ok) return prepared
  const { problem } = prepared
  const isForeign = problem === 'unsupported' && checkImageType(picked) !== null
  return { problem: UPLOAD_IMAGE_PROBLEM_KEYS[isForeign ? 'type' : problem] }
}

async function measurePicture(url: string): Promise<Measured> {
  const size = await readImageSize(url)
  if (!size) return { problem: 'up.errDecode' }
  if (size.width * size.height > MAX_IMAGE_PIXELS) return { problem: 'up.errImagePixels' }
  return { kind: 'image', ...size, duration: 0 }
}

async function measureVideo(url: string): Promise<Measured> {
  const film = await probeVideoMetadata(url)
  if (film === 'timeout') return { problem: 'up.errVideoTimeout' }
  if (film === 'error') return { problem: 'up.errVideoPlay' }
  const { width, height, duration } = film
  if (!Number.isFinite(duration) || duration <= 0) return { problem: 'up.errVideoDuration' }
  if (duration > MAX_UPLOAD_VIDEO_SECONDS) return { problem: 'up.errVideoTooLong' }
  if (!width || !height) return { problem: 'up.errVideoFrame' }
  return { kind: 'video', width, height, duration: Math.round(duration) }
}

/** The name without its extension, at most so many UTF-16 code units long. */
export function fileBaseName({ name }: File, units: number): string {
  return cutText(name.replace(/\.[^.]+$/, ''), units)
}
