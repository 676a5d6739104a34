import { nextTick, onBeforeUnmount, ref, watch, type Ref } from 'vue'
import { isRtl } from '@/core/messages/catalog'
import { fingerScroll } from './fingerScroll'
import { isCalm } from './isCalm'
import { swallowClick } from './swallowClick'
import './dragOrder.css'

interface DragOrderOptions {
  /** What the entries stand in, by order and by place (`position: relative`). */
  list: () => HTMLElement | null | undefined
  axis: 'x' | 'y'
  /** What a drag begins on and keys move: in each entry, or the entry itself. */
  handle: string
  disabled: () => boolean
  move: (from: number, to: number) => void
  /** An entry has come to rest at this place. */
  dropped?: (place: number) => void
  /** The phone has taken the finger away, or the list has gone. Without it, the entry stays where it is. */
  calledOff?: () => void
}

/** A handle serves nothing else; an entry that is pressed to choose it gives a finger this much to tremble. */
const TREMBLE = 8
/** How long a finger rests on an entry of a strip that it could also scroll. */
const HOLD = 180

/** Near these edges of what scrolls, the list comes along: how near, and how far in each frame. */
const EDGES = {
  strip: { before: 28, after: 28, by: 8 },
  page: { before: 80, after: 120, by: 10 },
  sheet: { before: 40, after: 40, by: 8 },
}

/** By the entries' order, so the keys keep their meaning where the page runs from right to left. */
const KEYS: Record<'x' | 'y', Partial<Record<string, 1 | -1>>> = {
  x: { ArrowLeft: -1, ArrowRight: 1 },
  y: { ArrowUp: -1, ArrowDown: 1 },
}

/** The list with one entry at another place; the same list when there is no such place. */
export function reordered<T>(list: readonly T[], from: number, to: number): readonly T[] {
  const entry = list[from]
  if (entry === undefined || from === to || to < 0 || to >= list.length) return list
  const others = list.filter((_, at) => at !== from)
  return [...others.slice(0, to), entry, ...others.slice(to)]
}

/** What a list stands in when it does not scroll with the page. */
function sheetAround(list: Element): Element | null {
  const { parentElement: parent } = list
  if (!parent || parent === document.body) return null
  return /auto|scroll/.test(getComputedStyle(parent).overflowY) ? parent : sheetAround(parent)
}

/**
 * Puts a list into another order, by dragging and by the arrow keys, which want Alt beside them where there is no
 * handle. Gives the place of the entry that is being dragged, or -1; it gets the class `ui-order-dragged`.
 */
export function useDragOrder({
  list,
  axis,
  handle,
  disabled,
  move,
  dropped,
  calledOff,
}: DragOrderOptions): Readonly<Ref<number>> {
  const dragged = ref(-1)
  const isHandle = axis === 'y'
  let pressed = -1
  let finger = 0
  let held: HTMLElement | undefined
  /** From the middle of the held entry to where it is held. */
  let grip = 0
  let start = { x: 0, y: 0 }
  let pointer = { x: 0, y: 0 }
  let waitsForHold = false
  let holding = 0
  let frame = 0
  let scrolling: ReturnType<typeof fingerScroll> | undefined
  let following: AbortController | undefined

  const along = (point: { x: number; y: number }) => point[axis]

  function begin(): void {
    const element = list()
    const entry = element?.children[pressed]
    if (!element || !(entry instanceof HTMLElement)) return
    held = entry
    grip = along(start) - middleOf(element, entry)
    dragged.value = pressed
    waitsForHold = false
    frame = requestAnimationFrame(scrollAlong)
  }

  function end(isCalledOff = false): void {
    following?.abort()
    following = undefined
    clearTimeout(holding)
    cancelAnimationFrame(frame)
    pressed = -1
    scrolling = undefined
    const place = dragged.value
    dragged.value = -1
    if (place < 0) return
    settle()
    swallowClick()
    if (isCalledOff && calledOff) calledOff()
    else dropped?.(place)
  }

  /** The held entry stays under the finger while the others make room. Past its ends, the list would scroll on and on. */
  function carry(): void {
    const element = list()
    if (!held || !element) return
    const middle = middleOf(element, held)
    const ends = [element.firstElementChild, element.lastElementChild].map((entry) =>
      entry instanceof HTMLElement ? middleOf(element, entry) - middle : 0,
    )
    const distance = Math.min(Math.max(along(pointer) - grip - middle, Math.min(...ends)), Math.max(...ends))
    held.style.translate = axis === 'x' ? `${distance}px` : `0 ${distance}px`
  }

  function settle(): void {
    const { translate = '' } = held?.style ?? {}
    if (held) held.style.translate = ''
    if (!isCalm())
      held?.animate([{ translate }, { translate: 'none' }], { duration: 120, easing: 'ease-out' })
    held = undefined
  }

  /** The middle of an entry's place on the screen, wherever it is on its way there. */
  function middleOf(element: HTMLElement, entry: HTMLElement): number {
    const { left, top } = element.getBoundingClientRect()
    return axis === 'x'
      ? left + entry.offsetLeft + entry.offsetWidth / 2 - element.scrollLeft
      : top + entry.offsetTop + entry.offsetHeight / 2 - element.scrollTop
  }

  function follow(): void {
    const element = list()
    if (!element) return
    if (disabled()) return end()
    const forward = axis === 'x' && isRtl.value ? -1 : 1
    /** How far the finger is beyond the middle of a neighbour; nothing where there is none. */
    const beyond = (at: number) => {
      const entry = element.children[at]
      return entry instanceof HTMLElement ? (along(pointer) - middleOf(element, entry)) * forward : 0
    }
    if (beyond(dragged.value - 1) < 0) moveBy(-1)
    else if (beyond(dragged.value + 1) > 0) moveBy(1)
    carry()
  }

  function moveBy(by: 1 | -1): void {
    const from = dragged.value
    dragged.value = from + by
    move(from, from + by)
    void nextTick(carry)
  }

  function scrollAlong(): void {
    const element = list()
    if (!element) return
    frame = requestAnimationFrame(scrollAlong)
    const at = along(pointer)
    if (Math.abs(at - along(start)) <= TREMBLE) return
    const sheet = axis === 'y' ? sheetAround(element) : null
    const { left, right, top, bottom } = (sheet ?? element).getBoundingClientRect()
    const [first, last] = axis === 'x' ? [left, right] : sheet ? [top, bottom] : [0, window.innerHeight]
    const { before, after, by } = EDGES[axis === 'x' ? 'strip' : sheet ? 'sheet' : 'page']
    const step = at < first + before ? -by : at > last - after ? by : 0
    if (!step) return
    if (axis === 'x') element.scrollLeft += step
    else if (sheet) sheet.scrollTop += step
    else window.scrollBy(0, step)
    follow()
  }

  function onMove(event: PointerEvent): void {
    if (event.pointerId !== finger) return
    pointer = { x: event.clientX, y: event.clientY }
    if (dragged.value >= 0) {
      event.preventDefault()
      follow()
    } else if (scrolling) {
      scrolling.follow(event)
    } else if (waitsForHold) {
      leaveHold(event)
    } else if (Math.abs(along(pointer) - along(start)) > TREMBLE) {
      begin()
      follow()
    }
  }

  /** Who moves before the hold is over scrolls: along the strip with us, across it with the phone. */
  function leaveHold(event: PointerEvent): void {
    const [dx, dy] = [Math.abs(pointer.x - start.x), Math.abs(pointer.y - start.y)]
    if (Math.max(dx, dy) <= TREMBLE) return
    clearTimeout(holding)
    const element = list()
    if (element && dx > dy) scrolling = fingerScroll(element, event)
    else end()
  }

  /** The entry whose handle this comes from, or -1. */
  function entryOf({ target }: Event): number {
    const on = target instanceof Element ? target.closest(handle) : null
    return on ? [...(list()?.children ?? [])].findIndex((child) => child.contains(on)) : -1
  }

  function onPress(this: HTMLElement, event: PointerEvent): void {
    const entry = entryOf(event)
    if (entry < 0 || disabled() || this.children.length < 2 || event.button) return
    end()
    pressed = entry
    finger = event.pointerId
    start = pointer = { x: event.clientX, y: event.clientY }
    following = new AbortController()
    const { signal } = following
    window.addEventListener('pointermove', onMove, { passive: false, signal })
    const release = ({ pointerId, type, timeStamp }: PointerEvent) => {
      if (pointerId !== finger) return
      if (type === 'pointerup') scrolling?.letGo(timeStamp)
      end(type === 'pointercancel')
    }
    window.addEventListener('pointerup', release, { signal })
    window.addEventListener('pointercancel', release, { signal })

    waitsForHold = !isHandle && event.pointerType === 'touch' && this.scrollWidth > this.clientWidth + 1
    if (waitsForHold) holding = window.setTimeout(begin, HOLD)
    if (!isHandle) return
    event.preventDefault()
    begin()
  }

  /** Once a finger drags, the page stays where it is. */
  function holdPage(event: TouchEvent): void {
    if ((scrolling || dragged.value >= 0) && event.cancelable) event.preventDefault()
  }

  /** A resting finger would otherwise open the phone's own menu. */
  function refuseMenu(event: Event): void {
    if (pressed >= 0) event.preventDefault()
  }

  async function onKey(event: KeyboardEvent): Promise<void> {
    const by = isHandle || event.altKey ? KEYS[axis][event.key] : undefined
    const from = entryOf(event)
    if (!by || from < 0) return
    event.preventDefault()
    const to = from + by
    if (disabled() || !list()?.children[to]) return
    move(from, to)
    await nextTick()
    dropped?.(to)
    const entry = list()?.children[to]
    const target = entry?.matches(handle) ? entry : entry?.querySelector(handle)
    if (target instanceof HTMLElement) target.focus()
  }

  watch(
    list,
    (element, _, onCleanup) => {
      if (!element) return
      const listeners = new AbortController()
      const { signal } = listeners
      element.addEventListener('pointerdown', onPress, { signal })
      element.addEventListener('keydown', onKey, { signal })
      element.addEventListener('touchmove', holdPage, { passive: false, signal })
      element.addEventListener('contextmenu', refuseMenu, { signal })
      onCleanup(() => listeners.abort())
    },
    { immediate: true, flush: 'post' },
  )
  onBeforeUnmount(() => end(true))

  return dragged
}
