/*
 * Decides whether a picked file can be uploaded as it is, must be encoded anew, or is refused with
 * a problem that maps to a text key. `prepareImageFile` sorts files by their bytes and declared
 * type first, and decodes only where the result depends on it. Encoding anew goes through
 * `reencode`, which holds the decoded image and lets it go, while `encodeToFit` searches for a
 * size within the limit. The codec is a parameter, so tests can replace the browser's.
 */
import { isVideoFile, phonePhotoType } from './fileBytes'
import { browserImageCodec, type DecodedImage, type ImageCodec } from './imageCodec'
import {
  asImageType,
  declaredType,
  fittingName,
  imageMimeType,
  newName,
  type ImageType,
} from './imageFormats'

export { readImageSize } from './imageCodec'
export { IMAGE_ACCEPT, imageMimeType } from './imageFormats'

export const MAX_IMAGE_BYTES = 10 * 1024 * 1024
export const MAX_IMAGE_PIXELS = 100_000_000
const MAX_SIDE = 4096
const TRIES = 6

const PROBLEM_KEYS = {
  type: 'u.imageTypeInvalid',
  corrupt: 'u.imageCorrupt',
  unsupported: 'u.imageUnsupported',
  pixels: 'u.imagePixels',
  failed: 'u.imageFailed',
} as const

export type ImageProblem = keyof typeof PROBLEM_KEYS

export type PreparedImage =
  | { ok: true; file: File; /** It was encoded anew. */ prepared: boolean }
  | { ok: false; problem: ImageProblem }

interface IntakeOptions {
  /** Takes every image that this phone can decode, not only JPEG, PNG and WebP. */
  anyImage?: boolean
  /** Refuses a file that does not decode, even when it could be passed on as it is. */
  verifyDecode?: boolean
}

const refuse = (problem: ImageProblem): PreparedImage => ({ ok: false, problem })

export function imageProblemKey(problem: ImageProblem): string {
  return PROBLEM_KEYS[problem]
}

export function checkImageType(file: File): ImageProblem | null {
  return imageMimeType(file) ? null : 'type'
}

/** Makes a picked picture fit for upload: an upright JPEG, PNG or WebP of at most 10 MiB. Never throws. */
export async function prepareImageFile(
  file: File,
  { anyImage = false, verifyDecode = false }: IntakeOptions = {},
  codec = browserImageCodec,
): Promise<PreparedImage> {
  // Comes first because a film can claim `image/jpeg` and would pass the type check below.
  if (await isVideoFile(file)) return refuse('type')
  const type = imageMimeType(file)
  if (!type) {
    if (!anyImage) return refuse('type')
    const declared = declaredType(file)
    // A file with no declared type still gets a try at decoding; one declared as something other
    // than an image does not.
    return declared && !declared.startsWith('image/') ? refuse('unsupported') : reencode(file, type, codec)
  }
  const trueType = await phonePhotoType(file)
  // The empty type makes a failed decode `unsupported` rather than `corrupt`, and the result WebP
  // rather than JPEG.
  if (trueType) return reencode(new File([file], file.name, { type: trueType }), '', codec)
  if (file.size > MAX_IMAGE_BYTES) return reencode(file, type, codec)

  if (type === 'image/jpeg' && (await isTurned(file, codec))) {
    const upright = await reencode(file, type, codec)
    // A failure is dropped on purpose: the file already has a fitting type and size, so it goes on
    // unturned.
    if (upright.ok) return upright
  }
  if (verifyDecode && !(await canDecode(file, codec))) return refuse('corrupt')
  return { ok: true, file: withFittingName(file, type), prepared: false }
}

async function isTurned(file: File, { orientation }: ImageCodec): Promise<boolean> {
  try {
    // 1 means upright. A codec without `orientation` counts as upright too.
    return orientation !== undefined && (await orientation(file)) > 1
  } catch {
    return false
  }
}

async function canDecode(file: File, codec: ImageCodec): Promise<boolean> {
  try {
    const { width, height, release } = await codec.decode(file)
    // The decoded image is released at once, since just its size is needed.
    release()
    return width > 0 && height > 0
  } catch {
    return false
  }
}

function withFittingName(file: File, type: ImageType): File {
  const name = fittingName(file.name, type)
  // The same `File` object is kept when the name fits, so callers may compare it by identity.
  return name === file.name ? file : new File([file], name, { type, lastModified: file.lastModified })
}

async function reencode(file: File, type: ImageType | '', codec: ImageCodec): Promise<PreparedImage> {
  let image: DecodedImage
  try {
    image = await codec.decode(file)
  } catch {
    // A known type that does not decode is damaged; without one, the format may simply be unknown
    // to this phone.
    return refuse(type ? 'corrupt' : 'unsupported')
  }
  try {
    const pixels = image.width * image.height
    // Written as a negation so that `NaN` is refused along with zero and too many pixels.
    if (!(pixels > 0 && pixels <= MAX_IMAGE_PIXELS)) return refuse('pixels')
    const encoded = await encodeToFit(image, type === 'image/jpeg' ? type : 'image/webp', codec)
    // A phone that cannot write WebP gives a PNG instead.
    const encodedType = asImageType(encoded?.type ?? '')
    if (!encoded || !encodedType) return refuse('failed')
    // Name and type follow what the encoder really gave, which may differ from what was asked.
    const upload = new File([encoded], newName(file.name, encodedType), { type: encodedType })
    return { ok: true, file: upload, prepared: true }
  } catch {
    return refuse('failed')
  } finally {
    // Runs for the early returns above as well, so a decoded image is not left held.
    image.release()
  }
}

/** Smaller and coarser with each try, until it is small enough. */
async function encodeToFit(image: DecodedImage, type: ImageType, codec: ImageCodec): Promise<Blob | null> {
  // Capped at 1, so small pictures are never enlarged.
  let scale = Math.min(1, MAX_SIDE / image.width, MAX_SIDE / image.height)
  for (let attempt = 0; attempt < TRIES; attempt++) {
    // A 10,000 × 1 picture has scale 0.4096, and its height would round to 0 without the lower
    // bound.
    const width = Math.max(1, Math.round(image.width * scale))
    const height = Math.max(1, Math.round(image.height * scale))
    // Falls from 0.86 to 0.56 over the six tries.
    const quality = (86 - 6 * attempt) / 100
    const encoded = await codec.encode(image, width, height, type, quality)
    // An empty blob would pass the size check below, so it must be caught first.
    if (!encoded?.size) return null
    if (encoded.size <= MAX_IMAGE_BYTES) return encoded
    // Shrinks both sides, so each try has about half the pixels of the one before (0.72² ≈ 0.52).
    scale *= 0.72
  }
  return null
}
