import type { CanvasLayer } from '@/ads/canvas/canvasDoc'
import { stableStringify } from '@/core/stableStringify'
import { layerNode, type ContentNode, type Drawing } from './layerNodes'

/** A layer that is ready to be drawn. The same node means the same look, wherever the layer lies. */
export interface Piece {
  layer: CanvasLayer
  node: ContentNode
}

interface Kept extends Piece {
  look: string
  picture: unknown
}

/** Keeps what was worked out for a layer, such as its lines or the tone of its picture, until that changes. */
export function layerPieces() {
  let kept = new Map<string, Kept>()

  function pieceOf(layer: CanvasLayer, drawing: Drawing, fonts: number): Kept {
    const { x: _x, y: _y, rotation: _rotation, ...rest } = layer
    const picture = layer.type === 'image' && layer.src ? drawing.pictures.find(layer) : 'empty'
    const isMarked = typeof picture === 'string' && drawing.showsSlots
    const look = stableStringify([rest, isMarked, layer.type === 'text' && fonts])
    const before = kept.get(layer.id)
    if (before?.look === look && before.picture === picture) return { ...before, layer }
    before?.node.destroy()
    return { layer, node: layerNode(layer, drawing), look, picture }
  }

  return {
    /** `fonts` grows when one has come that changes how the same text looks. */
    of(layers: readonly CanvasLayer[], drawing: Drawing, fonts: number): readonly Piece[] {
      const pieces = layers.map((layer) => pieceOf(layer, drawing, fonts))
      const next = new Map(pieces.map((piece) => [piece.layer.id, piece]))
      for (const [id, { node }] of kept) if (!next.has(id)) node.destroy()
      kept = next
      return pieces
    },
    clear() {
      for (const { node } of kept.values()) node.destroy()
      kept.clear()
    },
  }
}
