/*
 * Keeps the place in a poster's media and turns pointer, click and key events into steps that wrap
 * round. With fewer than two media nothing steps, and a click calls open instead.
 */
import { computed, ref, watch } from 'vue'

const SWIPE = 36
const CLICK_AFTER_SWIPE = 500

/** Steps round through the media of an ad, by swipe, tap or arrow key. */
export function usePosterCarousel(count: () => number, adId: () => number | undefined, open: () => void) {
  const index = ref(0)
  watch(adId, () => (index.value = 0))
  // Holds the place within a list that has shrunk, and gives 0 for an empty one.
  const position = computed(() => Math.max(0, Math.min(index.value, count() - 1)))
  const isCarousel = computed(() => count() > 1)

  let start: PointerEvent | null = null
  let swipedAt = -Infinity

  function step(by: 1 | -1): void {
    // Adding the count keeps the remainder from going negative: back from 0 of 4 is (0 - 1 + 4) %
    // 4 = 3.
    if (isCarousel.value) index.value = (position.value + by + count()) % count()
  }

  const gestures = {
    pointerdown(event: PointerEvent): void {
      if (event.isPrimary) start = event
    },
    pointerup(event: PointerEvent): void {
      if (!start || !event.isPrimary) return
      const across = event.clientX - start.clientX
      const along = event.clientY - start.clientY
      start = null
      if (Math.abs(across) < SWIPE || Math.abs(across) <= Math.abs(along)) return
      swipedAt = event.timeStamp
      step(across > 0 ? 1 : -1)
    },
    pointercancel(): void {
      start = null
    },
    click(event: MouseEvent): void {
      // The click that ends a swipe would step twice; -Infinity at the start lets a first click
      // through.
      if (!isCarousel.value) open()
      else if (event.timeStamp - swipedAt >= CLICK_AFTER_SWIPE) step(1)
    },
    keydown(event: KeyboardEvent): void {
      if (!isCarousel.value || (event.key !== 'ArrowRight' && event.key !== 'ArrowLeft')) return
      event.preventDefault()
      step(event.key === 'ArrowRight' ? 1 : -1)
    },
  }

  return { position, isCarousel, gestures }
}
