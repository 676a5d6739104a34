import type { CanvasBox, ColorTone, Size } from '@/ads/canvas/canvasDoc'
import { applyColorTone, COLOR_TONE_CSS } from '../tones/colorTone'
import type { Picture } from './pictures'

/** The part of a picture that is seen, in the size in which it's seen, with a tone. */
export function tonedPicture(
  picture: Picture['image'],
  from: CanvasBox,
  to: Size,
  tone: ColorTone,
): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.round(to.width))
  canvas.height = Math.max(1, Math.round(to.height))
  const { width, height } = canvas
  const context = canvas.getContext('2d')
  if (!context) return canvas
  // Safari knows no filters here.
  const hasFilters = typeof context.filter === 'string'
  if (hasFilters) context.filter = COLOR_TONE_CSS[tone] ?? 'none'
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, from.x, from.y, from.width, from.height, 0, 0, width, height)
  if (hasFilters) return canvas
  const pixels = context.getImageData(0, 0, width, height)
  applyColorTone(pixels.data, tone)
  context.putImageData(pixels, 0, 0)
  return canvas
}
