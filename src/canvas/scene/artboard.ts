import Konva from 'konva/lib/Core.js'
import { Image as KonvaImage } from 'konva/lib/shapes/Image.js'
import { Rect } from 'konva/lib/shapes/Rect.js'
import type { CanvasDoc, CanvasLayer } from '@/ads/canvas/canvasDoc'
import { stableStringify } from '@/core/stableStringify'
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
  /** From bottom to top. */
  readonly layers: readonly Konva.Layer[]
  /** `arrivals` grows when a font or a picture has come that changes how the same document looks. */
  show(shown: ShownCanvas, arrivals: number): void
  hideSelected(isHidden: boolean): void
  destroy(): void
}

/** The canvas' shadow is drawn in pixels of this size. What throws it ends under the canvas by as much. */
const EDGE = 10

/**
 * The canvas as the editor shows it: all below the selected layer is one picture, all above it another, each on a
 * sheet of its own. So a full canvas follows the finger on a slow phone: only the sheet between them is drawn anew.
 * The pictures have the pixels that the display will show.
 */
export function openArtboard(pictures: Drawing['pictures']): Artboard {
  const backdrop = new Rect({
    x: EDGE,
    y: EDGE,
    shadowColor: 'rgba(15, 23, 42, 0.16)',
    shadowBlur: 40,
    shadowOffsetY: 12,
  })
  const below = sheet()
  const above = sheet()
  const selected = new Konva.Group()
  const layers = [[backdrop, below.node], [selected], [above.node]].map((nodes) =>
    new Konva.Layer({ listening: false }).add(...nodes),
  )
  let selectedLook = ''

  function showSelected(layer: CanvasLayer | undefined, drawing: Drawing, arrivals: number): void {
    if (!layer) {
      selectedLook = ''
      selected.destroyChildren()
      return
    }
    const { x, y, rotation, ...rest } = layer
    const look = stableStringify([arrivals, rest])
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
    layers,
    show({ doc, selectedId, isPreview }, arrivals) {
      const { width, height, background, backgroundImage } = doc
      const drawing = { pictures, showsSlots: !isPreview }
      const place = doc.layers.findIndex(({ id }) => id === selectedId)
      const under = place < 0 ? doc.layers : doc.layers.slice(0, place)
      const over = place < 0 ? [] : doc.layers.slice(place + 1)
      const size = { width: width - 2 * EDGE, height: height - 2 * EDGE }
      if (backdrop.width() !== size.width || backdrop.fill() !== background) {
        backdrop
          .clearCache()
          .setAttrs({ ...size, fill: background })
          .cache({ pixelRatio: 1 / EDGE })
      }
      selected.clip({ x: 0, y: 0, width, height })
      const common = [arrivals, isPreview, width]
      below.show([...common, background, backgroundImage, ...under], () =>
        drawCanvas(doc, drawing, { layers: under }),
      )
      above.show([...common, ...over], () =>
        over.length ? drawCanvas(doc, drawing, { layers: over, hasBackground: false }) : null,
      )
      showSelected(doc.layers[place], drawing, arrivals)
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
  let content: readonly unknown[] = []
  let look = ''

  function put(next: HTMLCanvasElement | null): void {
    // Safari runs out of memory when it has to find out by itself that a canvas isn't needed any more.
    if (canvas) Konva.Util.releaseCanvas(canvas)
    canvas = next
    node.image(next ?? undefined)
  }

  return {
    node,
    /** The controller replaces a layer that changes, so that most calls needn't look into it. */
    show(next: readonly unknown[], draw: () => HTMLCanvasElement | null): void {
      const isSame = next.length === content.length && next.every((part, place) => part === content[place])
      content = next
      if (isSame) return
      const nextLook = stableStringify(next)
      if (nextLook === look) return
      look = nextLook
      put(draw())
    },
    clear: () => put(null),
  }
}
