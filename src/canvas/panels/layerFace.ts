import type { CanvasLayer } from '@/ads/canvas/canvasDoc'
import { t } from '@/core/messages/catalog'
import type { IconName } from '@/ui/icons'

export const LAYER_ICONS = {
  text: 'type',
  image: 'image',
  rect: 'layers',
} as const satisfies Record<CanvasLayer['type'], IconName>

/** What a layer is called in the list: by its own words, where it has any. */
export function layerLabel(layer: CanvasLayer): string {
  if (layer.type === 'text') return layer.text.trim() || t('canvasEd.defaultText')
  if (layer.role === 'artwork') return t('canvasEd.layerArtwork')
  return layer.name?.trim() || t(layer.type === 'image' ? 'canvasEd.layerImage' : 'canvasEd.layerRect')
}
