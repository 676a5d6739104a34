import { nextTick, onBeforeUnmount, ref, watch } from 'vue'

type Aim = 'first' | 'last'

interface Picker {
  isOpen: () => boolean
  isDisabled: () => boolean
  setOpen: (open: boolean) => void
  root: () => HTMLElement | null
  trigger: () => HTMLElement | null
  options: () => readonly HTMLElement[]
  selectedIndex: () => number
  addButton: () => HTMLElement | null
}

/** Moves the focus between the picker's button, its options and its "add" button, and closes it from outside. */
export function usePickerFocus(picker: Picker) {
  /** The option that Tab reaches; −1 for none. */
  const active = ref(-1)
  let aim: Aim | undefined

  function focusOption(index: number): void {
    const option = picker.options()[index]
    option?.focus({ preventScroll: true })
    option?.scrollIntoView({ block: 'nearest' })
  }
  const indexOf = (wanted: Aim) => (wanted === 'first' ? 0 : picker.options().length - 1)

  function close(): void {
    picker.setOpen(false)
    picker.trigger()?.focus()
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
    if (picker.isOpen()) return focusOption(indexOf(wanted))
    aim = wanted
    picker.setOpen(true)
  }

  function pressInPanel(event: KeyboardEvent): void {
    const count = picker.options().length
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

  function pressAnywhere(event: KeyboardEvent): void {
    if (event.key === 'Escape') {
      event.preventDefault()
      event.stopPropagation()
      close()
    } else if (event.key === 'Tab') {
      event.preventDefault()
      const ring = [picker.trigger(), picker.options()[active.value], picker.addButton()].filter(
        (element) => element && !element.matches(':disabled'),
      )
      const place = ring.findIndex((element) => element === document.activeElement)
      const next = event.shiftKey ? (place < 0 ? -1 : place - 1) : (place + 1) % ring.length
      ring.at(next)?.focus()
    }
  }
  function pointAnywhere({ target }: PointerEvent): void {
    if (target instanceof Node && !picker.root()?.contains(target)) picker.setOpen(false)
  }

  function stopListening(): void {
    document.removeEventListener('keydown', pressAnywhere, true)
    document.removeEventListener('pointerdown', pointAnywhere, true)
  }
  watch(
    picker.isOpen,
    async (isOpen) => {
      active.value = -1
      stopListening()
      if (!isOpen) return
      document.addEventListener('keydown', pressAnywhere, true)
      document.addEventListener('pointerdown', pointAnywhere, true)
      const wanted = aim
      aim = undefined
      await nextTick()
      if (!picker.isOpen()) return
      if (picker.options().length) focusOption(wanted ? indexOf(wanted) : Math.max(picker.selectedIndex(), 0))
      else picker.addButton()?.focus()
    },
    { immediate: true },
  )
  watch(picker.isDisabled, (isDisabled) => {
    if (isDisabled && picker.isOpen()) picker.setOpen(false)
  })
  onBeforeUnmount(stopListening)

  return { active, close, toggle, pressOnTrigger, pressInPanel }
}
