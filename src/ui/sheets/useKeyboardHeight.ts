import { nextTick, onBeforeUnmount, ref, watch, type Ref } from 'vue'

/** How much of the window a phone's keyboard covers. It is 0 where the window itself shrinks for the keyboard. */
export function coveredHeight(
  windowHeight: number,
  view: Pick<VisualViewport, 'height' | 'offsetTop' | 'scale'>,
): number {
  const isZoomed = view.scale > 1.01
  return isZoomed ? 0 : Math.max(0, Math.round(windowHeight - view.height - view.offsetTop))
}

/** Follows the keyboard while a panel is shown, and keeps the field that is typed in within sight. */
export function useKeyboardHeight(
  isShown: () => boolean,
  panel: Readonly<Ref<HTMLElement | null>>,
): Readonly<Ref<number>> {
  const height = ref(0)
  const view = window.visualViewport

  function measure(): void {
    if (view) height.value = coveredHeight(window.innerHeight, view)
  }

  async function resize(): Promise<void> {
    measure()
    await nextTick()
    const field = document.activeElement
    if (field !== panel.value && panel.value?.contains(field)) field?.scrollIntoView({ block: 'nearest' })
  }

  function stop(): void {
    view?.removeEventListener('resize', resize)
    view?.removeEventListener('scroll', measure)
    height.value = 0
  }

  watch(
    isShown,
    (shown) => {
      stop()
      if (!shown) return
      measure()
      view?.addEventListener('resize', resize)
      // iOS first shrinks the view and then moves it.
      view?.addEventListener('scroll', measure)
    },
    { immediate: true, flush: 'sync' },
  )
  onBeforeUnmount(stop)
  return height
}
