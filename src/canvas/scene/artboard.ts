import Konva from 'konva/lib/Core.js'
import { Image as KonvaImage } from 'konva/lib/shapes/Image.js'
import { Rect } from 'konva/lib/shapes/Rect.js'
import type { CanvasDoc, Size } from '@/ads/canvas/canvasDoc'
import type { ShownCanvas } from './canvasScene'
import { backgroundFrame, backgroundNodes, layerNode, type ContentNode, type Drawing } from './layerNodes'
import { layerPieces, type Piece } from './layerPieces'

/** How many layers are drawn until a touch gets its turn. */
const STEP = 5

/** The whole canvas in the size in which it's saved. */
export async function drawCanvas(doc: CanvasDoc, drawing: Drawing): Promise<HTMLCanvasElement> {
  const layers = doc.layers.filter(({ visible }) => visible)
  const canvas = drawNodes(backgroundNodes(doc, drawing), doc)
  for (let start = 0; start < layers.length; start += STEP) {
    await new Promise((resolve) => setTimeout(resolve))
    const nodes = layers.slice(start, start + STEP).map((layer) => layerNode(layer, drawing))
    const part = drawNodes(nodes, doc)
    canvas.getContext('2d')?.drawImage(part, 0, 0)
    Konva.Util.releaseCanvas(part)
    for (const node of nodes) node.destroy()
  }
  return canvas
}

function drawNodes(nodes: readonly ContentNode[], { width, height }: Size): HTMLCanvasElement {
  const group = new Konva.Group().add(...nodes)
  const canvas = group.toCanvas({ x: 0, y: 0, width, height, pixelRatio: 1 })
  group.removeChildren()
  return canvas
}

export interface Artboard {
  /** From bottom to top. */
  readonly layers: readonly Konva.Layer[]
  /** `fonts` grows when one has come that changes how the same text looks. */
  show(shown: ShownCanvas, fonts: number): void
  hideSelected(isHidden: boolean): void
  destroy(): void
}

/** The canvas' shadow is drawn in pixels of this size. What throws it ends under the canvas by as much. */
const EDGE = 10

/** What a finger taps is marked first, and the canvas laid out around it when that is seen. */
const MARKED_AFTER = 100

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
  const pieces = layerPieces()
  let look: readonly unknown[] = []
  let layOut = () => {}
  let timer = 0

  function layOutNow(): void {
    clearTimeout(timer)
    layOut()
    layOut = () => {}
  }

  function showSelected(piece: Piece | undefined): void {
    if (!piece) return void selected.removeChildren()
    const { node, layer } = piece
    const { x, y, rotation } = layer
    if (node.getParent() !== selected) {
      selected.removeChildren()
      selected.add(placed(piece))
    } else if (node.x() !== x || node.y() !== y || node.rotation() !== rotation) {
      if (!node.isCached()) node.cache({ pixelRatio: 1 })
      node.setAttrs({ x, y, rotation })
    }
  }

  return {
    layers,
    show({ doc, selectedId, isPreview }, fonts) {
      const { width, height, background, backgroundImage } = doc
      const drawing = { pictures, showsSlots: !isPreview }
      const size = { width: width - 2 * EDGE, height: height - 2 * EDGE }
      if (backdrop.width() !== size.width || backdrop.fill() !== background) {
        backdrop
          .clearCache()
          .setAttrs({ ...size, fill: background })
          .cache({ pixelRatio: 1 / EDGE })
      }
      selected.clip({ x: 0, y: 0, width, height })

      const all = pieces.of(doc.layers, drawing, fonts)
      const { src = '', fit, opacity } = backgroundImage ?? {}
      const picture = backgroundImage?.src && pictures.find(backgroundFrame(doc, backgroundImage))
      const ground = [width, background, src, fit, opacity, picture]
      const place = all.findIndex(({ layer }) => layer.id === selectedId)
      const under = place < 0 ? all : all.slice(0, place)
      const over = place < 0 ? [] : all.slice(place + 1)
      layOut = () => {
        below.show([...ground, ...lookOf(under)], () =>
          drawNodes([...backgroundNodes(doc, drawing), ...under.map(placed)], doc),
        )
        above.show([width, ...lookOf(over)], () => (over.length ? drawNodes(over.map(placed), doc) : null))
        showSelected(all[place])
      }

      const before = look
      look = [...ground, ...lookOf(all)]
      clearTimeout(timer)
      if (!isSame(look, before)) layOutNow()
      else timer = window.setTimeout(layOutNow, MARKED_AFTER)
    },
    hideSelected(isHidden) {
      if (isHidden) layOutNow()
      selected.visible(!isHidden)
    },
    destroy() {
      clearTimeout(timer)
      pieces.clear()
      below.clear()
      above.clear()
    },
  }
}

function placed({ node, layer: { x, y, rotation } }: Piece): ContentNode {
  return node.clearCache().setAttrs({ x, y, rotation })
}

function lookOf(pieces: readonly Piece[]): unknown[] {
  return pieces.flatMap(({ node, layer: { x, y, rotation } }) => [node, x, y, rotation])
}

function isSame(a: readonly unknown[], b: readonly unknown[]): boolean {
  return a.length === b.length && a.every((part, place) => part === b[place])
}

/** One picture of several layers. It's drawn anew only when what it shows has changed. */
function sheet() {
  const node = new KonvaImage({ image: undefined })
  let canvas: HTMLCanvasElement | null = null
  let look: readonly unknown[] = []

  function put(next: HTMLCanvasElement | null): void {
    // Safari runs out of memory when it has to find out by itself that a canvas isn't needed any more.
    if (canvas) Konva.Util.releaseCanvas(canvas)
    canvas = next
    node.image(next ?? undefined)
  }

  return {
    node,
    show(next: readonly unknown[], draw: () => HTMLCanvasElement | null): void {
      if (isSame(next, look)) return
      look = next
      put(draw())
    },
    clear: () => put(null),
  }
}
