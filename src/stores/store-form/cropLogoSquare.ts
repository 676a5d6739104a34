import { loadImage } from '@/core/media/imageCodec'

export const LOGO_MAX_SIDE = 512
const QUALITY = 0.9

/** The middle square of a picture and the side at which it is kept; never enlarged. */
export function centredSquare(width: number, height: number, largestSide: number) {
  const side = Math.min(width, height)
  return {
    x: Math.round((width - side) / 2),
    y: Math.round((height - side) / 2),
    side,
    output: Math.max(1, Math.min(largestSide, side)),
  }
}

export function logoFileName(pickedName: string, type: string): string {
  const extension = type === 'image/webp' ? 'webp' : type === 'image/png' ? 'png' : 'jpg'
  return `${pickedName.replace(/\.[^.]*$/, '') || 'logo'}.${extension}`
}

/** Makes a small square logo of whatever picture the camera or the album gave. */
export async function cropLogoSquare(file: File, largestSide = LOGO_MAX_SIDE): Promise<File> {
  const picture = await loadImage(file)
  const { x, y, side, output } = centredSquare(picture.naturalWidth, picture.naturalHeight, largestSide)
  if (side === 0) throw new Error('empty picture')

  const canvas = document.createElement('canvas')
  canvas.width = output
  canvas.height = output
  const context = canvas.getContext('2d')
  if (!context) throw new Error('canvas unavailable')
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, x, y, side, side, 0, 0, output, output)

  let blob = await encode(canvas, 'image/webp')
  if (blob?.type !== 'image/webp') {
    // A JPEG knows no transparency: without a white ground a logo's clear parts would turn black.
    context.globalCompositeOperation = 'destination-over'
    context.fillStyle = '#fff'
    context.fillRect(0, 0, output, output)
    blob = await encode(canvas, 'image/jpeg')
  }
  if (!blob) throw new Error('encoding failed')
  return new File([blob], logoFileName(file.name, blob.type), { type: blob.type })
}

function encode(canvas: HTMLCanvasElement, type: string): Promise<Blob | null> {
  return new Promise((resolve) => canvas.toBlob(resolve, type, QUALITY))
}
