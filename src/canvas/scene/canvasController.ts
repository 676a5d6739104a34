import {
  newLayerId,
  roundToTenth,
  TEXT_MAX_CHARS,
  type BackgroundFit,
  type CanvasBackgroundImage,
  type CanvasDoc,
  type CanvasLayer,
  type CanvasOrientation,
  type LayerChange,
} from '@/ads/canvas/canvasDoc'
import { normalizeCanvasDoc } from '@/ads/canvas/readCanvasDoc'
import { plainCopy } from '@/core/records'
import { CanvasHistory, HISTORY_LIMIT } from '../history/canvasHistory'
import { relayoutForOrientation } from '../layout/relayout'
import { snapToGuides } from '../layout/snapToGuides'
import type { CanvasScene, Handle, OpenScene, Place, Point, SceneEvents } from './canvasScene'
import { openKonvaScene } from './konvaScene'
import { layerAt, pulledLayer } from './layerGeometry'

export type LayerTarget = 'front' | 'back' | 'forward' | 'backward' | number

export interface HistoryState {
  canUndo: boolean
  canRedo: boolean
  isDirty: boolean
}

export interface PngExport {
  blob: Blob
  dataUrl: string
  width: number
  height: number
  bytes: number
}

export interface CanvasControllerOptions {
  historyLimit?: number
  /** Locked layers can't be selected or changed. */
  merchantMode?: boolean
  /** What is dragged snaps to the canvas and to other layers. */
  snapGuides?: boolean
  /** The colour around the canvas. */
  stageBackground?: string
  onSelect?: (id: string | null) => void
  onChange?: (doc: CanvasDoc) => void
  onHistory?: (state: HistoryState) => void
  openScene?: OpenScene
}

const PADDING = 20
const PREVIEW_PADDING = 12
const COPY_OFFSET = 36
const COPY_MARGIN = 40

/**
 * Owns the document that is being edited, its history and the scene that shows it. The document is the truth:
 * the scene is drawn from it after every change, and what a finger does on the scene is written into it.
 */
export class CanvasController {
  #doc: CanvasDoc
  readonly #history: CanvasHistory
  readonly #on: Pick<CanvasControllerOptions, 'onSelect' | 'onChange' | 'onHistory'>
  readonly #openScene: OpenScene
  #scene: CanvasScene | null = null
  #isDestroyed = false
  #selectedId: string | null = null
  /** The selected layer as it was when a finger took hold of it. */
  #taken: CanvasLayer | null = null
  /** A pull at a slider or a word being typed has changed the document, and goes on. */
  #hasOpenStep = false
  #isPreview = false
  #isMerchant: boolean
  #snaps: boolean
  #stageBackground: string

  constructor(doc: CanvasDoc, options: CanvasControllerOptions = {}) {
    this.#doc = plainCopy(doc)
    this.#history = new CanvasHistory(this.#doc, options.historyLimit ?? HISTORY_LIMIT)
    this.#on = options
    this.#openScene = options.openScene ?? openKonvaScene
    this.#isMerchant = options.merchantMode ?? true
    this.#snaps = options.snapGuides ?? true
    this.#stageBackground = options.stageBackground ?? '#eef3f9'
  }

  mount(host: HTMLElement): void {
    this.destroy()
    this.#isDestroyed = false
    this.#scene = this.#openScene(host, this.#stageBackground, this.#events)
    this.#show()
    this.#scene.fit(PADDING)
    this.#emitHistory()
  }

  /** Afterwards nothing is reported any more, whatever still arrives. */
  destroy(): void {
    this.#isDestroyed = true
    this.#taken = null
    this.#scene?.destroy()
    this.#scene = null
  }

  /** What is typed or dragged at this moment becomes part of the document, as everything that follows expects. */
  settle(): void {
    this.#scene?.letGo()
    this.#keepStep()
    const text = this.#scene?.closeText()
    const layer = this.#selected()
    if (text === undefined || layer?.type !== 'text') return
    this.#put({ ...layer, text: [...text].slice(0, TEXT_MAX_CHARS).join('') })
    this.#show()
    this.#commit()
  }

  /** For what arrives by itself, such as an uploaded photo: whoever is typing or dragging goes on. */
  takeIn(change: (doc: CanvasDoc) => CanvasDoc): void {
    this.#keepStep()
    this.#doc = change(this.#doc)
    this.#refresh()
    this.#commit()
  }

  getDoc(): CanvasDoc {
    this.settle()
    return plainCopy(this.#doc)
  }

  getSelectedId(): string | null {
    return this.#selectedId
  }

  getSelectedLayer(): CanvasLayer | null {
    const layer = this.#selected()
    return layer ? plainCopy(layer) : null
  }

  selectLayer(id: string | null): void {
    this.settle()
    const layer = this.#doc.layers.find((each) => each.id === id)
    this.#selectedId = !this.#scene ? id : layer && this.#isEditable(layer) ? layer.id : null
    this.#show()
    this.#emitSelect()
  }

  /** Replaces the document: one step that can be undone, or none at all. */
  setDoc(doc: CanvasDoc, { recordHistory = true, preserveSelection = false, fit = false } = {}): void {
    this.settle()
    const before = this.#doc
    this.#doc = normalizeCanvasDoc(doc) ?? plainCopy(doc)
    if (!preserveSelection) this.#deselect()
    this.#refresh()
    if (fit || !isSameSize(before, this.#doc)) this.#scene?.fit(PADDING)
    if (recordHistory) return this.#commit()
    this.#history.replaceCurrent(this.#doc)
    this.#emitChange()
    this.#emitHistory()
  }

  /** Without `recordHistory`, the change belongs to the next step. */
  updateLayer(id: string, patch: LayerChange, { recordHistory = true } = {}): void {
    this.#goOn()
    const layer = this.#doc.layers.find((each) => each.id === id)
    if (!layer) return
    this.#put({ ...layer, ...patch } as CanvasLayer)
    this.#change(recordHistory)
  }

  /** Puts a copy of the layer on top and gives its id, a new one where the layer's is taken. */
  addLayer(layer: CanvasLayer, { select = true } = {}): string {
    this.settle()
    const isTaken = this.#doc.layers.some(({ id }) => id === layer.id)
    const added = { ...plainCopy(layer), id: layer.id && !isTaken ? layer.id : newLayerId(layer.type) }
    this.#doc.layers.push(added)
    if (select) this.#selectedId = added.id
    this.#refresh()
    this.#commit()
    if (select) this.#emitSelect()
    return added.id
  }

  removeLayer(id: string): boolean {
    this.settle()
    if (!this.#doc.layers.some((layer) => layer.id === id)) return false
    this.#takeOut(id)
    this.#refresh()
    this.#commit()
    return true
  }

  /** The copy's id, or nothing when the canvas is full. */
  duplicateLayer(id: string, limit = 40): string | null {
    this.settle()
    const layer = this.#doc.layers.find((each) => each.id === id)
    if (!layer || this.#doc.layers.length >= limit) return null
    return this.addLayer({
      ...layer,
      id: newLayerId(layer.type),
      x: Math.min(layer.x + COPY_OFFSET, this.#doc.width - COPY_MARGIN),
      y: Math.min(layer.y + COPY_OFFSET, this.#doc.height - COPY_MARGIN),
    })
  }

  moveLayerOrder(id: string, target: LayerTarget): void {
    this.settle()
    const { layers } = this.#doc
    const from = layers.findIndex((layer) => layer.id === id)
    const top = layers.length - 1
    const places = { front: top, back: 0, forward: from + 1, backward: from - 1 }
    const wanted = typeof target === 'number' ? Math.round(target) : places[target]
    const to = Math.min(top, Math.max(0, wanted))
    if (from < 0 || to === from) return
    layers.splice(to, 0, ...layers.splice(from, 1))
    this.#refresh()
    this.#commit()
  }

  setBackground(colour: string, { recordHistory = true } = {}): void {
    this.#goOn()
    this.#doc.background = colour
    this.#change(recordHistory)
  }

  setBackgroundImage(image: CanvasBackgroundImage | null, { recordHistory = true } = {}): void {
    this.#goOn()
    if (image) this.#doc.backgroundImage = { ...image }
    else delete this.#doc.backgroundImage
    this.#change(recordHistory)
  }

  /** Makes a picture layer the background; false for what has no picture. */
  promoteLayerToBackground(id: string, fit: BackgroundFit = 'cover'): boolean {
    this.settle()
    const layer = this.#doc.layers.find((each) => each.id === id)
    if (layer?.type !== 'image' || !layer.src.trim()) return false
    this.#doc.backgroundImage = { src: layer.src.trim(), fit, opacity: layer.opacity }
    this.#takeOut(id)
    this.#refresh()
    this.#commit()
    return true
  }

  setOrientation(orientation: CanvasOrientation): void {
    this.settle()
    if (orientation === this.#doc.orientation) return
    this.setDoc(relayoutForOrientation(this.#doc, orientation), { fit: true })
  }

  setMerchantMode(on: boolean): void {
    this.settle()
    this.#isMerchant = on
    this.#refresh()
  }

  setSnapGuides(on: boolean): void {
    this.#snaps = on
    if (!on) this.#scene?.showGuides([])
  }

  setStageBackground(colour: string): void {
    this.#stageBackground = colour
    this.#scene?.setBackground(colour)
  }

  setPreviewMode(on: boolean): void {
    this.settle()
    this.#isPreview = on
    this.#refresh()
    this.#scene?.fit(on ? PREVIEW_PADDING : PADDING)
  }

  /** While a panel changes the selected layer, no finger does. */
  showHandles(on: boolean): void {
    this.#scene?.showHandles(on)
  }

  fitView(padding = PADDING): void {
    this.#scene?.fit(padding)
  }

  setZoomFactor(factor: number): void {
    this.#scene?.fit(PADDING)
    if (Math.abs(factor - 1) > 0.01) this.#scene?.zoom(factor)
  }

  undo(): boolean {
    this.settle()
    return this.#restore(this.#history.undo())
  }

  redo(): boolean {
    this.settle()
    return this.#restore(this.#history.redo())
  }

  markSaved(): void {
    this.#history.markSaved(this.#doc)
    this.#emitHistory()
  }

  get canUndo(): boolean {
    return this.#history.canUndo
  }

  get canRedo(): boolean {
    return this.#history.canRedo
  }

  get isDirty(): boolean {
    return this.#history.isDirty
  }

  /** Rejects when a visible picture doesn't load: a poster with a hole is none. */
  async exportPng(): Promise<PngExport> {
    this.settle()
    if (!this.#scene) throw new Error('canvas_not_mounted')
    const { blob, width, height } = await this.#scene.draw(plainCopy(this.#doc))
    if (!blob?.size) throw new Error('canvas_export_empty')
    return { blob, dataUrl: await readDataUrl(blob), width, height, bytes: blob.size }
  }

  readonly #events: SceneEvents = {
    tapped: (point, reach) => this.#tap(point, reach),
    handleTapped: (point) => {
      const beneath = this.#layerAt(point, 0)
      if (beneath?.type === 'text' && beneath.id !== this.#selectedId) this.selectLayer(beneath.id)
    },
    moved: (to) => this.#move(to),
    pulled: (to, handle) => this.#pull(to, handle),
    released: () => this.#finishPull(),
    calledOff: () => {
      if (this.#taken) this.#put(this.#taken)
      this.#taken = null
      this.#scene?.showGuides([])
      this.#show()
    },
    typed: () => this.#on.onHistory?.({ canUndo: true, canRedo: false, isDirty: true }),
    textLeft: () => this.settle(),
  }

  #layerAt(point: Point, reach: number) {
    const { width, height, layers } = this.#doc
    const isOnCanvas = point.x >= 0 && point.y >= 0 && point.x <= width && point.y <= height
    const editable = isOnCanvas ? layers.filter((layer) => this.#isEditable(layer)) : []
    return layerAt(editable, point, reach)
  }

  #tap(point: Point, reach: number): void {
    const touched = this.#layerAt(point, reach)
    const isAgain = touched !== undefined && touched.id === this.#selectedId
    if (!isAgain) return this.selectLayer(touched?.id ?? null)
    if (touched.type === 'text' && !touched.highlightColor) this.#scene?.openText(touched)
  }

  #move(to: Point): Point {
    const layer = this.#selected()
    if (!layer) return to
    this.#taken ??= layer
    const isStraight = Math.abs(layer.rotation) < 1
    const others = this.#doc.layers.filter((other) => other !== layer && other.visible)
    const { x, y, guides } =
      this.#snaps && isStraight
        ? snapToGuides({ ...layer, ...to }, others, this.#doc)
        : { x: roundToTenth(to.x), y: roundToTenth(to.y), guides: [] }
    this.#put({ ...layer, x, y })
    this.#scene?.showGuides(guides)
    this.#show()
    return { x, y }
  }

  #pull(to: Place, handle: Handle): void {
    const layer = this.#selected()
    if (!layer) return
    this.#taken ??= layer
    this.#put(pulledLayer(this.#taken, to, handle))
    this.#show()
  }

  #keepStep(): void {
    this.#finishPull()
    if (this.#hasOpenStep) this.#commit()
  }

  #finishPull(): void {
    if (!this.#taken) return
    this.#taken = null
    this.#scene?.showGuides([])
    this.#show()
    this.#commit()
  }

  #isEditable(layer: CanvasLayer): boolean {
    return !this.#isPreview && layer.visible && !(this.#isMerchant && layer.lockedForMerchant)
  }

  #selected(): CanvasLayer | undefined {
    return this.#doc.layers.find(({ id }) => id === this.#selectedId)
  }

  #put(layer: CanvasLayer): void {
    this.#doc.layers = this.#doc.layers.map((each) => (each.id === layer.id ? layer : each))
  }

  #takeOut(id: string): void {
    this.#doc.layers = this.#doc.layers.filter((layer) => layer.id !== id)
    if (this.#selectedId === id) this.#deselect()
  }

  #restore(doc: CanvasDoc | null): boolean {
    if (!doc) return false
    const before = this.#doc
    this.#doc = doc
    this.#refresh()
    if (!isSameSize(before, doc)) this.#scene?.fit(PADDING)
    this.#emitChange()
    this.#emitHistory()
    return true
  }

  /** Shows the changed document. A selected layer that can't be edited any longer is let go. */
  #refresh(): void {
    const layer = this.#selected()
    if (this.#scene && this.#selectedId && !(layer && this.#isEditable(layer))) this.#deselect()
    this.#show()
  }

  #show(): void {
    this.#scene?.show({ doc: this.#doc, selectedId: this.#selectedId, isPreview: this.#isPreview })
  }

  #deselect(): void {
    if (this.#selectedId === null) return
    this.#selectedId = null
    this.#emitSelect()
  }

  /** Settles what came before, unless this continues it. */
  #goOn(): void {
    if (!this.#hasOpenStep) this.settle()
  }

  #change(recordHistory: boolean): void {
    this.#refresh()
    if (recordHistory) return this.#commit()
    this.#hasOpenStep = true
    this.#emitChange()
  }

  #commit(): void {
    this.#hasOpenStep = false
    this.#history.commit(this.#doc)
    this.#emitChange()
    this.#emitHistory()
  }

  #emitSelect(): void {
    if (!this.#isDestroyed) this.#on.onSelect?.(this.#selectedId)
  }

  #emitChange(): void {
    if (!this.#isDestroyed) this.#on.onChange?.(plainCopy(this.#doc))
  }

  #emitHistory(): void {
    const { canUndo, canRedo, isDirty } = this.#history
    if (!this.#isDestroyed) this.#on.onHistory?.({ canUndo, canRedo, isDirty })
  }
}

function isSameSize(a: CanvasDoc, b: CanvasDoc): boolean {
  return a.width === b.width && a.height === b.height
}

function readDataUrl(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(String(reader.result))
    reader.onerror = () => reject(new Error('canvas_export_empty'))
    reader.readAsDataURL(blob)
  })
}
