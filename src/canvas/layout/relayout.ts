/*
 * Lays a document out anew for another page size, without changing the order of its layers. Layers
 * that cover the old page are stretched over the new one, while the rest move as one block, scaled
 * and centred. The block is measured from visible content only, yet hidden layers get the same
 * move and so keep their place relative to it.
 */
import {
  CANVAS_SIZES,
  clampNumber,
  roundToTenth,
  type CanvasBox,
  type CanvasDoc,
  type CanvasLayer,
  type CanvasOrientation,
  type Size,
} from '@/ads/canvas/canvasDoc'
import { plainCopy } from '@/core/records'

/** A picture or panel that is the page rather than something on it. */
function isFullBleed({ role, width, height, rotation }: CanvasLayer, page: Size): boolean {
  // On a page of 1080 by 1920 the area must reach 1,762,560, so a panel of 1000 by 1840 counts.
  const covers = width * height >= 0.85 * page.width * page.height
  return (role === 'artwork' || role === 'decor') && covers && Math.abs(rotation) < 1
}

function isSeen(layer: CanvasLayer): boolean {
  return layer.visible && !(layer.type === 'text' && !layer.text.trim())
}

/** Keeps its narrowest margin on all sides. */
function spread({ x, y, width, height }: CanvasBox, from: Size, to: Size): CanvasBox {
  const gaps = [x, from.width - x - width, y, from.height - y - height]
  // A layer that reaches beyond the page has a negative gap; it gets margin 0 and fills the new
  // page exactly.
  const margin = Math.round(Math.max(0, Math.min(...gaps)))
  return {
    x: margin,
    y: margin,
    width: Math.max(64, to.width - 2 * margin),
    height: Math.max(64, to.height - 2 * margin),
  }
}

/**
 * Needs at least one box, as the minimum of none is Infinity. The lower limit of 1 keeps moverOf
 * from dividing by zero.
 */
function boundsOf(boxes: readonly CanvasBox[]): CanvasBox {
  const x = Math.min(...boxes.map((box) => box.x))
  const y = Math.min(...boxes.map((box) => box.y))
  const right = Math.max(...boxes.map((box) => box.x + box.width))
  const bottom = Math.max(...boxes.map((box) => box.y + box.height))
  return { x, y, width: Math.max(1, right - x), height: Math.max(1, bottom - y) }
}

/** Moves and scales layers as one block into the middle of the page. */
function moverOf(block: CanvasBox, page: Size) {
  // The tighter side decides: a block of 1000 by 1840 on 1920 by 1080 gets min(1.77, 0.54, 1.35) =
  // 0.54, which puts it at left 690 and top 43.2.
  const scale = Math.min((0.92 * page.width) / block.width, (0.92 * page.height) / block.height, 1.35)
  const left = (page.width - block.width * scale) / 2
  const top = (page.height - block.height * scale) / 2

  return (layer: CanvasLayer): CanvasLayer => {
    const moved = {
      ...layer,
      x: roundToTenth(left + (layer.x - block.x) * scale),
      y: roundToTenth(top + (layer.y - block.y) * scale),
      width: Math.max(24, roundToTenth(layer.width * scale)),
      height: Math.max(24, roundToTenth(layer.height * scale)),
    }
    if (moved.type !== 'text') return moved
    const fontSize = Math.round(clampNumber(moved.fontSize * scale, 18, 220))
    // The upper limit is the new font size, so the minimum never exceeds it.
    const minFontSize = Math.round(clampNumber(moved.minFontSize * scale, 14, fontSize))
    return { ...moved, fontSize, minFontSize }
  }
}

/** The document in the other orientation; one that already lies so comes back as it is. */
export function relayoutForOrientation(doc: CanvasDoc, orientation: CanvasOrientation): CanvasDoc {
  const copy = plainCopy(doc)
  const { width, height } = CANVAS_SIZES[orientation]
  if (copy.orientation === orientation && copy.width === width && copy.height === height) return copy

  const page = { width, height }
  // Both checks for full-bleed layers measure against the old page, because the layers still have
  // their old boxes.
  const content = copy.layers.filter((layer) => !isFullBleed(layer, doc) && isSeen(layer))
  // Without visible content there is no block to measure, so layers that are not full-bleed stay
  // put.
  const move = content.length ? moverOf(boundsOf(content), page) : (layer: CanvasLayer) => layer
  const layers = copy.layers.map((layer) =>
    isFullBleed(layer, doc) ? { ...layer, ...spread(layer, doc, page) } : move(layer),
  )
  return { ...copy, orientation, width, height, layers }
}
