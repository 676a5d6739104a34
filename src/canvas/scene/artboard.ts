import Konva from 'konva/lib/Core.js'
import { Image as KonvaImage } from 'konva/lib/shapes/Image.js'
import { Rect } from 'konva/lib/shapes/Rect.js'
import type { CanvasDoc, CanvasLayer } from '@/ads/canvas/canvasDoc'
import type { ShownCanvas } from './canvasScene'
import { backgroundNodes, layerNode, type Drawing } from './layerNodes'

/** The whole canvas, or some layers of it, in the size in which it's saved. */
export function drawCanvas(
  doc: CanvasDoc,
  drawing: Drawing,
  { layers = doc.layers, hasBackground = true }: { layers?: CanvasLayer[]; hasBackground?: boolean } = {},
): HTMLCanvasElement {
  const { width, height } = doc
  const nodes = layers.filter(({ visible }) => visible).map((layer) => layerNode(layer, drawing))
  const group = new Konva.Group()
  group.add(...(hasBackground ? backgroundNodes(doc, drawing) : []), ...nodes)
  const canvas = group.toCanvas({ x: 0, y: 0, width, height, pixelRatio: 1 })
  group.destroy()
  return canvas
}

export interface Artboard {
  node: Konva.Group
  /** `arrivals` grows when a font or a picture has come that changes how the same document looks. */
  show(shown: ShownCanvas, arrivals: number): void
  hideSelected(isHidden: boolean): void
  destroy(): void
}

/**
 * The canvas as the editor shows it: all below the selected layer is one picture, all above it another. So a full
 * canvas follows the finger on a slow phone, and has the pixels that the display will show.
 */
export function openArtboard(pictures: Drawing['pictures']): Artboard {
  const backdrop = new Rect({
    shadowColor: 'rgba(15, 23, 42, 0.16)',
    shadowBlur: 40,
    shadowOffsetY: 12,
  })
  const below = sheet()
  const above = sheet()
  const selected = new Konva.Group()
  const page = new Konva.Group().add(below.node, selected, above.node)
  let selectedLook = ''

  function showSelected(layer: CanvasLayer | undefined, drawing: Drawing, arrivals: number): void {
    if (!layer) {
      selectedLook = ''
      selected.destroyChildren()
      return
    }
    const { x, y, rotation, ...rest } = layer
    const look = JSON.stringify([arrivals, rest])
    const [node] = selected.getChildren()
    if (look !== selectedLook || !node) {
      selectedLook = look
      selected.destroyChildren()
      selected.add(layerNode(layer, drawing))
    } else if (node.x() !== x || node.y() !== y || node.rotation() !== rotation) {
      if (!node.isCached()) node.cache({ pixelRatio: 1 })
      node.setAttrs({ x, y, rotation })
    }
  }

  return {
    node: new Konva.Group({ listening: false }).add(backdrop, page),
    show({ doc, selectedId, isPreview }, arrivals) {
      const { width, height, background, backgroundImage, layers } = doc
      const drawing = { pictures, showsSlots: !isPreview }
      const place = layers.findIndex(({ id }) => id === selectedId)
      const under = place < 0 ? layers : layers.slice(0, place)
      const over = place < 0 ? [] : layers.slice(place + 1)
      backdrop.setAttrs({ width, height, fill: background })
      page.clip({ x: 0, y: 0, width, height })
      const common = [arrivals, isPreview, width]
      below.show([common, background, backgroundImage, under], () =>
        drawCanvas(doc, drawing, { layers: under }),
      )
      above.show([common, over], () =>
        over.length ? drawCanvas(doc, drawing, { layers: over, hasBackground: false }) : null,
      )
      showSelected(layers[place], drawing, arrivals)
    },
    hideSelected: (isHidden) => void selected.visible(!isHidden),
    destroy() {
      below.clear()
      above.clear()
    },
  }
}

/** One picture of several layers. It's drawn anew only when what it shows has changed. */
function sheet() {
  const node = new KonvaImage({ image: undefined })
  let canvas: HTMLCanvasElement | null = null
  let look = ''

  function put(next: HTMLCanvasElement | null): void {
    // Safari runs out of memory when it has to find out by itself that a canvas isn't needed any more.
    if (canvas) Konva.Util.releaseCanvas(canvas)
    canvas = next
    node.image(next ?? undefined)
  }

  return {
    node,
    show(content: unknown, draw: () => HTMLCanvasElement | null): void {
      const next = JSON.stringify(content)
      if (next === look) return
      look = next
      put(draw())
    },
    clear: () => put(null),
  }
}
