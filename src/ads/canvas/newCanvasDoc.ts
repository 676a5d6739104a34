/*
 * Builds new canvas documents and the layers that are put on them. Sizes and places are shares of
 * the canvas, looked up by its orientation and rounded to whole pixels, so one preset serves both
 * formats. The layer functions read the document but do not change it: the caller has to add the
 * layer they return. Values set here should stay within the bounds that `normalizeCanvasDoc`
 * applies, or a document changes when it is read again.
 */
import {
  CANVAS_SIZES,
  newLayerId,
  orientationFromRatio,
  type CanvasDoc,
  type CanvasImageLayer,
  type CanvasOrientation,
  type CanvasTextLayer,
  type LayerRole,
} from './canvasDoc'

export function createBlankCanvasDoc(
  orientation: CanvasOrientation = 'vertical',
  background = '#ffffff',
): CanvasDoc {
  const { width, height } = CANVAS_SIZES[orientation]
  return { version: 1, orientation, width, height, background, layers: [] }
}

/**
 * Shared by texts and pictures. It is spread first, so that later fields can replace it.
 */
const PLAIN_LAYER = { lockedForMerchant: false, visible: true, rotation: 0, opacity: 1 } as const
const PLAIN_PICTURE = { zoom: 1, panX: 50, panY: 50, filter: 'none' } as const

interface Artwork {
  src: string
  orientation?: CanvasOrientation
  /** Tells the orientation where that is not given. */
  ratio?: string
  background?: string
}

/** A document around one picture that fills the canvas. */
export function createArtworkDoc({ src, orientation, ratio, background = '#0f172a' }: Artwork): CanvasDoc {
  // A given orientation wins over the ratio. With neither, the empty ratio leads to a vertical
  // canvas.
  const doc = createBlankCanvasDoc(orientation ?? orientationFromRatio(ratio), background)
  // The id can be fixed because this is the first and only layer of a new document.
  const artwork: CanvasImageLayer = {
    ...PLAIN_LAYER,
    ...PLAIN_PICTURE,
    id: 'artwork-base',
    name: 'artwork',
    type: 'image',
    role: 'artwork',
    x: 0,
    y: 0,
    width: doc.width,
    height: doc.height,
    src: src.trim(),
    fit: 'cover',
    radius: 0,
  }
  return { ...doc, layers: [artwork] }
}

/**
 * Anything besides `prefix` and `sizes` is copied onto the layer and replaces the default there.
 */
interface TextPreset extends Partial<CanvasTextLayer> {
  prefix: string
  /** Shares of the canvas, and pixels of the letters. */
  sizes: Record<CanvasOrientation, { top: number; tall: number; wide?: number; fontSize: number }>
}

const SHADE = 'rgba(15, 23, 42, 0.45)'

const HEADLINE: TextPreset = {
  prefix: 'headline',
  sizes: {
    vertical: { top: 0.1, tall: 0.12, fontSize: 86 },
    horizontal: { top: 0.14, tall: 0.18, fontSize: 78 },
  },
  minFontSize: 34,
  maxLines: 2,
  lineHeight: 1.2,
  stroke: '#0f172a',
  strokeWidth: 6,
}

const SELLING_POINTS: TextPreset = {
  prefix: 'points',
  sizes: {
    vertical: { top: 0.24, tall: 0.14, fontSize: 42 },
    horizontal: { top: 0.36, tall: 0.22, fontSize: 38 },
  },
  minFontSize: 22,
  maxLines: 4,
  fontWeight: 'normal',
  lineHeight: 1.4,
  shadowColor: SHADE,
  shadowBlur: 10,
}

const PRICE: TextPreset = {
  prefix: 'price',
  sizes: {
    vertical: { top: 0.8, tall: 0.065, wide: 0.44, fontSize: 60 },
    horizontal: { top: 0.74, tall: 0.11, wide: 0.28, fontSize: 54 },
  },
  minFontSize: 26,
  maxLines: 1,
  fill: '#b91c1c',
  highlightColor: '#ffdf65',
  highlightRadius: 24,
}

const FREE_TEXT: TextPreset = {
  prefix: 'text',
  sizes: {
    vertical: { top: 0.44, tall: 0.1, fontSize: 56 },
    horizontal: { top: 0.44, tall: 0.14, fontSize: 50 },
  },
  minFontSize: 22,
  maxLines: 3,
  autoFit: false,
  shadowColor: SHADE,
  shadowBlur: 8,
}

/**
 * A role that is missing here is drawn as free text and loses its role, so a new kind of text
 * needs an entry.
 */
const PRESETS: Partial<Record<LayerRole, TextPreset>> = {
  headline: HEADLINE,
  sellingPoints: SELLING_POINTS,
  price: PRICE,
}

/** A text where one of its kind belongs. It is not in the document yet. */
export function createTextLayer(doc: CanvasDoc, role: LayerRole = 'decor', text = ''): CanvasTextLayer {
  const preset = PRESETS[role]
  const { prefix, sizes, ...look } = preset ?? FREE_TEXT
  // Presets without `wide` share one width for each orientation. On a vertical canvas that is 0.84
  // of 1080, or 907 pixels, and `x` then centres the box at 87.
  const { top, tall, wide = doc.orientation === 'vertical' ? 0.84 : 0.62, fontSize } = sizes[doc.orientation]
  const width = Math.round(doc.width * wide)
  // `look` has to stay last: it turns `autoFit` off for free text and gives a price its red
  // letters over the white default.
  return {
    ...PLAIN_LAYER,
    id: newLayerId(prefix),
    type: 'text',
    role: preset ? role : 'decor',
    x: Math.round((doc.width - width) / 2),
    y: Math.round(doc.height * top),
    width,
    height: Math.round(doc.height * tall),
    text,
    fontPreset: 'sans',
    fontSize,
    minFontSize: 22,
    maxLines: 0,
    autoFit: true,
    fontWeight: 'bold',
    fill: '#ffffff',
    align: 'center',
    lineHeight: 1.25,
    ...look,
  }
}

/** A square picture in the middle. It is not in the document yet. */
export function createImageLayer(
  doc: CanvasDoc,
  src: string,
  role: LayerRole = 'productImage',
  name?: string,
): CanvasImageLayer {
  const isLogo = role === 'logo'
  const share = isLogo ? 0.18 : doc.orientation === 'vertical' ? 0.56 : 0.48
  // The share is taken of the shorter side, which is 1080 in both orientations, so the square fits
  // either way. A vertical canvas gives 605 pixels, a horizontal one 518 and a logo 194.
  const side = Math.round(Math.min(doc.width, doc.height) * share)
  // An empty name is left out entirely, as the reader does it, so the layer stays equal after
  // being stored.
  return {
    ...PLAIN_LAYER,
    ...PLAIN_PICTURE,
    id: newLayerId(isLogo ? 'logo' : 'img'),
    ...(name && { name }),
    type: 'image',
    role,
    x: Math.round((doc.width - side) / 2),
    y: Math.round((doc.height - side) / 2),
    width: side,
    height: side,
    src: src.trim(),
    fit: isLogo ? 'contain' : 'cover',
    radius: isLogo ? 0 : 24,
  }
}
