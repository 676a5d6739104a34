/*
 * The listeners here hang on one abort signal and the floating layer hands back its own closer;
 * both are let go before unmount. Only Escape calls `close` with true, to ask for the focus back
 * at the trigger.
 */
import { onBeforeUnmount, type Ref } from 'vue'
import { openFloatingLayer } from '@/ui/menus/floatingLayer'

interface PanelClosingOptions {
  id: string
  trigger: () => HTMLElement
  panel: Readonly<Ref<HTMLElement | null>>
  close: (focusTrigger: boolean) => void
}

/** Closes a select's panel on Escape, a press elsewhere, the end of its sheet or the opening of another select. */
export function usePanelClosing({ id, trigger, panel, close }: PanelClosingOptions): void {
  const listening = new AbortController()
  const { signal } = listening

  function onPress({ target }: Event): void {
    const isOurs = target instanceof Node && (panel.value?.contains(target) || trigger().contains(target))
    if (!isOurs) close(false)
  }

  function onSelectOpen(event: Event): void {
    // An event that carries this select's own id leaves it open.
    if (event instanceof CustomEvent && event.detail !== id) close(false)
  }

  // Capture hears the press even if a handler further in stops it from bubbling.
  document.addEventListener('pointerdown', onPress, { capture: true, signal })
  window.addEventListener('ui-select-open', onSelectOpen, { signal })
  const closeLayer = openFloatingLayer({
    anchor: trigger,
    close: () => close(false),
    escape: () => close(true),
  })
  onBeforeUnmount(() => {
    listening.abort()
    closeLayer()
  })
}
