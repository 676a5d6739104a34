import type { CanvasDoc, CanvasTextLayer } from '@/ads/canvas/canvasDoc'

/** A text that an ad usually has, with a row of its own in the list of its texts. */
export type TextSlot = 'headline' | 'sellingPoints' | 'price'

/** The text that stands in a slot, if there is one that a merchant may change. */
export function layerInSlot(doc: CanvasDoc, slot: TextSlot): CanvasTextLayer | undefined {
  return doc.layers.find(
    (layer): layer is CanvasTextLayer =>
      layer.type === 'text' && layer.role === slot && layer.visible && !layer.lockedForMerchant,
  )
}
