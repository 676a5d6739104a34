/*
 * Runs the panel under the filter buttons, with at most one group open and a draft of the choices.
 * Opening copies the applied filters into the draft, measures the bar, hands its lower edge to the
 * styles and registers a floating layer. Choosing and resetting change only the draft, so the
 * caller has to read `choices` to apply them. Closing leaves the draft in place, and the next
 * opening overwrites it.
 */
import { nextTick, onBeforeUnmount, onDeactivated, ref, type Ref } from 'vue'
import { openFloatingLayer } from '@/ui/menus/floatingLayer'
import { FILTER_GROUPS, type FilterChoices, type FilterGroupId } from './filterGroups'

interface FilterPanel {
  openGroup: Ref<FilterGroupId | null>
  /** What is chosen in the panel and not applied yet. */
  choices: Ref<FilterChoices>
  toggle: (group: FilterGroupId, trigger: HTMLElement) => Promise<void>
  /** Closes without applying anything. */
  close: (returnsFocus?: boolean) => void
  choose: (value: FilterChoices[keyof FilterChoices]) => void
  reset: () => void
}

const SCROLL_LOCK = 'tpl-scroll-lock'
/** Below the buttons there must be room for a panel. */
const PANEL_ROOM = 260

/** The panel that opens under the filter buttons, one group of choices at a time. */
export function useFilterPanel(bar: () => HTMLElement | null, applied: () => FilterChoices): FilterPanel {
  const openGroup = ref<FilterGroupId | null>(null)
  const choices = ref(applied())
  let trigger: HTMLElement | null = null
  let closeLayer = () => {}

  const group = () => FILTER_GROUPS.find(({ id }) => id === openGroup.value)

  function close(returnsFocus = false): void {
    if (!openGroup.value) return
    // Cleared before the layer is closed, so a `close` called back meanwhile ends at the check
    // above.
    openGroup.value = null
    closeLayer()
    document.documentElement.classList.remove(SCROLL_LOCK)
    if (returnsFocus) trigger?.focus({ preventScroll: true })
  }

  async function toggle(id: FilterGroupId, pressed: HTMLElement): Promise<void> {
    const isOpen = openGroup.value === id
    // The old layer has to go before `closeLayer` is overwritten below. Focus returns only when
    // the open group's own button was pressed.
    close(isOpen)
    const element = bar()
    if (isOpen || !element) return
    trigger = pressed
    const { top, bottom } = element.getBoundingClientRect()
    // In a window 800 px high, a bar ending below 540 is scrolled to 8 px from the top, which is
    // why the edge is measured again afterwards.
    if (bottom > window.innerHeight - PANEL_ROOM) window.scrollBy(0, top - 8)
    const edge = Math.max(0, element.getBoundingClientRect().bottom)
    element.style.setProperty('--tpl-panel-top', `${edge}px`)
    choices.value = applied()
    openGroup.value = id
    closeLayer = openFloatingLayer({
      anchor: bar,
      close: () => close(),
      escape: () => close(true),
    })
    document.documentElement.classList.add(SCROLL_LOCK)
    await nextTick()
    element.querySelector<HTMLElement>('[data-filter-panel] button')?.focus({ preventScroll: true })
  }

  function set(value: FilterChoices[keyof FilterChoices] | undefined): void {
    const field = group()?.field
    if (field) choices.value = { ...choices.value, [field]: value }
  }

  onDeactivated(() => close())
  onBeforeUnmount(() => close())

  return {
    openGroup,
    choices,
    toggle,
    close,
    choose(value) {
      // With no group open `field` is undefined and `set` changes nothing.
      const { field, options, isPlain } = group() ?? {}
      // A second press takes a choice back.
      set(field && choices.value[field] === value && !isPlain ? options?.[0]?.value : value)
    },
    reset: () => set(group()?.options[0]?.value),
  }
}
