import type { BackgroundFit, CanvasBox, Size } from '@/ads/canvas/canvasDoc'

export interface PictureFrame extends Size {
  fit: BackgroundFit
  zoom?: number
  panX?: number
  panY?: number
}

/** Which part of a picture is seen in its frame, and where in the frame it lies. */
export function pictureCut(frame: PictureFrame, picture: Size): { from: CanvasBox; to: CanvasBox } {
  const { width, height, fit, zoom = 1, panX = 50, panY = 50 } = frame
  const across = width / picture.width
  const down = height / picture.height
  const scale = fit === 'cover' ? Math.max(across, down) : Math.min(across, down)
  const scales = fit === 'stretch' ? { x: across, y: down } : { x: scale * zoom, y: scale * zoom }
  const x = cutSide(width, picture.width, scales.x, panX)
  const y = cutSide(height, picture.height, scales.y, panY)
  return {
    from: { x: x.from, y: y.from, width: x.length / scales.x, height: y.length / scales.y },
    to: { x: x.to, y: y.to, width: x.length, height: y.length },
  }
}

/** How much of a picture's size the canvas shows. What keeps its size is drawn five times as fast. */
export function neededScale(frame: PictureFrame, picture: Size): number {
  const { from, to } = pictureCut(frame, picture)
  const shown = Math.max(to.width / from.width, to.height / from.height)
  return Math.min(1, Math.round(shown * 10_000) / 10_000)
}

function cutSide(frame: number, picture: number, scale: number, pan: number) {
  const drawn = picture * scale
  const start = ((frame - drawn) * pan) / 100
  const to = Math.max(0, start)
  return { from: (to - start) / scale, to, length: Math.min(frame, drawn) }
}
