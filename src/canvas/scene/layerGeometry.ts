import { clampNumber, roundToTenth, type CanvasLayer } from '@/ads/canvas/canvasDoc'
import type { Handle, Place, Point } from './canvasScene'

const SMALLEST_SIDE = 16
const FONT_SIZES = { min: 16, max: 260 }

/** The uppermost layer that a fingertip touches. A low line of text is as easy to catch as a picture. */
export function layerAt(
  layers: readonly CanvasLayer[],
  { x, y }: Point,
  reach: number,
): CanvasLayer | undefined {
  return [...layers].reverse().find((layer) => {
    const angle = (layer.rotation * Math.PI) / 180
    const across = (x - layer.x) * Math.cos(angle) + (y - layer.y) * Math.sin(angle)
    const down = (y - layer.y) * Math.cos(angle) - (x - layer.x) * Math.sin(angle)
    const isWithin = (distance: number, side: number) =>
      Math.abs(distance - side / 2) <= Math.max(side / 2, reach)
    return isWithin(across, layer.width) && isWithin(down, layer.height)
  })
}

/**
 * The layer as a handle pulled it from where the finger took hold. A corner makes letters larger, a side gives
 * them another line length.
 */
export function pulledLayer(taken: CanvasLayer, to: Place, handle: Handle): CanvasLayer {
  const place = {
    x: roundToTenth(to.x),
    y: roundToTenth(to.y),
    width: Math.max(SMALLEST_SIDE, roundToTenth(to.width)),
    height: Math.max(SMALLEST_SIDE, roundToTenth(to.height)),
    rotation: roundToTenth(to.rotation),
  }
  if (taken.type !== 'text' || handle !== 'corner') return { ...taken, ...place }
  const fontSize = Math.round((taken.fontSize * to.width) / taken.width)
  return { ...taken, ...place, fontSize: clampNumber(fontSize, FONT_SIZES.min, FONT_SIZES.max) }
}
