/** What a merchant lays out by hand: one page with a stack of pictures, texts and shapes. */

export const CANVAS_SIZES = {
  vertical: { width: 1080, height: 1920, ratio: '9:16' },
  horizontal: { width: 1920, height: 1080, ratio: '16:9' },
} as const
export type CanvasOrientation = keyof typeof CANVAS_SIZES

/** How many layers of a stored document are kept. */
export const MAX_CANVAS_LAYERS = 40
/** How many a merchant can reach by adding. */
export const EDITOR_LAYER_LIMIT = 25
/** Characters, as `characterCount` counts them. */
export const TEXT_MAX_CHARS = 300

/** What a layer stands for; templates are filled by it. "decor" is any free element. */
export const LAYER_ROLES = [
  'decor',
  'artwork',
  'productImage',
  'headline',
  'sellingPoints',
  'price',
  'storeName',
  'logo',
] as const
export type LayerRole = (typeof LAYER_ROLES)[number]

export const COLOR_TONES = ['none', 'warm', 'mono', 'bright'] as const
export type ColorTone = (typeof COLOR_TONES)[number]

export const FONT_PRESET_IDS = ['sans', 'serif', 'rounded', 'mono'] as const
export type FontPresetId = (typeof FONT_PRESET_IDS)[number]

export const TEXT_ALIGNMENTS = ['left', 'center', 'right'] as const
export type TextAlignment = (typeof TEXT_ALIGNMENTS)[number]

export const BACKGROUND_FITS = ['cover', 'contain', 'stretch'] as const
export type BackgroundFit = (typeof BACKGROUND_FITS)[number]

export interface Size {
  width: number
  height: number
}

/** Canvas pixels from the top-left corner. */
export interface CanvasBox extends Size {
  x: number
  y: number
}

interface LayerBase extends CanvasBox {
  id: string
  name?: string
  role: LayerRole
  /** Belongs to the template: a merchant can't select or change it. */
  lockedForMerchant: boolean
  visible: boolean
  /** Degrees clockwise about the top-left corner, -180 to 180. */
  rotation: number
  opacity: number
}

interface Shadow {
  shadowColor?: string
  shadowBlur?: number
}

interface Fillable {
  /** What the template, a product or a store has put here. Anything else is the merchant's own. */
  filledWith?: string
}

interface Outline {
  stroke?: string
  strokeWidth?: number
}

export interface CanvasRectLayer extends LayerBase, Outline, Shadow {
  type: 'rect'
  fill: string
  radius: number
}

export interface CanvasImageLayer extends LayerBase, Fillable {
  type: 'image'
  /** Empty for a slot that waits for a picture. */
  src: string
  fit: 'cover' | 'contain'
  /** 1 to 3, inside the layer's box. */
  zoom: number
  /** Where the enlarged picture lies in its box: 0 at the left (top) edge, 100 at the right (bottom) one. */
  panX: number
  panY: number
  radius: number
  filter: ColorTone
}

export interface CanvasTextLayer extends LayerBase, Fillable, Outline, Shadow {
  type: 'text'
  text: string
  fontPreset: FontPresetId
  fontSize: number
  /** How small `autoFit` may make the letters. */
  minFontSize: number
  /** 0 for no limit. */
  maxLines: number
  autoFit: boolean
  fontWeight: 'normal' | 'bold'
  fill: string
  align: TextAlignment
  /** A multiple of the font size. */
  lineHeight: number
  /** The colour of the pill behind the text. */
  highlightColor?: string
  highlightRadius?: number
}

export type CanvasLayer = CanvasRectLayer | CanvasImageLayer | CanvasTextLayer
export type LayerChange = Partial<CanvasRectLayer> | Partial<CanvasImageLayer> | Partial<CanvasTextLayer>

export interface CanvasBackgroundImage {
  src: string
  fit: BackgroundFit
  opacity: number
}

export interface CanvasDoc {
  version: 1
  orientation: CanvasOrientation
  width: number
  height: number
  background: string
  /** Over the background colour and under every layer. */
  backgroundImage?: CanvasBackgroundImage
  /** From back to front. */
  layers: CanvasLayer[]
}

let madeIds = 0

export function newLayerId(prefix = 'layer'): string {
  // Browsers have it on secure addresses only.
  if (typeof crypto.randomUUID === 'function') return `${prefix}-${crypto.randomUUID().slice(0, 8)}`
  madeIds += 1
  return `${prefix}-${Date.now().toString(36)}-${madeIds.toString(36)}`
}

/** The value within its bounds; the lower one for what is no number. */
export function clampNumber(value: number, min: number, max: number): number {
  return Number.isFinite(value) ? Math.min(max, Math.max(min, value)) : min
}

export function roundToTenth(value: number): number {
  return Math.round(value * 10) / 10
}

const LYING = ['horizontal', 'landscape', '16:9', '4:3', '21:9']

export function orientationFromRatio(ratio: string | null | undefined): CanvasOrientation {
  const text = ratio?.trim().toLowerCase() ?? ''
  if (LYING.includes(text)) return 'horizontal'
  const [, width = 0, height = 0] = /^(\d+)\s*:\s*(\d+)$/.exec(text)?.map(Number) ?? []
  return height > 0 && width > height ? 'horizontal' : 'vertical'
}
