import { onBeforeUnmount, ref, watch, type Ref } from 'vue'

/** How much of the window a phone's keyboard covers. It is 0 where the window itself shrinks for the keyboard. */
export function coveredHeight(
  windowHeight: number,
  view: Pick<VisualViewport, 'height' | 'offsetTop' | 'scale'>,
): number {
  const isZoomed = view.scale > 1.01
  return isZoomed ? 0 : Math.max(0, Math.round(windowHeight - view.height - view.offsetTop))
}

/** Follows the keyboard while `isWatching`; its coming and going calls `onChange` after the new height is known. */
export function useKeyboardHeight(isWatching: () => boolean): Ref<number> {
  const height = ref(0)
  const view = window.visualViewport

  function measure(): void {
    if (view) height.value = coveredHeight(window.innerHeight, view)
  }
  function stop(): void {
    view?.removeEventListener('resize', measure)
    view?.removeEventListener('scroll', measure)
    height.value = 0
  }

  watch(
    isWatching,
    (watching) => {
      stop()
      if (!watching) return
      measure()
      view?.addEventListener('resize', measure)
      view?.addEventListener('scroll', measure)
    },
    { immediate: true },
  )
  onBeforeUnmount(stop)
  return height
}
