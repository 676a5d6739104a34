import { computed, nextTick, onScopeDispose, shallowRef, watch } from 'vue'
import { t } from '@/core/messages/catalog'
import { swallowClick } from '@/ui/gestures/swallowClick'
import { reordered } from '@/ui/gestures/useDragOrder'
import type { ProductMediaItem } from '../../productRecord'
import type { MediaList } from './useMediaList'

const HOLD = 280
const TREMBLE = 7
/** Above and below the rail, a finger still sorts. */
const BAND = { above: 24, below: 40 }
const EDGE = { within: 26, by: 16 }
/** What is carried stands beside the finger, and clear of the bin. */
const GHOST = { left: 28, up: 30, aboveBin: 72 }

interface MediaDragState {
  index: number
  pointerId: number
  startX: number
  startY: number
  x: number
  y: number
  /** A press becomes a drag when it lasts or moves. */
  active: boolean
  item: ProductMediaItem
  overTrash: boolean
}

interface MediaDragOptions {
  list: MediaList
  locked: () => boolean
  /** Its first children are the media, by order. */
  rail: () => HTMLElement | null | undefined
  bin: () => HTMLElement | null | undefined
}

/** The place whose middle is nearest. */
function nearestPlace(middles: readonly number[], at: number): number {
  const distances = middles.map((middle) => Math.abs(middle - at))
  return distances.indexOf(Math.min(...distances))
}

/** Carries one of a product's media to another place, or into the bin. */
export function useMediaDrag({ list, locked, rail, bin }: MediaDragOptions) {
  const drag = shallowRef<MediaDragState | null>(null)
  const carried = computed(() => (drag.value?.active ? drag.value : null))
  let holding = 0
  let listening: AbortController | undefined

  function press(event: PointerEvent, index: number): void {
    const item = list.shown.value[index]
    if (!item || locked() || event.button !== 0 || drag.value) return
    event.preventDefault()
    if (event.currentTarget instanceof HTMLElement) event.currentTarget.focus({ preventScroll: true })
    const { pointerId, clientX: x, clientY: y } = event
    drag.value = {
      index,
      pointerId,
      startX: x,
      startY: y,
      x,
      y,
      active: false,
      item,
      overTrash: false,
    }
    holding = window.setTimeout(activate, HOLD)
    listen()
  }

  function listen(): void {
    listening = new AbortController()
    const { signal } = listening
    document.addEventListener('pointermove', follow, { passive: false, signal })
    document.addEventListener('pointerup', release, { signal })
    document.addEventListener('pointercancel', cancel, { signal })
    document.addEventListener('visibilitychange', cancel, { signal })
    document.addEventListener('keydown', escape, { capture: true, signal })
    for (const own of ['dragstart', 'contextmenu'])
      document.addEventListener(own, (event) => event.preventDefault(), { capture: true, signal })
  }

  /** Gives the state that ended, if there was one. */
  function stop(): MediaDragState | null {
    const ended = drag.value
    clearTimeout(holding)
    listening?.abort()
    drag.value = null
    list.sorting.value = null
    if (ended?.active) swallowClick()
    return ended
  }

  function activate(): void {
    clearTimeout(holding)
    if (!drag.value || drag.value.active || locked()) return
    drag.value = { ...drag.value, active: true }
    list.sorting.value = [...list.shown.value]
    list.chosen.value = drag.value.index
    list.announcement.value = t('prod.dragStarted')
    // The bin stands from then on.
    void nextTick(() => drag.value && carry(drag.value.x, drag.value.y))
  }

  function follow(event: PointerEvent): void {
    if (event.pointerId !== drag.value?.pointerId) return
    const { clientX: x, clientY: y } = event
    if (drag.value.active) {
      event.preventDefault()
      carry(x, y)
      return
    }
    const { startX, startY } = drag.value
    drag.value = { ...drag.value, x, y }
    if (Math.hypot(x - startX, y - startY) > TREMBLE) activate()
  }

  function carry(x: number, y: number): void {
    const strip = rail()
    if (!drag.value || !strip) return
    const order = list.shown.value
    const overTrash = isInside(bin(), x, y)
    drag.value = { ...drag.value, x, y, overTrash }
    const { top, bottom, left, right } = strip.getBoundingClientRect()
    if (overTrash || y < top - BAND.above || y > bottom + BAND.below) return
    if (x < left + EDGE.within) strip.scrollLeft -= EDGE.by
    else if (x > right - EDGE.within) strip.scrollLeft += EDGE.by

    const from = order.indexOf(drag.value.item)
    const to = nearestPlace(middlesOf(strip, order.length), x)
    if (to === from) return
    list.sorting.value = reordered(order, from, to)
    list.chosen.value = to
  }

  function release({ pointerId }: PointerEvent): void {
    if (pointerId !== drag.value?.pointerId) return
    const order = list.shown.value
    const ended = stop()
    if (!ended?.active) return
    if (ended.overTrash) list.remove(ended.index)
    else list.sort(order)
  }

  function cancel(): void {
    const ended = stop()
    if (!ended?.active) return
    list.chosen.value = ended.index
    list.announcement.value = t('prod.dragCancelled')
  }

  function escape(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || !carried.value) return
    event.preventDefault()
    event.stopImmediatePropagation()
    cancel()
  }

  watch(locked, (isLocked) => isLocked && cancel())
  onScopeDispose(stop)

  const ghostPlace = computed(() => {
    if (!carried.value) return undefined
    const { x, y, overTrash } = carried.value
    const binTop = overTrash && bin()?.getBoundingClientRect().top
    return { left: `${x - GHOST.left}px`, top: `${binTop ? binTop - GHOST.aboveBin : y - GHOST.up}px` }
  })

  return { carried, ghostPlace, press }
}

/** Where the places are, whatever is still on its way to one. */
function middlesOf(strip: HTMLElement, count: number): number[] {
  const { left } = strip.getBoundingClientRect()
  return [...strip.children]
    .slice(0, count)
    .map((tile) =>
      tile instanceof HTMLElement ? left + tile.offsetLeft - strip.scrollLeft + tile.offsetWidth / 2 : left,
    )
}

function isInside(element: HTMLElement | null | undefined, x: number, y: number): boolean {
  if (!element) return false
  const { left, right, top, bottom } = element.getBoundingClientRect()
  return x >= left && x <= right && y >= top && y <= bottom
}
