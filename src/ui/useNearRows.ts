import { onScopeDispose, shallowReactive, type ObjectDirective } from 'vue'

/** How high the rows of each list were when they were last seen, so that the way back ends at the same row. */
const seenHeights = new Map<string, Map<number, number>>()

/** What the directive wants to know of a row. */
interface Place {
  id: number
  isBuilt: boolean
}

/**
 * Tells which rows of a list are near the screen. A row that carries the directive is true while it is near, false after
 * that, and unknown before.
 */
export function useNearRows(list: string, guess: number) {
  const nearRows = shallowReactive(new Map<number, boolean>())
  const heights = seenHeights.get(list) ?? new Map<number, number>()
  seenHeights.set(list, heights)
  const ids = new WeakMap<Element, number>()

  // A screen's height more at both ends, so that a row is ready before it is seen. Only the newer margin counts in a
  // sheet, and together they would add up.
  const margin = '100% 0%'
  const isNewer = 'scrollMargin' in IntersectionObserver.prototype
  const observer = new IntersectionObserver(
    (changes) => {
      for (const { target, isIntersecting } of changes) {
        const id = ids.get(target)
        if (id !== undefined && (isIntersecting || nearRows.has(id))) nearRows.set(id, isIntersecting)
      }
    },
    isNewer ? { scrollMargin: margin } : { rootMargin: margin },
  )
  const measuring = new ResizeObserver((changes) => {
    for (const { target, contentRect } of changes) {
      const id = ids.get(target)
      if (id === undefined || !contentRect.height || !(target instanceof HTMLElement)) continue
      heights.set(id, contentRect.height)
      // The browser forgets it when the page is put away.
      target.style.setProperty('contain-intrinsic-block-size', `auto ${contentRect.height}px`)
    }
  })
  onScopeDispose(() => {
    observer.disconnect()
    measuring.disconnect()
  })

  const vNear: ObjectDirective<HTMLElement, Place> = {
    mounted(row, { value }) {
      ids.set(row, value.id)
      observer.observe(row)
      if (value.isBuilt) measuring.observe(row)
    },
    updated(row, { value, oldValue }) {
      if (value.isBuilt && !oldValue?.isBuilt) measuring.observe(row)
    },
    unmounted(row, { value }) {
      observer.unobserve(row)
      measuring.unobserve(row)
      ids.delete(row)
      nearRows.delete(value.id)
    },
  }

  return { nearRows, heightOf: (id: number) => heights.get(id) ?? guess, seenRows: heights.size, vNear }
}
