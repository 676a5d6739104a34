import { nextTick, onBeforeUnmount, watch, type Ref } from 'vue'
import { holdInert } from '@/core/inert'
import { noteArrival } from '@/ui/gestures/arrivals'
import { focusHeadingOf, isFocusLost, partsAround } from '@/ui/focusHeading'
import { isForInputMethod } from '@/ui/gestures/inputMethod'
import { closeFloatingLayersIn, hasFloatingLayer } from './floatingLayers'
import { trappedFocus } from './focusTrap'
import { injectSheetNavigation, sheetNavigationOfPage, type SheetNavigation } from './sheetNavigation'
import { isTopSheet, pushSheet, removeSheet } from './sheetStack'

export interface SheetStackOptions {
  show: () => boolean
  /** The dialog element that keeps the focus. */
  panel: Readonly<Ref<HTMLElement | null>>
  /** Whether Escape may close the sheet. */
  closable: () => boolean
  /** Whether going back in the history may close the sheet. The widget kit's own option for this stays off. */
  closeOnPopstate: () => boolean
  requestClose: () => void | Promise<void>
  initialFocus?: () => HTMLElement | null | undefined
}

/** Where the focus goes back to, for each shown sheet. */
const openers = new Map<symbol, Element | null>()

/** Makes a panel one of the program's sheets: order, keys, focus and the way back follow from that. */
export function useSheetStack(options: SheetStackOptions): {
  id: symbol
  navigation: SheetNavigation | null
} {
  const id = Symbol('sheet')
  const ownPage = injectSheetNavigation()
  let navigation = ownPage
  let releasePage = () => {}
  let partsOfOpener: Element[] = []

  function open(): void {
    openers.set(id, document.activeElement)
    partsOfOpener = partsAround(document.activeElement)
    // Screen readers on phones walk past aria-modal into the page behind.
    releasePage = holdInert()
    const isFixed = () => !options.closeOnPopstate() || !options.closable()
    // A question that nobody can close would hold the merchant on a page that is not its own.
    navigation = ownPage ?? (isFixed() ? null : sheetNavigationOfPage())
    navigation?.open({
      id,
      close: () => (isFixed() ? undefined : options.requestClose()),
      isFixed,
    })
    pushSheet(id)
    document.addEventListener('keydown', onKeydown, true)
    // Only from now on: a leave guard may have opened the sheet in answer to the same step back.
    if (!navigation) window.addEventListener('popstate', onPopstate)
    void nextTick(() => {
      noteArrival(options.panel.value)
      if (!options.show() || !isTopSheet(id)) return
      const target = options.initialFocus?.() ?? options.panel.value
      target?.focus({ preventScroll: true })
    })
  }

  function close(): void {
    closeFloatingLayersIn(options.panel.value)
    navigation?.remove(id)
    const wasTop = removeSheet(id)
    document.removeEventListener('keydown', onKeydown, true)
    window.removeEventListener('popstate', onPopstate)
    releasePage()
    const opener = openers.get(id)
    // What was done in it may have changed the page below, which comes up under the finger.
    if (openers.delete(id)) noteArrival(document.body)
    if (opener instanceof HTMLElement && wasTop) {
      const parts = opener.isConnected ? partsAround(opener) : partsOfOpener
      opener.focus({ preventScroll: true })
      void nextTick(() => opener.isConnected || goOnIn(parts))
    }
    // A question above may have closed this sheet, and must not lead back into it.
    for (const [above, from] of openers) {
      if (opener && options.panel.value?.contains(from)) openers.set(above, opener)
    }
  }

  /** What was done in the sheet has put the button away that had opened it. */
  function goOnIn(parts: readonly Element[]): void {
    const isHere = options.panel.value?.contains(document.activeElement)
    if (isHere || isFocusLost()) focusHeadingOf(parts)
  }

  function onPopstate(): void {
    if (options.closeOnPopstate()) void options.requestClose()
  }

  function onKeydown(event: KeyboardEvent): void {
    if (!options.show() || !isTopSheet(id) || hasFloatingLayer()) return
    if (isForInputMethod(event)) return
    if (event.key === 'Escape' && options.closable()) {
      event.preventDefault()
      event.stopImmediatePropagation()
      void options.requestClose()
    }
    if (event.key === 'Tab' && options.panel.value) {
      const target = trappedFocus(options.panel.value, event.shiftKey)
      if (!target) return
      event.preventDefault()
      target.focus()
    }
  }

  // At the change itself and not at the next render, so that the stack keeps the order in which sheets were shown.
  watch(
    options.show,
    (show, before) => {
      if (show) open()
      else if (before) close()
    },
    { immediate: true, flush: 'sync' },
  )
  onBeforeUnmount(close)

  return { id, navigation: ownPage }
}
