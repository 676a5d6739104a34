import { computed, onBeforeUnmount, ref, type Ref } from 'vue'
import { isRtl } from '@/core/messages/catalog'
import { onMovement } from '@/ui/menus/floatingLayer'
import { LIST_HEIGHT, placeSelect, selectBounds, visibleWindow, type SelectPlacement } from './placeSelect'

interface PanelPlaceOptions {
  trigger: () => HTMLElement
  panel: Readonly<Ref<HTMLElement | null>>
  list: Readonly<Ref<HTMLElement | null>>
  minWidth: () => number
  /** The trigger has left the window. */
  onGone: () => void
}

/** Keeps a select's panel at its trigger and on the screen. `position` is its style. */
export function usePanelPlace({ trigger, panel, list, minWidth, onGone }: PanelPlaceOptions) {
  const placement = ref<SelectPlacement>({ top: 0, left: 0, width: 0, maxHeight: 294, up: false })

  const position = computed(() => {
    const { top, left, width, maxHeight, up } = placement.value
    return {
      left: `${left}px`,
      width: `${width}px`,
      maxHeight: `${maxHeight}px`,
      // Upwards it hangs by its bottom edge, so that a list that gets shorter stays at the trigger.
      ...(up ? { bottom: `${window.innerHeight - top}px` } : { top: `${top}px` }),
    }
  })

  function place(): void {
    const box = trigger().getBoundingClientRect()
    if (box.bottom < 0 || box.top > window.innerHeight) return onGone()
    const surroundings = trigger().closest('.ui-sheet__panel') ?? document.body
    placement.value = placeSelect({
      trigger: box,
      bounds: selectBounds(visibleWindow(), surroundings.getBoundingClientRect()),
      minWidth: minWidth(),
      height: fullHeight(),
      isRtl: isRtl.value,
    })
  }

  function fullHeight(): number | null {
    if (!panel.value || !list.value) return null
    const cutOff = Math.min(list.value.scrollHeight, LIST_HEIGHT) - list.value.clientHeight
    return panel.value.offsetHeight + cutOff
  }

  place()
  onBeforeUnmount(
    onMovement(({ target }) => {
      const isOwnList = target instanceof Element && panel.value?.contains(target)
      if (!isOwnList) place()
    }),
  )
  return { position, isUp: computed(() => placement.value.up), place }
}
