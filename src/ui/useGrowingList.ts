import { computed, onBeforeUnmount, ref, watch, type ComputedRef, type Ref } from 'vue'

/** Fills a phone's screen. What follows is drawn in steps as short, so that no touch waits for long. */
const STEP = 6
/** About two screens ahead, so that nobody meets the end while scrolling. */
const AHEAD = '1600px'

/**
 * As much of a long list as the merchant has scrolled to. Drawing hundreds of posters at once would hold up every
 * letter of a search. `end` stands after the list; a change of `subject` begins at the top again.
 */
export function useGrowingList<T>(
  list: () => readonly T[],
  end: Readonly<Ref<HTMLElement | null>>,
  subject: () => unknown,
): ComputedRef<readonly T[]> {
  const shown = ref(STEP)
  const observer = new IntersectionObserver(grow, { rootMargin: `0px 0px ${AHEAD}` })

  function grow(entries: readonly Pick<IntersectionObserverEntry, 'isIntersecting'>[]): void {
    if (entries.at(-1)?.isIntersecting && shown.value < list().length) shown.value += STEP
  }

  watch(subject, () => (shown.value = STEP))
  // An observer speaks only of changes; watching anew asks whether the end is still near.
  watch(
    [end, shown, () => list().length],
    () => {
      observer.disconnect()
      if (end.value) observer.observe(end.value)
    },
    { flush: 'post' },
  )
  onBeforeUnmount(() => observer.disconnect())

  return computed(() => list().slice(0, shown.value))
}
