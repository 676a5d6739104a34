import Konva from 'konva/lib/Core.js'
import { Line } from 'konva/lib/shapes/Line.js'
import { Rect } from 'konva/lib/shapes/Rect.js'
import { watch } from 'vue'
import type { CanvasDoc } from '@/ads/canvas/canvasDoc'
import { comebacks } from '@/core/async/comebacks'
import { coveredHeight } from '@/ui/sheets/useKeyboardHeight'
import type { SnapGuide } from '../layout/snapToGuides'
import { ensureCanvasFonts, followCanvasFonts } from '../text/fonts'
import { drawCanvas, openArtboard } from './artboard'
import type { OpenScene, Point, ShownCanvas } from './canvasScene'
import { followFingers } from './followFingers'
import { backgroundFrame } from './layerNodes'
import { canvasPictures, type FramedPicture } from './pictures'
import { fitFrame, heldHandle, selectionFrame, STILL } from './selectionFrame'
import { openTextBox, type TextBox } from './textBox'
import { fittedView, heldView, pinchedView, viewOfBox, zoomedView, type View } from './view'

/** Screen pixels around a fingertip that count as touched. */
const REACH = 14

export const openKonvaScene: OpenScene = (host, background, events) => {
  const leaving = new AbortController()
  const { signal } = leaving
  const container = document.createElement('div')
  const stage = new Konva.Stage({ container, width: host.clientWidth, height: host.clientHeight })
  const pictures = canvasPictures(redraw)
  const followFonts = followCanvasFonts(takeFont)
  const artboard = openArtboard(pictures)
  const guides = new Konva.Group({ listening: false })
  /** What a finger takes hold of in place of the selected layer. */
  const grip = new Rect({
    draggable: true,
    dragDistance: STILL,
    fill: 'transparent',
    hitFunc(context, shape) {
      const around = frame.padding() / view.scale
      context.beginPath()
      context.rect(-around, -around, shape.width() + 2 * around, shape.height() + 2 * around)
      context.fillShape(shape)
    },
  })
  const frame = selectionFrame()
  const tools = new Konva.Layer().add(guides, grip, frame)

  let shown: ShownCanvas | null = null
  let view: View = { scale: 1, x: 0, y: 0 }
  let padding = 0
  let fonts = 0
  let textBox: TextBox | null = null
  let heightBeforeTyping = 0
  let hasMovedView = false
  let hasHandles = true

  function redraw(): void {
    if (shown && !signal.aborted) artboard.show(shown, fonts)
  }

  function takeFont(): void {
    fonts += 1
    redraw()
  }

  function lookFrom(next: View): void {
    view = next
    stage.setAttrs({ x: view.x, y: view.y, scaleX: view.scale, scaleY: view.scale })
    textBox?.place(view)
    placeGrip()
  }

  function moveView(next: View): void {
    if (shown) lookFrom(heldView(next, shown.doc, stage.size(), padding))
  }

  function pan(by: Point): void {
    hasMovedView = true
    moveView({ ...view, x: view.x + by.x, y: view.y + by.y })
  }

  /** With the keyboard up, little room is left: then the text that is typed stays large enough to read. */
  function fit(): void {
    if (!shown) return
    const { doc } = shown
    const typed = textBox && stage.height() < heightBeforeTyping ? selectedLayer() : null
    lookFrom(typed ? viewOfBox(typed, doc, stage.size(), padding) : fittedView(doc, stage.size(), padding))
  }

  function selectedLayer() {
    return shown?.doc.layers.find(({ id }) => id === shown?.selectedId)
  }

  /** While a finger holds it, the grip itself says where the layer is. */
  function placeGrip(): void {
    const layer = selectedLayer()
    const isShown = layer !== undefined && !textBox
    if (frame.nodes().length !== Number(isShown)) frame.nodes(isShown ? [grip] : [])
    grip.visible(isShown)
    if (!layer || grip.isDragging() || frame.isTransforming()) return
    const { x, y, width, height, rotation } = layer
    grip.setAttrs({ x, y, width, height, rotation, scaleX: 1, scaleY: 1 })
    fitFrame(frame, width * view.scale, height * view.scale, hasHandles)
  }

  function letGo(): void {
    grip.stopDrag()
    frame.stopTransform()
    placeGrip()
  }

  function tap({ target }: { target: Konva.Node }): void {
    const at = stage.getPointerPosition()
    if (!at || hasMovedView) return
    const point = { x: (at.x - view.x) / view.scale, y: (at.y - view.y) / view.scale }
    if (target.hasName('_anchor')) events.handleTapped(point)
    else events.tapped(point, REACH / view.scale)
  }

  grip.on('dragmove', () => void grip.position(events.moved(grip.position())))
  frame.on('transform', () => {
    const { x, y } = grip.position()
    const { width, height } = grip.size()
    const place = { x, y, width: width * grip.scaleX(), height: height * grip.scaleY() }
    events.pulled({ ...place, rotation: grip.rotation() }, heldHandle(frame))
  })
  grip.on('dragend transformend', () => events.released())
  stage.on('click tap', tap)

  stage.content.addEventListener(
    'touchstart',
    (event) => {
      // Otherwise a mouse click follows each tap. That would also have taken the focus from a field of the page.
      if (event.cancelable) event.preventDefault()
      const field = document.activeElement
      if (field instanceof HTMLElement && !host.contains(field)) field.blur()
    },
    { signal, passive: false },
  )
  followFingers(
    stage.content,
    {
      movesView: (at) => {
        hasMovedView = false
        return !stage.getIntersection(at)
      },
      panned: pan,
      pinchBegan() {
        hasMovedView = true
        // A second finger on the grip would take hold of it again.
        tools.listening(false)
        events.calledOff()
        letGo()
      },
      pinched: (from, to) => moveView(pinchedView(view, from, to)),
      ended: () => void tools.listening(true),
      scrolled: pan,
      zoomed: (at, factor) => moveView(zoomedView(view, at, factor)),
    },
    signal,
  )

  function resize(): void {
    // In another view, the finger would hold the layer somewhere else.
    letGo()
    stage.size({ width: host.clientWidth, height: host.clientHeight - coveredByKeyboard(host) })
    fit()
    // Resizing has emptied the canvas; drawn a frame later, it would flicker.
    stage.draw()
  }

  const observer = new ResizeObserver(resize)
  observer.observe(host)
  window.visualViewport?.addEventListener('resize', resize, { signal })
  document.fonts.addEventListener('loadingdone', takeFont, { signal })
  const stopWaiting = watch(comebacks, () => {
    pictures.forgetFailed()
    redraw()
  })

  // Canvas elements take over the page's direction, and with it the side on which a text begins.
  container.dir = 'ltr'
  Object.assign(container.style, { position: 'absolute', inset: '0', touchAction: 'none' })
  container.style.background = background
  host.replaceChildren(container)
  for (const layer of [...artboard.layers, tools]) stage.add(layer)

  return {
    show(next) {
      shown = next
      artboard.show(next, fonts)
      followFonts(next.doc)
      artboard.hideSelected(textBox !== null)
      placeGrip()
    },
    showHandles(on) {
      hasHandles = on
      placeGrip()
    },
    showGuides(lines) {
      guides.destroyChildren()
      if (shown) for (const line of lines) guides.add(guideLine(line, shown.doc))
    },
    fit(nextPadding) {
      padding = nextPadding
      fit()
    },
    zoom(factor) {
      moveView(zoomedView(view, { x: stage.width() / 2, y: stage.height() / 2 }, factor))
    },
    setBackground: (colour) => void (container.style.background = colour),
    openText(layer) {
      // A finger beside the open field: typing goes on.
      if (textBox) return
      heightBeforeTyping = stage.height()
      textBox = openTextBox(container, layer, events)
      textBox.place(view)
      artboard.hideSelected(true)
      placeGrip()
    },
    closeText() {
      const closing = textBox
      // Taking the field away makes it lose the focus, and that asks for closing again.
      textBox = null
      closing?.remove()
      artboard.hideSelected(false)
      return closing?.text
    },
    letGo,
    async draw(doc) {
      await Promise.all([ensureCanvasFonts(doc), pictures.load(framedPictures(doc))])
      const canvas = await drawCanvas(doc, { pictures, showsSlots: false })
      const { width, height } = canvas
      const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'))
      Konva.Util.releaseCanvas(canvas)
      return { blob, width, height }
    },
    destroy() {
      leaving.abort()
      observer.disconnect()
      stopWaiting()
      textBox?.remove()
      artboard.destroy()
      pictures.destroy()
      stage.destroy()
      host.replaceChildren()
    },
  }
}

/** Across the whole canvas, and as thick at every zoom. */
function guideLine({ axis, pos }: SnapGuide, { width, height }: CanvasDoc): Line {
  const points = axis === 'x' ? [pos, 0, pos, height] : [0, pos, width, pos]
  return new Line({ points, stroke: '#2563eb', strokeWidth: 2, strokeScaleEnabled: false, dash: [10, 6] })
}

/** An iPhone lays its keyboard over the page, which keeps its size. */
function coveredByKeyboard(host: HTMLElement): number {
  if (!window.visualViewport) return 0
  const below = window.innerHeight - bottomOf(host)
  return Math.max(0, coveredHeight(window.innerHeight, window.visualViewport) - below)
}

/** Where it belongs, while it may still be gliding there. */
function bottomOf(host: HTMLElement): number {
  let bottom = host.offsetHeight
  for (let element: Element | null = host; element instanceof HTMLElement; element = element.offsetParent)
    bottom += element.offsetTop
  return bottom
}

function framedPictures(doc: CanvasDoc): FramedPicture[] {
  const { backgroundImage, layers } = doc
  const pictures = layers
    .filter((layer) => layer.type === 'image')
    .filter(({ src, visible }) => src && visible)
  return [...(backgroundImage?.src ? [backgroundFrame(doc, backgroundImage)] : []), ...pictures]
}
