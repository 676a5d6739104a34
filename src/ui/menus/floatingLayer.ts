import { isForInputMethod } from '@/ui/gestures/inputMethod'
import { registerFloatingLayer, unregisterFloatingLayer } from '@/ui/sheets/floatingLayers'

interface OpenLayer {
  anchor: () => Element | null
  /** The sheet around the anchor closes, and the layer with it. */
  close: () => void
  escape: () => void
}

/** Gives an open menu or select the keys before any sheet below it. Call the result when it closes. */
export function openFloatingLayer({ anchor, close, escape }: OpenLayer): () => void {
  const id = Symbol('layer')
  const listening = new AbortController()

  function onKeydown(event: KeyboardEvent): void {
    if (event.key !== 'Escape' || isForInputMethod(event)) return
    event.preventDefault()
    event.stopImmediatePropagation()
    escape()
  }

  registerFloatingLayer({ id, anchor, close })
  document.addEventListener('keydown', onKeydown, { capture: true, signal: listening.signal })
  return () => {
    unregisterFloatingLayer(id)
    listening.abort()
  }
}

/** Calls `place` whenever something moves that a layer may hang from. Call the result to end it. */
export function onMovement(place: (event: Event) => void): () => void {
  const listening = new AbortController()
  const { signal } = listening
  window.addEventListener('resize', place, { signal })
  document.addEventListener('scroll', place, { capture: true, passive: true, signal })
  // On an iPhone the keyboard changes nothing but the view.
  window.visualViewport?.addEventListener('resize', place, { signal })
  window.visualViewport?.addEventListener('scroll', place, { signal })
  return () => listening.abort()
}
