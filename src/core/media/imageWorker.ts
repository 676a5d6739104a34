import type { ImageType } from './imageFormats'

/** Either a picture to decode, or the size and type in which to encode the last one. */
export type WorkerOrder = File | { width: number; height: number; type: ImageType; quality: number }

/** Null for what does not succeed. */
export type WorkerAnswer = { width: number; height: number } | Blob | null

let image: ImageBitmap | undefined

async function follow(order: WorkerOrder): Promise<WorkerAnswer> {
  if (order instanceof File) {
    image = await createImageBitmap(order, { imageOrientation: 'from-image' })
    return { width: image.width, height: image.height }
  }
  const { width, height, type, quality } = order
  const context = new OffscreenCanvas(width, height).getContext('2d')
  if (!context || !image) return null
  context.imageSmoothingQuality = 'high'
  context.drawImage(image, 0, 0, width, height)
  return context.canvas.convertToBlob({ type, quality })
}

self.onmessage = async ({ data }: MessageEvent<WorkerOrder>) => {
  self.postMessage(await follow(data).catch(() => null))
}
