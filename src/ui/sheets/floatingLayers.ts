/** An open menu or select. It takes Escape and Tab before any sheet and closes with the sheet it hangs in. */
export interface FloatingLayer {
  id: PropertyKey
  anchor: () => Element | null | undefined
  close: () => void
}

export const floatingLayers: FloatingLayer[] = []

export function registerFloatingLayer(layer: FloatingLayer): void {
  unregisterFloatingLayer(layer.id)
  floatingLayers.push(layer)
}

export function unregisterFloatingLayer(id: PropertyKey): void {
  const index = floatingLayers.findIndex((layer) => layer.id === id)
  if (index >= 0) floatingLayers.splice(index, 1)
}

export function hasFloatingLayer(): boolean {
  return floatingLayers.length > 0
}

export function closeFloatingLayersIn(element: Element | null | undefined): void {
  if (!element) return
  for (const layer of [...floatingLayers]) {
    const anchor = layer.anchor()
    if (anchor && element.contains(anchor)) layer.close()
  }
}
