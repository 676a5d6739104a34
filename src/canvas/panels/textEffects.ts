import type { CanvasTextLayer } from '@/ads/canvas/canvasDoc'

export const hasOutline = ({ stroke, strokeWidth = 0 }: CanvasTextLayer) => Boolean(stroke) && strokeWidth > 0

/** Light letters get a dark outline, all others a white one. */
export function outlineToggled(layer: CanvasTextLayer): Partial<CanvasTextLayer> {
  if (hasOutline(layer)) return { stroke: '', strokeWidth: 0 }
  return { stroke: layer.fill.toLowerCase() === '#ffffff' ? '#0f172a' : '#ffffff', strokeWidth: 6 }
}

export function highlightToggled({ highlightColor }: CanvasTextLayer): Partial<CanvasTextLayer> {
  return highlightColor
    ? { highlightColor: '', highlightRadius: 0 }
    : { highlightColor: '#ffdf65', highlightRadius: 24 }
}
