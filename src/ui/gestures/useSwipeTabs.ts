/*
 * Follows one finger sideways over an area, moves the panel along with it, and on release either
 * slides the panel back or asks the caller to select the neighbouring tab. The touch handlers
 * share one swipe record, whose axis stays open until the direction is clear; a vertical movement
 * discards it and leaves the scrolling to the browser. Selecting may take time, so a flag keeps
 * new swipes out until it has settled, and only then is the page's scroll position adjusted and
 * the new content slid in. A separate watcher keeps the chosen button centred in its bar.
 */
import { nextTick, onDeactivated, watch, type Ref } from 'vue'
import { centreChosen } from '../centreChosen'
import { isCalm } from './isCalm'
import { isSwipe, isSwipeable, neighbourTab, swipeAxis } from './swipe'
import { holdScroll, isUnderBar, scrollPanelBelow } from './tabBar'

type ElementRef = Readonly<Ref<HTMLElement | null | undefined>>

interface SwipeTabsOptions<T> {
  /** Hears the finger. */
  area: ElementRef
  /** Moves with it; the area when absent. */
  panel?: ElementRef
  /** The row of tab buttons; the active one has `aria-pressed` or `aria-selected`. */
  bar?: ElementRef
  /**
   * Asked anew for every touch and movement, so the list may change between swipes. With fewer
   * than two tabs no swipe begins.
   */
  tabs: () => readonly T[]
  current: () => T
  /**
   * May return a promise, which is awaited. Whether the tab has changed is judged by `current`
   * afterwards, not by what this returns.
   */
  select: (tab: T) => unknown
  disabled?: () => boolean
}

const isRtl = () => document.documentElement.dir === 'rtl'

/** Changes the tab when its content is swiped sideways. */
export function useSwipeTabs<T>({
  area,
  panel = area,
  bar,
  tabs,
  current,
  select,
  disabled,
}: SwipeTabsOptions<T>): void {
  // Null while no finger is followed. The axis goes from null to 'x' and no further, since a
  // vertical movement clears the whole record.
  let swipe: { x: number; y: number; time: number; dx: number; axis: 'x' | null } | null = null
  let isSwitching = false
  // Counts touches as they begin and never goes down, so a switch can tell whether a finger has
  // landed since it started.
  let touches = 0
  let animation: Animation | undefined

  // Undefined when there is no tab on the side that this movement leads to.
  const neighbour = (dx: number) => neighbourTab(tabs(), current(), dx, isRtl())

  function rest(): void {
    if (panel.value) panel.value.style.transform = ''
  }

  function cancel(): void {
    swipe = null
    rest()
  }

  // The shift is read before `rest` clears it, as it is where the animation starts. The inline
  // style is already gone while the animation runs, so nothing is left to tidy up at its end.
  function slideBack(): void {
    const transform = panel.value?.style.transform
    rest()
    if (!transform || isCalm()) return
    animation = panel.value?.animate([{ transform }, { transform: 'none' }], {
      duration: 200,
      easing: 'ease-out',
    })
  }

  function onTouchStart(this: HTMLElement, event: TouchEvent): void {
    // Counted before any of the checks, because a touch that begins no swipe still matters to
    // `holdScroll`.
    touches++
    if (swipe) cancel()
    const [finger, another] = event.touches
    if (!finger || another || isSwitching || disabled?.() || tabs().length < 2) return
    if (!isSwipeable(event.target, this)) return
    // A running animation would override the inline transform, and the panel would not follow the
    // new finger.
    animation?.cancel()
    swipe = { x: finger.clientX, y: finger.clientY, time: event.timeStamp, dx: 0, axis: null }
  }

  function onTouchMove(event: TouchEvent): void {
    if (!swipe) return
    const [finger, another] = event.touches
    if (!finger || another) return cancel()
    const dx = finger.clientX - swipe.x
    // Once settled, the axis stays: a finger that drifts up or down in the middle of a swipe does
    // not turn it into scrolling.
    const axis = swipe.axis ?? swipeAxis(dx, finger.clientY - swipe.y)
    if (!axis) return
    if (axis === 'y') {
      swipe = null
      return
    }
    if (event.cancelable) event.preventDefault()
    // Recorded before the check for calm motion, so a swipe still changes the tab there although
    // the panel does not move under the finger.
    Object.assign(swipe, { axis, dx })
    if (!panel.value || isCalm()) return
    // Toward a side without a tab it gives way a little, like a rubber band.
    const shift = neighbour(dx) === undefined ? dx / 4 : dx
    // 80 px toward a side with a tab moves the panel by 80, toward a side without one by 20.
    panel.value.style.transform = `translate3d(${shift}px, 0, 0)`
  }

  function onTouchEnd(event: TouchEvent): void {
    const ended = swipe
    swipe = null
    if (ended?.axis !== 'x') return
    const { dx, time } = ended
    // The window's width stands in when there is no panel or it measures 0.
    const width = panel.value?.offsetWidth || window.innerWidth
    const tab = isSwipe(dx, event.timeStamp - time, width) ? neighbour(dx) : undefined
    // Compared with undefined because a tab may itself be a falsy value, such as 0 or an empty
    // string.
    if (tab === undefined) slideBack()
    else void switchTo(tab, dx)
  }

  async function switchTo(tab: T, dx: number): Promise<void> {
    const element = panel.value
    const row = bar?.value
    if (!element) return
    // Kept to see afterwards whether the selection took effect; it may have failed or been turned
    // down.
    const before = current()
    const touch = touches
    const isSticky = row ? isUnderBar(element, row) : false
    // Else the page would shrink and jump while the new tab is still empty.
    if (isSticky) element.style.minHeight = `${element.offsetHeight}px`

    isSwitching = true
    try {
      await select(tab)
      // The new tab has to be rendered before anything below measures or scrolls.
      await nextTick()
    } catch {
      // The page tells its own failures; the tab stays.
    } finally {
      isSwitching = false
      // The shift from the finger is removed only now, so the panel does not jump back while the
      // selection is pending. In the finally block it also happens after a failure.
      rest()
    }
    // The page may have been left during the wait, and a detached element has nothing to scroll or
    // animate.
    const hasChanged = current() !== before && element.isConnected
    // The fixed height outlasts this line only when the tab did change under a stuck bar.
    if (!hasChanged || !isSticky) element.style.minHeight = ''
    if (!hasChanged) return

    if (row) {
      if (isSticky) holdScroll(scrollPanelBelow(element, row), () => touches !== touch)
      else window.scrollBy(0, Math.min(0, row.getBoundingClientRect().top))
    }
    if (isCalm()) return
    // The new content enters from the side the finger came from. With dx -150 and a panel 300 wide
    // it starts 90 px to the right; from a width of 320 on, the distance stays at 96.
    const from = Math.min(96, element.offsetWidth * 0.3) * -Math.sign(dx)
    animation = element.animate(
      [
        { transform: `translate3d(${from}px, 0, 0)`, opacity: 0.35 },
        { transform: 'none', opacity: 1 },
      ],
      { duration: 220, easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)' },
    )
  }

  watch(
    area,
    (element, _, onCleanup) => {
      if (!element) return
      const listeners = new AbortController()
      const { signal } = listeners
      element.addEventListener('touchstart', onTouchStart, { passive: true, signal })
      // Not passive, unlike the others, because `onTouchMove` has to be able to stop the page from
      // scrolling.
      element.addEventListener('touchmove', onTouchMove, { passive: false, signal })
      element.addEventListener('touchend', onTouchEnd, { passive: true, signal })
      element.addEventListener('touchcancel', cancel, { passive: true, signal })
      onCleanup(() => {
        cancel()
        listeners.abort()
      })
    },
    { immediate: true, flush: 'post' },
  )
  // A page under KeepAlive is put aside without being unmounted, so the watcher's cleanup cannot
  // be relied on to undo a swipe left halfway.
  onDeactivated(cancel)

  // However the tab was chosen: by a swipe, by a press on a button that was half out of sight, or by the address.
  watch(
    [() => bar?.value, current],
    ([row], [rowBefore]) => {
      // Glides only when the same bar was there before. On the first run, or when the bar has just
      // appeared, there is no earlier position to glide from.
      if (row) centreChosen(row, row === rowBefore ? 'smooth' : 'instant')
    },
    { immediate: true, flush: 'post' },
  )
}
