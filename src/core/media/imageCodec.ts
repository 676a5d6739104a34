import { within } from '@/core/async/within'
import { jpegOrientation } from './fileBytes'
import { imageMimeType, type ImageType } from './imageFormats'
import type { WorkerAnswer, WorkerOrder } from './imageWorker'

/** The worker's code may never arrive; then the page reads the picture itself. */
const ARRIVES_WITHIN = 10_000
const DRAWS_WITHIN = 60_000

export interface DecodedImage {
  width: number
  height: number
  /** What `encode` draws, or the worker that holds it. */
  source: CanvasImageSource | Worker
  release: () => void
}

export interface ImageCodec {
  /** Rejects when the file is no image that this phone knows. */
  decode: (file: File) => Promise<DecodedImage>
  encode: (
    image: DecodedImage,
    width: number,
    height: number,
    type: ImageType,
    quality: number,
  ) => Promise<Blob | null>
  /** Without it pictures are passed on as they were taken. */
  orientation?: (file: File) => Promise<number>
}

export const browserImageCodec: ImageCodec = {
  // Scaling a photo takes a phone a second or two, in which the page would stand still.
  decode: async (file) => (await decodeInWorker(file)) ?? decodeInPage(file),
  encode: async (image, width, height, type, quality) => {
    if (!(image.source instanceof Worker)) {
      return encodeInPage(image.source, width, height, type, quality)
    }
    const answer = await order(image.source, { width, height, type, quality }, DRAWS_WITHIN)
    return answer instanceof Blob ? answer : null
  },
  orientation: jpegOrientation,
}

function order(worker: Worker, message: WorkerOrder, patience: number): Promise<WorkerAnswer> {
  const answer = new Promise<WorkerAnswer>((resolve) => {
    worker.onmessage = ({ data }: MessageEvent<WorkerAnswer>) => resolve(data)
    worker.onerror = () => resolve(null)
    worker.postMessage(message)
  })
  return within(patience, answer).catch(() => null)
}

async function decodeInWorker(file: File): Promise<DecodedImage | null> {
  if (typeof OffscreenCanvas === 'undefined') return null
  const worker = new Worker(new URL('./imageWorker.ts', import.meta.url), { type: 'module' })
  const release = () => worker.terminate()
  const size = await order(worker, file, ARRIVES_WITHIN)
  if (size && !(size instanceof Blob)) return { ...size, source: worker, release }
  release()
  return null
}

async function decodeInPage(file: File): Promise<DecodedImage> {
  try {
    const bitmap = await createImageBitmap(file, { imageOrientation: 'from-image' })
    return { width: bitmap.width, height: bitmap.height, source: bitmap, release: () => bitmap.close() }
  } catch (error) {
    // The file is damaged, and an image element would still show half a JPEG. For other reasons the element may do.
    if (error instanceof DOMException && imageMimeType(file)) throw error
    const source = await loadImage(file)
    return { width: source.naturalWidth, height: source.naturalHeight, source, release: () => {} }
  }
}

export async function loadImage(file: File): Promise<HTMLImageElement> {
  const address = URL.createObjectURL(file)
  try {
    const element = new Image()
    element.src = address
    await element.decode()
    return element
  } finally {
    URL.revokeObjectURL(address)
  }
}

function encodeInPage(
  source: CanvasImageSource,
  width: number,
  height: number,
  type: ImageType,
  quality: number,
): Promise<Blob | null> {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  const context = canvas.getContext('2d')
  if (!context) throw new Error('canvas unavailable')
  context.imageSmoothingQuality = 'high'
  context.drawImage(source, 0, 0, width, height)
  return new Promise((resolve) => canvas.toBlob(resolve, type, quality))
}

/** Null for an address that shows nothing. */
export async function readImageSize(address: string): Promise<{ width: number; height: number } | null> {
  if (!address) return null
  const element = new Image()
  element.src = address
  try {
    await element.decode()
  } catch {
    return null
  }
  const { naturalWidth: width, naturalHeight: height } = element
  return width && height ? { width, height } : null
}
