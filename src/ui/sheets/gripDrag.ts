import { ref } from 'vue'

const CLOSING_DISTANCE = 72

/** A clear pull downwards, not a swipe across. */
export function closesSheet(down: number, sideways: number): boolean {
  return down > CLOSING_DISTANCE && down > 1.2 * Math.abs(sideways)
}

/** Pulls a sheet down by its grip. `offset` is how far it hangs below its place, null while nobody holds it. */
export function useGripDrag(isClosable: () => boolean, requestClose: () => void) {
  const offset = ref<number | null>(null)
  let start = { x: 0, y: 0 }

  const below = (event: PointerEvent) => Math.max(0, event.clientY - start.y)

  function grab(event: PointerEvent): void {
    if (!isClosable()) return
    start = { x: event.clientX, y: event.clientY }
    offset.value = 0
    if (event.currentTarget instanceof Element) event.currentTarget.setPointerCapture(event.pointerId)
  }

  function move(event: PointerEvent): void {
    if (offset.value !== null) offset.value = below(event)
  }

  function release(event: PointerEvent): void {
    if (offset.value === null) return
    offset.value = null
    if (closesSheet(below(event), event.clientX - start.x)) requestClose()
  }

  function cancel(): void {
    offset.value = null
  }

  return { offset, grip: { pointerdown: grab, pointermove: move, pointerup: release, pointercancel: cancel } }
}
