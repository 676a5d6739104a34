import { roundToTenth, type CanvasLayer, type LayerChange, type Size } from '@/ads/canvas/canvasDoc'

/** In percent of the canvas, so that 50 is its middle. */
export interface LayerPlace {
  across: number
  down: number
  width: number
}

export function placeOf(layer: CanvasLayer, canvas: Size): LayerPlace {
  const toMiddle = turned(layer.width / 2, layer.height / 2, layer.rotation)
  return {
    across: ((layer.x + toMiddle.x) / canvas.width) * 100,
    down: ((layer.y + toMiddle.y) / canvas.height) * 100,
    width: (layer.width / canvas.width) * 100,
  }
}

/** What brings a layer to another place. Its middle stays where it is when it grows; only a text keeps its height. */
export function placed(layer: CanvasLayer, canvas: Size, wanted: Partial<LayerPlace>): LayerChange {
  const now = placeOf(layer, canvas)
  const to = { ...now, ...wanted }
  const width = (to.width / 100) * canvas.width
  const height = layer.type === 'text' ? layer.height : (layer.height * width) / layer.width
  const growth = turned((layer.width - width) / 2, (layer.height - height) / 2, layer.rotation)
  return {
    x: roundToTenth(layer.x + growth.x + ((to.across - now.across) / 100) * canvas.width),
    y: roundToTenth(layer.y + growth.y + ((to.down - now.down) / 100) * canvas.height),
    width: roundToTenth(width),
    height: roundToTenth(height),
  }
}

function turned(x: number, y: number, degrees: number): { x: number; y: number } {
  const angle = (degrees * Math.PI) / 180
  return {
    x: x * Math.cos(angle) - y * Math.sin(angle),
    y: x * Math.sin(angle) + y * Math.cos(angle),
  }
}
