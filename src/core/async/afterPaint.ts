import { shallowRef, watch, type ShallowRef } from 'vue'

/** Waits until the screen has shown what has changed so far. */
export function afterPaint(): Promise<void> {
  return new Promise((shown) => requestAnimationFrame(() => setTimeout(shown)))
}

/**
 * A value as it is once the screen has shown what changed it, so that a letter of a search stands before the long
 * list that it narrows. Of several changes in between only the last is drawn.
 */
export function useAfterPaint<T>(source: () => T): Readonly<ShallowRef<T>> {
  const value = shallowRef(source())
  let isWaiting = false
  watch(source, async () => {
    if (isWaiting) return
    isWaiting = true
    await afterPaint()
    isWaiting = false
    value.value = source()
  })
  return value
}
