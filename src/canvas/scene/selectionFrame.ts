import type Konva from 'konva/lib/Core.js'
import type { Context } from 'konva/lib/Context.js'
import type { Rect } from 'konva/lib/shapes/Rect.js'
import { Transformer } from 'konva/lib/shapes/Transformer.js'
import type { Handle } from './canvasScene'

/** A finger that has moved less, in screen pixels, is tapping. */
export const STILL = 5
const EDGE = '#2563eb'
const HALO = 'rgb(255 255 255 / 90%)'
/** How far from its middle a fingertip still catches a handle. */
const CATCH = 22
/** A lower layer has no handles above and below its middle, where a finger takes hold of it. */
const ROOM_FOR_ALL = 88
/** Lower than this, two corners can't be told apart by finger: the frame keeps its distance from the layer. */
const LEAST_SIDE = 52
const TURN_DISTANCE = 27
const TURN_INSET = 36

/** The frame around the selected layer, with its handles. It has the same size at every zoom. */
export function selectionFrame(): Transformer {
  let isPulled = false
  const frame = new Transformer({
    flipEnabled: false,
    anchorSize: 12,
    rotationSnaps: [0, 90, 180, -90],
    rotationSnapTolerance: 3,
    // The turning handle is held by a line of its own.
    rotateLineVisible: false,
    boundBoxFunc: (before, after) => (Math.min(after.width, after.height) < 4 ? before : after),
    anchorStyleFunc: (anchor: Rect) => styleHandle(anchor, frame),
    anchorDragBoundFunc(from, to) {
      isPulled ||= Math.max(Math.abs(to.x - from.x), Math.abs(to.y - from.y)) >= STILL
      return isPulled ? to : from
    },
  })
  frame.on('transformstart', () => void (isPulled = false))
  frame.findOne<Konva.Shape>('.back')?.sceneFunc((context, shape) => drawEdge(context, shape, frame))
  return frame
}

/** Fits the handles to the size in which the layer is seen. */
export function fitFrame(frame: Transformer, width: number, height: number, hasHandles: boolean): void {
  const handles = [
    'top-left',
    'top-right',
    'bottom-left',
    'bottom-right',
    'middle-left',
    'middle-right',
    ...(Math.min(width, height) >= ROOM_FOR_ALL ? ['top-center', 'bottom-center'] : []),
  ]
  frame.padding(hasHandles ? Math.max(0, (LEAST_SIDE - Math.min(width, height)) / 2) : 0)
  frame.enabledAnchors(hasHandles ? handles : [])
  frame.rotateEnabled(hasHandles)
}

export function heldHandle(frame: Transformer): Handle {
  const name = frame.getActiveAnchor() ?? ''
  if (name === 'rotater') return 'turn'
  return /center|middle/.test(name) ? 'side' : 'corner'
}

function styleHandle(handle: Rect, frame: Transformer): void {
  if (handle.hasName('rotater')) {
    const { x, y } = turnPlace(frame)
    handle.setAttrs({ x, y, offsetX: 0, offsetY: 0 })
  }
  if (handle.getAttr('isStyled')) return
  const hitFunc = (context: Context, shape: Konva.Shape) => drawCatch(context, shape, frame)
  handle.setAttrs({ isStyled: true, dragDistance: STILL, sceneFunc: drawHandle, hitFunc })
}

/** Towards the middle of a small frame, a handle leaves room for its neighbours and for moving the layer. */
function drawCatch(context: Context, handle: Konva.Shape, frame: Transformer): void {
  const { x, y } = middleOf(handle)
  const name = handle.name()
  const inwards = (length: number) => Math.min(CATCH, (length + 2 * frame.padding()) / 4)
  const isTurn = handle.hasName('rotater')
  const reach = (side: string, length: number) => (isTurn || name.includes(side) ? CATCH : inwards(length))
  const [left, right] = [reach('left', frame.width()), reach('right', frame.width())]
  const [top, bottom] = [reach('top', frame.height()), reach('bottom', frame.height())]
  context.beginPath()
  context.rect(x - left, y - top, left + right, top + bottom)
  context.fillShape(handle)
}

function middleOf(handle: Konva.Shape) {
  return handle.hasName('rotater') ? { x: 0, y: 0 } : { x: handle.width() / 2, y: handle.height() / 2 }
}

/** Below the box where it's in sight, else above, else inside. */
function turnPlace(frame: Transformer) {
  const { width, height } = frame.size()
  const padding = frame.padding()
  const x = Math.max(width / 2, width - TURN_INSET)
  const stage = frame.getStage()
  const places = [
    { x, y: height + padding + TURN_DISTANCE },
    { x, y: -padding - TURN_DISTANCE },
  ]
  const isInSight = (place: { x: number; y: number }) => {
    const point = frame.getAbsoluteTransform().point(place)
    const within = (at: number, end: number) => at >= 16 && at <= end - 16
    return stage !== null && within(point.x, stage.width()) && within(point.y, stage.height())
  }
  return places.find(isInSight) ?? { x, y: height - padding - TURN_DISTANCE - CATCH }
}

function drawEdge(context: Context, shape: Konva.Shape, frame: Transformer): void {
  const padding = frame.padding()
  const { x, y } = turnPlace(frame)
  const foot = y < 0 ? -padding : shape.height() + padding
  context.beginPath()
  context.rect(-padding, -padding, shape.width() + 2 * padding, shape.height() + 2 * padding)
  if (frame.rotateEnabled()) {
    context.moveTo(x, foot)
    context.lineTo(x, y)
  }
  strokeTwice(context)
}

/** A white line beside the blue one: it's seen on every ad. */
function strokeTwice(context: Context): void {
  context.strokeStyle = HALO
  context.lineWidth = 5
  context.stroke()
  context.strokeStyle = EDGE
  context.lineWidth = 2
  context.stroke()
}

function drawHandle(context: Context, handle: Konva.Shape): void {
  const { x, y } = middleOf(handle)
  if (handle.hasName('rotater')) return drawTurnHandle(context)
  const isSide = /center|middle/.test(handle.name())
  const isUpright = handle.name().includes('middle')
  const [width, height] = isSide ? (isUpright ? [9, 22] : [22, 9]) : [18, 18]
  const layers = [
    [3, HALO],
    [0, EDGE],
    [isSide ? -4 : -6, '#fff'],
  ] as const
  for (const [growth, colour] of layers) {
    const size = { width: width + growth, height: height + growth }
    context.beginPath()
    pill(context, x - size.width / 2, y - size.height / 2, size.width, size.height)
    context.fillStyle = colour
    context.fill()
  }
}

function pill(context: Context, x: number, y: number, width: number, height: number): void {
  const radius = Math.min(width, height) / 2
  context.arc(x + radius, y + radius, radius, Math.PI, 1.5 * Math.PI)
  context.arc(x + width - radius, y + radius, radius, 1.5 * Math.PI, 0)
  context.arc(x + width - radius, y + height - radius, radius, 0, 0.5 * Math.PI)
  context.arc(x + radius, y + height - radius, radius, 0.5 * Math.PI, Math.PI)
  context.closePath()
}

function drawTurnHandle(context: Context): void {
  context.save()
  context.beginPath()
  context.arc(0, 0, 14, 0, 2 * Math.PI)
  context.shadowColor = 'rgb(17 20 27 / 35%)'
  context.shadowBlur = 8
  context.shadowOffsetY = 2
  context.fillStyle = '#fff'
  context.fill()
  context.restore()
  context.strokeStyle = EDGE
  context.lineWidth = 2
  context.lineCap = 'round'
  context.lineJoin = 'round'
  context.beginPath()
  context.arc(0, 0, 5.8, -0.65, -5.9, true)
  context.moveTo(5.6, -6.9)
  context.lineTo(5.6, -3.2)
  context.lineTo(1.9, -3.2)
  context.stroke()
}
