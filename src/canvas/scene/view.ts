import type { CanvasBox, Size } from '@/ads/canvas/canvasDoc'
import type { Point } from './canvasScene'

/** How the canvas lies on the stage: a point of it is shown at `scale` times its place plus x and y. */
export interface View extends Point {
  scale: number
}

/** Two fingertips on the stage. */
export type Fingers = readonly [Point, Point]

const CLOSEST = 8
const FARTHEST = 0.4

/** The whole canvas in the middle of the stage. */
export function fittedView(canvas: Size, stage: Size, padding: number): View {
  const room = { width: stage.width - 2 * padding, height: stage.height - 2 * padding }
  const scale = Math.max(0.01, Math.min(room.width / canvas.width, room.height / canvas.height))
  return centred({ scale, x: 0, y: 0 }, canvas, stage)
}

/** As near as the whole width of the canvas allows, with this box of it in the middle. */
export function viewOfBox(box: CanvasBox, canvas: Size, stage: Size, padding: number): View {
  const width = (stage.width - 2 * padding) / canvas.width
  const scale = Math.max(width, fittedView(canvas, stage, padding).scale)
  const y = stage.height / 2 - (box.y + box.height / 2) * scale
  return heldView({ scale, x: padding, y }, canvas, stage, padding)
}

/** What lay under the two fingers still lies there after they have moved. */
export function pinchedView(view: View, from: Fingers, to: Fingers): View {
  const scale = (view.scale * spread(to)) / Math.max(1, spread(from))
  return viewAround(view, middle(from), middle(to), scale)
}

export function zoomedView(view: View, at: Point, factor: number): View {
  return viewAround(view, at, at, view.scale * factor)
}

function viewAround(view: View, from: Point, to: Point, scale: number): View {
  const growth = scale / view.scale
  return { scale, x: to.x - (from.x - view.x) * growth, y: to.y - (from.y - view.y) * growth }
}

/** Neither too near nor too far, and never out of sight: what fits lies in the middle, what doesn't fills the stage. */
export function heldView(view: View, canvas: Size, stage: Size, padding: number): View {
  const fitted = fittedView(canvas, stage, padding).scale
  const scale = Math.min(fitted * CLOSEST, Math.max(fitted * FARTHEST, view.scale))
  const centre = { x: stage.width / 2, y: stage.height / 2 }
  const kept = scale === view.scale ? view : viewAround(view, centre, centre, scale)
  const middled = centred(kept, canvas, stage)
  const place = (axis: 'x' | 'y', side: 'width' | 'height') => {
    const surplus = canvas[side] * scale + 2 * padding - stage[side]
    if (surplus <= 0) return middled[axis]
    return Math.min(padding, Math.max(padding - surplus, kept[axis]))
  }
  return { scale, x: place('x', 'width'), y: place('y', 'height') }
}

function centred(view: View, canvas: Size, stage: Size): View {
  return {
    scale: view.scale,
    x: (stage.width - canvas.width * view.scale) / 2,
    y: (stage.height - canvas.height * view.scale) / 2,
  }
}

function middle([a, b]: Fingers): Point {
  return { x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 }
}

function spread([a, b]: Fingers): number {
  return Math.hypot(a.x - b.x, a.y - b.y)
}
