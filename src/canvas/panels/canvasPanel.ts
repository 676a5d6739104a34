import type {
  CanvasBackgroundImage,
  CanvasDoc,
  CanvasLayer,
  CanvasOrientation,
  LayerChange,
} from '@/ads/canvas/canvasDoc'
import type { TextSlot } from './textSlot'

export type CanvasPanelKind =
  | 'copy'
  | 'text'
  | 'font'
  | 'color'
  | 'layout'
  | 'image'
  | 'replace'
  | 'crop'
  | 'filter'
  | 'background'
  | 'layers'
  | 'size'
  | 'store'
  | 'ai'

export type PicturePurpose = 'add' | 'replace' | 'background'

/** What the panels show. They change nothing themselves. */
export interface CanvasPanelProps {
  panel: CanvasPanelKind
  doc: CanvasDoc
  selected: CanvasLayer | null
  sourceKind: 'ai' | 'canvas_template' | 'upload'
  /** Where the work can be generated anew. */
  regeneratePath?: string
  uploadingImage: boolean
  /** Chosen in the size panel and not applied yet. */
  pendingOrientation: CanvasOrientation
  stores: readonly { id: number; name: string }[]
  /** 0 for none. */
  storeId: number
}

/**
 * What the merchant did in a panel. A pull at a slider or a word being typed is `isUnderWay` until the finger lifts or
 * the field is left: all of it is one step to undo.
 */
export type CanvasPanelEvents = {
  updateLayer: [change: LayerChange, isUnderWay?: boolean]
  editSlot: [slot: TextSlot]
  addFreeText: []
  pickImage: [purpose: PicturePurpose]
  selectLayer: [id: string]
  deleteLayer: [id: string]
  /** 0 is the rearmost place. */
  reorderLayer: [id: string, place: number]
  moveOrder: [to: 'front' | 'back']
  setBackground: [color: string, isUnderWay?: boolean]
  updateBackgroundImage: [change: Partial<CanvasBackgroundImage>, isUnderWay?: boolean]
  clearBackgroundImage: []
  'update:pendingOrientation': [orientation: CanvasOrientation]
  selectStore: [id: number]
  /** From a store panel without stores. */
  addStore: []
  goRegenerate: []
}
