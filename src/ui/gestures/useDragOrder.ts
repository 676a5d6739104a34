import { nextTick, onBeforeUnmount, ref, watch } from 'vue'
import { isRtl } from '@/core/messages/catalog'

interface DragOrderOptions {
  /** Its children are the entries in their order, and it is what they are placed in (`position: relative`). */
  list: () => HTMLElement | null | undefined
  axis: 'x' | 'y'
  /** What a drag begins on and keys move: in each entry, or the entry itself. */
  handle: string
  disabled: () => boolean
  move: (from: number, to: number) => void
  /** An entry has come to rest at this place. */
  dropped?: (place: number) => void
}

/** A handle serves nothing else; an entry that is pressed to choose it gives a finger this much to tremble. */
const TREMBLE = 8
/** How long a finger rests on an entry of a strip that it could also scroll. */
const HOLD = 180

/** Near these edges of what scrolls, the list comes along: how near, and how far in each frame. */
const EDGES = { x: { before: 28, after: 28, by: 8 }, y: { before: 80, after: 120, by: 10 } }

/** The list with one entry at another place; the same list when there is no such place. */
export function reordered<T>(list: readonly T[], from: number, to: number): readonly T[] {
  const entry = list[from]
  if (entry === undefined || from === to || to < 0 || to >= list.length) return list
  const others = list.filter((_, at) => at !== from)
  return [...others.slice(0, to), entry, ...others.slice(to)]
}

/**
 * Puts a list into another order, by dragging and by keys. `dragged` is the place of the entry that is being dragged,
 * or -1; `step` moves one by a place and keeps the focus on it.
 */
export function useDragOrder({ list, axis, handle, disabled, move, dropped }: DragOrderOptions) {
  const dragged = ref(-1)
  let pressed = -1
  let start = { x: 0, y: 0 }
  let pointer = { x: 0, y: 0 }
  let waitsForHold = false
  let holding = 0
  let frame = 0
  let following: AbortController | undefined

  const along = (point: { x: number; y: number }) => point[axis]

  function begin(): void {
    dragged.value = pressed
    waitsForHold = false
    frame = requestAnimationFrame(scrollAlong)
  }

  function end(): void {
    following?.abort()
    following = undefined
    clearTimeout(holding)
    cancelAnimationFrame(frame)
    pressed = -1
    const place = dragged.value
    dragged.value = -1
    if (place < 0) return
    swallowClick()
    dropped?.(place)
  }

  /** The click that ends a drag chooses nothing. */
  function swallowClick(): void {
    const once = new AbortController()
    window.addEventListener('click', (event) => event.stopPropagation(), {
      capture: true,
      signal: once.signal,
    })
    setTimeout(() => once.abort())
  }

  /** The middle of an entry's place on the screen, wherever it is on its way there. */
  function middleOf(element: HTMLElement, at: number): number | undefined {
    const entry = element.children[at]
    if (!(entry instanceof HTMLElement)) return undefined
    const { left, top } = element.getBoundingClientRect()
    return axis === 'x'
      ? left + entry.offsetLeft + entry.offsetWidth / 2 - element.scrollLeft
      : top + entry.offsetTop + entry.offsetHeight / 2 - element.scrollTop
  }

  function follow(): void {
    const element = list()
    if (!element) return
    const forward = axis === 'x' && isRtl.value ? -1 : 1
    const before = middleOf(element, dragged.value - 1)
    const after = middleOf(element, dragged.value + 1)
    const at = along(pointer)
    if (before !== undefined && (at - before) * forward < 0) moveBy(-1)
    else if (after !== undefined && (at - after) * forward > 0) moveBy(1)
  }

  function moveBy(by: 1 | -1): void {
    const from = dragged.value
    dragged.value = from + by
    move(from, from + by)
  }

  function scrollAlong(): void {
    const element = list()
    if (!element) return
    frame = requestAnimationFrame(scrollAlong)
    const { left, right } = element.getBoundingClientRect()
    const [first, last] = axis === 'x' ? [left, right] : [0, window.innerHeight]
    const { before, after, by } = EDGES[axis]
    const at = along(pointer)
    const step = at < first + before ? -by : at > last - after ? by : 0
    if (!step) return
    if (axis === 'x') element.scrollLeft += step
    else window.scrollBy(0, step)
    follow()
  }

  function onMove(event: PointerEvent): void {
    pointer = { x: event.clientX, y: event.clientY }
    if (dragged.value >= 0) {
      event.preventDefault()
      follow()
    } else if (!waitsForHold && Math.abs(along(pointer) - along(start)) > TREMBLE) {
      begin()
      follow()
    }
  }

  function onPress(this: HTMLElement, event: PointerEvent): void {
    const grip = event.target instanceof Element ? event.target.closest(handle) : null
    const entry = [...this.children].findIndex((child) => child.contains(grip))
    if (!grip || entry < 0 || disabled() || this.children.length < 2 || event.button) return
    end()
    pressed = entry
    start = pointer = { x: event.clientX, y: event.clientY }
    following = new AbortController()
    const { signal } = following
    window.addEventListener('pointermove', onMove, { passive: false, signal })
    window.addEventListener('pointerup', end, { signal })
    window.addEventListener('pointercancel', end, { signal })

    const isHandle = axis === 'y'
    waitsForHold = !isHandle && event.pointerType === 'touch' && this.scrollWidth > this.clientWidth + 1
    if (waitsForHold) holding = window.setTimeout(begin, HOLD)
    if (!isHandle) return
    event.preventDefault()
    begin()
  }

  /** Once a finger drags, the page and the strip stay where they are. */
  function holdPage(event: TouchEvent): void {
    if (dragged.value >= 0 && event.cancelable) event.preventDefault()
  }

  /** A resting finger would otherwise open the phone's own menu. */
  function refuseMenu(event: Event): void {
    if (pressed >= 0) event.preventDefault()
  }

  async function step(from: number, by: 1 | -1): Promise<void> {
    const to = from + by
    if (disabled() || !list()?.children[to]) return
    move(from, to)
    await nextTick()
    dropped?.(to)
    const entry = list()?.children[to]
    const grip = entry?.matches(handle) ? entry : entry?.querySelector(handle)
    if (grip instanceof HTMLElement) grip.focus()
  }

  watch(
    list,
    (element, _, onCleanup) => {
      if (!element) return
      const listeners = new AbortController()
      const { signal } = listeners
      element.addEventListener('pointerdown', onPress, { signal })
      element.addEventListener('touchmove', holdPage, { passive: false, signal })
      element.addEventListener('contextmenu', refuseMenu, { signal })
      onCleanup(() => listeners.abort())
    },
    { immediate: true, flush: 'post' },
  )
  onBeforeUnmount(end)

  return { dragged, step }
}
