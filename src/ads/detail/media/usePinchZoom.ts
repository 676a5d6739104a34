import { computed, ref, shallowRef } from 'vue'

interface Point {
  x: number
  y: number
}
type Finger = Pick<PointerEvent, 'pointerId' | 'clientX' | 'clientY' | 'timeStamp'>

const SMALLEST = 0.5
const LARGEST = 5
/** Milliseconds between the two taps of a double tap. */
const DOUBLE_TAP = 300
/** Pixels that a finger may slip during a tap. */
const SLIP = 10

const distance = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)

/** Two fingers enlarge, one moves what is enlarged, and a double tap goes to twice the size and back. */
export function usePinchZoom() {
  const scale = ref(1)
  const offset = shallowRef<Point>({ x: 0, y: 0 })
  const fingers = shallowRef<ReadonlyMap<number, Point>>(new Map())
  /** How everything stood when the last finger came or went. */
  let start = { scale: 1, offset: offset.value, fingers: [] as Point[] }
  let isTap = false
  let lastTap = -Infinity

  function follow(next: Map<number, Point>): void {
    fingers.value = next
    start = { scale: scale.value, offset: offset.value, fingers: [...next.values()] }
  }

  function reset(): void {
    scale.value = 1
    offset.value = { x: 0, y: 0 }
  }

  function onPointerdown({ pointerId, clientX, clientY }: Finger): void {
    isTap = fingers.value.size === 0
    follow(new Map(fingers.value).set(pointerId, { x: clientX, y: clientY }))
  }

  function onPointermove({ pointerId, clientX, clientY }: Finger): void {
    if (!fingers.value.has(pointerId)) return
    fingers.value = new Map(fingers.value).set(pointerId, { x: clientX, y: clientY })
    const [first, second] = [...fingers.value.values()]
    const [firstStart, secondStart] = start.fingers
    if (!first || !firstStart) return
    if (distance(first, firstStart) > SLIP) isTap = false
    if (second && secondStart) {
      const apart = distance(firstStart, secondStart)
      if (apart) {
        const wanted = (start.scale * distance(first, second)) / apart
        scale.value = Math.min(LARGEST, Math.max(SMALLEST, wanted))
      }
    } else if (start.scale > 1) {
      offset.value = {
        x: start.offset.x + first.x - firstStart.x,
        y: start.offset.y + first.y - firstStart.y,
      }
    }
  }

  function onPointerup({ pointerId, timeStamp }: Finger): void {
    const left = new Map(fingers.value)
    if (!left.delete(pointerId)) return
    if (left.size < 2 && scale.value < 0.95) reset()
    if (!left.size) endTap(timeStamp)
    follow(left)
  }

  function endTap(at: number): void {
    const isDouble = isTap && at - lastTap < DOUBLE_TAP
    lastTap = isTap && !isDouble ? at : -Infinity
    if (!isDouble) return
    const isLarge = scale.value > 1.5
    if (isLarge) reset()
    else scale.value = 2
  }

  function onPointercancel(finger: Finger): void {
    isTap = false
    onPointerup(finger)
  }

  return {
    scale,
    offset,
    isHeld: computed(() => fingers.value.size > 0),
    reset,
    gestures: {
      pointerdown: onPointerdown,
      pointermove: onPointermove,
      pointerup: onPointerup,
      pointercancel: onPointercancel,
    },
  }
}
