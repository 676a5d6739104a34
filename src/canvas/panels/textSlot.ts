import type { CanvasDoc, CanvasTextLayer } from '@/ads/canvas/canvasDoc'

/** A text that an ad usually has, with a row of its own in the list of its texts. */
export type TextSlot = 'headline' | 'sellingPoints' | 'price'

/** The text that stands in a slot: one that the merchant may change, else a locked one. */
export function layerInSlot(doc: CanvasDoc, slot: TextSlot): CanvasTextLayer | undefined {
  const texts = doc.layers.filter(
    (layer): layer is CanvasTextLayer => layer.type === 'text' && layer.role === slot && layer.visible,
  )
  return texts.find((layer) => !layer.lockedForMerchant) ?? texts.find(({ text }) => text.trim())
}
