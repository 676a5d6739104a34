import { roundToTenth, type CanvasBox, type Size } from '@/ads/canvas/canvasDoc'

/** A line that a dragged layer has caught: upright at x = `pos`, or level at y = `pos`. */
export interface SnapGuide {
  axis: 'x' | 'y'
  pos: number
}

export interface Snapped {
  x: number
  y: number
  guides: SnapGuide[]
}

/** Where something begins on an axis, and how long it is. */
type Span = readonly [start: number, length: number]

const edgesAndMiddle = ([start, length]: Span) => [start, start + length / 2, start + length]

function snapSpan(moving: Span, others: readonly Span[], threshold: number) {
  const [start] = moving
  let nearest = { distance: Infinity, start, line: NaN }
  for (const own of edgesAndMiddle(moving)) {
    for (const line of others.flatMap(edgesAndMiddle)) {
      const distance = Math.abs(line - own)
      if (distance <= threshold && distance < nearest.distance) {
        nearest = { distance, start: start + line - own, line }
      }
    }
  }
  return nearest
}

/** Draws a dragged box to the lines of the canvas and of other layers that lie close. */
export function snapToGuides(
  moving: CanvasBox,
  others: readonly CanvasBox[],
  canvas: Size,
  threshold = 12,
): Snapped {
  const boxes = [{ x: 0, y: 0, ...canvas }, ...others]
  const x = snapSpan(
    [moving.x, moving.width],
    boxes.map((box): Span => [box.x, box.width]),
    threshold,
  )
  const y = snapSpan(
    [moving.y, moving.height],
    boxes.map((box): Span => [box.y, box.height]),
    threshold,
  )
  const guides: SnapGuide[] = [
    { axis: 'x', pos: Math.round(x.line) },
    { axis: 'y', pos: Math.round(y.line) },
  ]
  return {
    x: roundToTenth(x.start),
    y: roundToTenth(y.start),
    guides: guides.filter(({ pos }) => Number.isFinite(pos)),
  }
}
