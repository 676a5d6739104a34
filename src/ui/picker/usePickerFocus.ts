/*
 * Ties the focus and the document's listeners to a picker's open state, which stays with its
 * owner: the code here asks for a change through `setOpen`, and a watcher on `isOpen` does the
 * rest. On opening, that watcher starts listening, waits for the panel to be drawn and focuses an
 * option or the "add" button; on closing, it ends the listening. `close` hands the focus back to
 * the trigger, while a press elsewhere or a closing sheet leaves it alone.
 */
import { nextTick, onBeforeUnmount, ref, watch } from 'vue'
import { openFloatingLayer } from '@/ui/menus/floatingLayer'

type Aim = 'first' | 'last'

interface Picker {
  isOpen: () => boolean
  isDisabled: () => boolean
  setOpen: (open: boolean) => void
  /** What holds the picker and those beside it; a press elsewhere closes it. */
  root: () => HTMLElement | null
  trigger: () => HTMLElement | null
  options: () => readonly HTMLElement[]
  selectedIndex: () => number
  addButton: () => HTMLElement | null
}

/** The list moves by as little as shows the option whole, and the page stays. */
function showInList(option: HTMLElement): void {
  const list = option.parentElement
  if (!list) return
  const { top, bottom } = option.getBoundingClientRect()
  const seen = list.getBoundingClientRect()
  // An option 10 above the visible part gives −10 and scrolls up; otherwise the first term is 0
  // and `||` goes on to what sticks out below.
  list.scrollTop += Math.min(top - seen.top, 0) || Math.max(bottom - seen.bottom, 0)
}

/** Moves the focus between the picker's button, its options and its "add" button, and closes it from outside. */
export function usePickerFocus(picker: Picker) {
  /** The option that Tab reaches; −1 for none. */
  const active = ref(-1)
  // Carries the wanted end of the list from the trigger's key to the watcher, which uses it once.
  let aim: Aim | undefined

  function focusOption(index: number): void {
    const option = picker.options()[index]
    option?.focus({ preventScroll: true })
    if (option) showInList(option)
  }
  const indexOf = (wanted: Aim) => (wanted === 'first' ? 0 : picker.options().length - 1)

  function close(): void {
    picker.setOpen(false)
    picker.trigger()?.focus({ preventScroll: true })
  }

  function toggle(): void {
    if (picker.isDisabled()) return
    if (picker.isOpen()) close()
    else picker.setOpen(true)
  }

  const triggerAims: Readonly<Record<string, Aim>> = {
    ArrowDown: 'first',
    Home: 'first',
    ArrowUp: 'last',
    End: 'last',
  }
  function pressOnTrigger(event: KeyboardEvent): void {
    const wanted = triggerAims[event.key]
    if (!wanted || picker.isDisabled()) return
    event.preventDefault()
    // The watcher does not run for a picker that is open already, so the focus moves here.
    if (picker.isOpen()) return focusOption(indexOf(wanted))
    aim = wanted
    picker.setOpen(true)
  }

  function pressInPanel(event: KeyboardEvent): void {
    const count = picker.options().length
    // With five options, ArrowUp from 0 gives (0 − 1 + 5) % 5 = 4, and so does −1, which is raised
    // to 0 first. An empty list gives NaN, but the check on `count` returns before it is used.
    const targets: Record<string, number> = {
      Home: 0,
      End: count - 1,
      ArrowDown: (active.value + 1) % count,
      ArrowUp: (Math.max(active.value, 0) - 1 + count) % count,
    }
    const target = targets[event.key]
    if (!count || target === undefined) return
    event.preventDefault()
    focusOption(target)
  }

  function holdFocus(event: KeyboardEvent): void {
    if (event.key !== 'Tab') return
    event.preventDefault()
    // The root may hold several pickers, so Tab also reaches the triggers beside this one.
    const triggers = picker.root()?.querySelectorAll<HTMLElement>('[aria-haspopup="dialog"]') ?? []
    const ring = [...triggers, picker.options()[active.value], picker.addButton()].filter(
      (element) => element && !element.matches(':disabled'),
    )
    const place = ring.findIndex((element) => element === document.activeElement)
    // Shift+Tab from the first place gives −1, which `at` reads as the last. From outside the
    // ring, Tab starts at 0.
    const next = event.shiftKey ? (place < 0 ? -1 : place - 1) : (place + 1) % ring.length
    ring.at(next)?.focus()
  }
  function pointAnywhere({ target }: PointerEvent): void {
    // Not `close()`, which would pull the focus back from what was pressed.
    if (target instanceof Node && !picker.root()?.contains(target)) picker.setOpen(false)
  }

  let stopListening = () => {}
  function listen(): void {
    const listening = new AbortController()
    const options = { capture: true, signal: listening.signal }
    document.addEventListener('keydown', holdFocus, options)
    document.addEventListener('pointerdown', pointAnywhere, options)
    const closeLayer = openFloatingLayer({
      anchor: picker.trigger,
      close: () => picker.setOpen(false),
      escape: close,
    })
    stopListening = () => {
      listening.abort()
      closeLayer()
    }
  }

  watch(
    picker.isOpen,
    async (isOpen) => {
      active.value = -1
      // Ends the earlier listening first, so two sets of listeners never run side by side.
      stopListening()
      if (!isOpen) return
      listen()
      const wanted = aim
      aim = undefined
      await nextTick()
      // It may have been closed again during the tick.
      if (!picker.isOpen()) return
      if (picker.options().length) focusOption(wanted ? indexOf(wanted) : Math.max(picker.selectedIndex(), 0))
      else picker.addButton()?.focus({ preventScroll: true })
    },
    { immediate: true },
  )
  watch(picker.isDisabled, (isDisabled) => {
    if (isDisabled && picker.isOpen()) picker.setOpen(false)
  })
  onBeforeUnmount(() => stopListening())

  return { active, close, toggle, pressOnTrigger, pressInPanel }
}
