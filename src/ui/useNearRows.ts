import { onScopeDispose, shallowReactive, type ObjectDirective } from 'vue'

/**
 * For lists that may grow long: tells which rows are near the screen, so that the others need no drawing. A row that
 * carries the directive with its id is true while it is near, false after that, and unknown before.
 */
export function useNearRows() {
  const nearRows = shallowReactive(new Map<number, boolean>())
  const ids = new WeakMap<Element, number>()
  const observer = new IntersectionObserver(
    (changes) => {
      for (const { target, isIntersecting } of changes) {
        const id = ids.get(target)
        if (id !== undefined && (isIntersecting || nearRows.has(id))) nearRows.set(id, isIntersecting)
      }
    },
    // A screen's height more at both ends, so that a row is ready before it is seen.
    { rootMargin: '100% 0%' },
  )
  // The browser forgets how high a row was when its page is put away, and the way back would end at another row. Hence
  // each is laid out once before it may be skipped.
  const heights = new ResizeObserver((changes) => {
    for (const { target, contentRect } of changes) {
      if (!contentRect.height || !(target instanceof HTMLElement)) continue
      target.style.setProperty('contain-intrinsic-block-size', `auto ${contentRect.height}px`)
      target.style.removeProperty('content-visibility')
    }
  })
  onScopeDispose(() => {
    observer.disconnect()
    heights.disconnect()
  })

  const vNear: ObjectDirective<HTMLElement, number> = {
    mounted(row, { value }) {
      ids.set(row, value)
      row.style.setProperty('content-visibility', 'visible')
      observer.observe(row)
      heights.observe(row)
    },
    unmounted(row, { value }) {
      observer.unobserve(row)
      heights.unobserve(row)
      ids.delete(row)
      nearRows.delete(value)
    },
  }

  return { nearRows, vNear }
}
