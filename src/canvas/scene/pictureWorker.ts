/*
 * Decodes a picture away from the page and sends back a bitmap about as large as its frame shows.
 * An answer doesn't name its order, so the sender must wait for one before posting the next.
 */
import { neededScale, type PictureFrame } from './pictureCut'
import type { Picture } from './pictures'

export interface ShrinkOrder {
  file: Blob
  frame: PictureFrame
}

/** Null for what does not succeed. */
export type ShrinkAnswer = (Picture & { image: ImageBitmap }) | null

async function shrink({ file, frame }: ShrinkOrder): Promise<ShrinkAnswer> {
  // An older Safari, which would lay photos on their side, refuses this option.
  const whole = await createImageBitmap(file, { imageOrientation: 'from-image' })
  const original = { width: whole.width, height: whole.height }
  const scale = neededScale(frame, original)
  if (scale === 1) return { image: whole, ...original, original, scale }
  const [width, height] = [Math.ceil(whole.width * scale), Math.ceil(whole.height * scale)]
  const size = { resizeWidth: width, resizeHeight: height, resizeQuality: 'high' } as const
  // The full-size bitmap is released even when resizing fails, since its memory is large.
  const image = await createImageBitmap(whole, size).finally(() => whole.close())
  return { image, width, height, original, scale }
}

self.onmessage = async ({ data }: MessageEvent<ShrinkOrder>) => {
  const answer = await shrink(data).catch(() => null)
  // Transferring hands the pixels over without a copy.
  self.postMessage(answer, { transfer: answer ? [answer.image] : [] })
}
