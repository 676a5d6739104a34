import type { Point } from './canvasScene'
import type { Fingers } from './view'

interface FingerEvents {
  /** Whether a single finger that comes down here moves the view. */
  movesView(at: Point): boolean
  panned(by: Point): void
  /** Two fingers are down, whatever the first had begun. */
  pinchBegan(): void
  pinched(from: Fingers, to: Fingers): void
  /** The last finger left after moving the view. */
  ended(): void
  scrolled(by: Point): void
  zoomed(at: Point, factor: number): void
}

const STILL = 6

/** One finger or the mouse moves the view, two fingers or the wheel bring it nearer. Ends with the signal. */
export function followFingers(element: HTMLElement, events: FingerEvents, signal: AbortSignal): void {
  const fingers = new Map<number, Point>()
  let gesture: 'none' | 'waiting' | 'pan' | 'pinch' = 'none'
  let start: Point = { x: 0, y: 0 }

  function placeOf({ clientX, clientY }: MouseEvent): Point {
    const { left, top } = element.getBoundingClientRect()
    return { x: clientX - left, y: clientY - top }
  }

  function firstTwo(): Fingers | null {
    const [a, b] = fingers.values()
    return a && b ? [a, b] : null
  }

  function down(event: PointerEvent): void {
    const at = placeOf(event)
    // No browser tells of every finger that has left.
    if (event.isPrimary) end()
    fingers.set(event.pointerId, at)
    if (fingers.size === 1) {
      start = at
      gesture = events.movesView(at) ? 'waiting' : 'none'
    } else if (fingers.size === 2) {
      gesture = 'pinch'
      events.pinchBegan()
    }
  }

  function move(event: PointerEvent): void {
    const before = fingers.get(event.pointerId)
    if (!before) return
    const from = firstTwo()
    const at = placeOf(event)
    fingers.set(event.pointerId, at)
    const to = firstTwo()
    if (gesture === 'pinch' && from && to) events.pinched(from, to)
    if (gesture === 'waiting' && Math.hypot(at.x - start.x, at.y - start.y) > STILL) gesture = 'pan'
    else if (gesture === 'pan') events.panned({ x: at.x - before.x, y: at.y - before.y })
  }

  function up(event: PointerEvent): void {
    if (fingers.delete(event.pointerId) && !fingers.size) end()
  }

  function end(): void {
    const hasMoved = gesture === 'pan' || gesture === 'pinch'
    gesture = 'none'
    fingers.clear()
    if (hasMoved) events.ended()
  }

  function wheel(event: WheelEvent): void {
    event.preventDefault()
    // A trackpad's pinch comes as a wheel with the control key.
    if (event.ctrlKey || event.metaKey) events.zoomed(placeOf(event), Math.exp(-event.deltaY / 200))
    else events.scrolled({ x: -event.deltaX, y: -event.deltaY })
  }

  element.addEventListener('pointerdown', down, { signal, capture: true })
  window.addEventListener('pointermove', move, { signal })
  window.addEventListener('pointerup', up, { signal })
  window.addEventListener('pointercancel', up, { signal })
  element.addEventListener('wheel', wheel, { signal, passive: false })
}
