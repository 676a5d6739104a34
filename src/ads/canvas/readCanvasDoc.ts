/*
 * Turns stored data of unknown shape into a canvas document that keeps the rules of its types.
 * `normalizeCanvasDoc` checks the version and passes the list to `readLayers`, which reads each
 * entry as the shared base plus the fields of its type. Damaged fields are replaced by defaults or
 * moved within bounds instead of failing the document; only entries that are no layer are dropped.
 * Reading a document that is already valid should give an equal one.
 */
import { asNumber, asText, isRecord, oneOf } from '@/core/records'
import { cutText } from '@/core/text/lengths'
import {
  BACKGROUND_FITS,
  CANVAS_SIZES,
  clampNumber,
  COLOR_TONES,
  FONT_PRESET_IDS,
  LAYER_ROLES,
  MAX_CANVAS_LAYERS,
  newLayerId,
  roundToTenth,
  TEXT_ALIGNMENTS,
  TEXT_MAX_CHARS,
  type CanvasBackgroundImage,
  type CanvasDoc,
  type CanvasImageLayer,
  type CanvasLayer,
  type CanvasRectLayer,
  type CanvasTextLayer,
} from './canvasDoc'

type Raw = Record<string, unknown>

/** The stored number; `otherwise` stands for zero and for what is no number, too. */
const numberOr = (value: unknown, otherwise: number) => asNumber(value) || otherwise

/** What is absent has a default; what is there and no number counts as zero. */
const shareOr = (value: unknown, otherwise: number, max: number) =>
  clampNumber(asNumber(value ?? otherwise), 0, max)

/**
 * Numbers such as 1 count as set, while objects and lists do not, although they are truthy.
 */
const isSet = (value: unknown) => Boolean(value) && typeof value !== 'object'

/** An option that is empty is left out, so that a document without it reads the same. */
function options<Field extends string, Value extends string | number>(values: Record<Field, Value>) {
  // Zero and the empty string both fall out here, so this is only for fields where they mean the
  // same as absence.
  return Object.fromEntries(Object.entries(values).filter(([, value]) => value)) as Partial<
    Record<Field, Value>
  >
}

const colorOption = (value: unknown) => asText(value).trim()
/**
 * Spreading splits the text by code points, so the cut cannot leave half of a surrogate pair.
 */
const textContent = (value: unknown) => [...asText(value)].slice(0, TEXT_MAX_CHARS).join('')
/**
 * A negative size becomes 0, which `options` then leaves out.
 */
const sizeOption = (value: unknown, max: number) => clampNumber(asNumber(value), 0, max)

/**
 * Anything but a record gives a base made of defaults alone. The fallback id is used when the
 * stored one is empty after trimming.
 */
export function normalizeLayerBase(raw: unknown, fallbackId: string) {
  const stored = isRecord(raw) ? raw : {}
  const name = cutText(asText(stored.name).trim(), 60)
  // Values beyond a bound stop there and do not wrap: a rotation of 270 becomes 180, not -90. A
  // missing opacity is 1, but an unreadable one is 0. Only a stored `false` hides a layer.
  return {
    id: cutText(asText(stored.id).trim(), 64) || fallbackId,
    ...(name && { name }),
    role: oneOf(LAYER_ROLES, stored.role) ?? 'decor',
    lockedForMerchant: isSet(stored.lockedForMerchant),
    visible: stored.visible !== false,
    x: roundToTenth(asNumber(stored.x)),
    y: roundToTenth(asNumber(stored.y)),
    width: clampNumber(numberOr(stored.width, 200), 16, 4000),
    height: clampNumber(numberOr(stored.height, 120), 16, 4000),
    rotation: clampNumber(asNumber(stored.rotation), -180, 180),
    opacity: shareOr(stored.opacity, 1, 1),
  }
}

/**
 * The fields that a type adds to the shared base, so that each reader is checked for its own part.
 */
type Own<Layer extends CanvasLayer> = Omit<Layer, keyof ReturnType<typeof normalizeLayerBase>>

/**
 * Texts and numbers go through `options` separately because it gives all its fields one value
 * type; mixed, `stroke` could be a number to the compiler.
 */
function rect(raw: Raw): Own<CanvasRectLayer> {
  return {
    type: 'rect',
    fill: asText(raw.fill).trim() || '#ffffff',
    radius: clampNumber(asNumber(raw.radius), 0, 500),
    ...options({ stroke: colorOption(raw.stroke), shadowColor: colorOption(raw.shadowColor) }),
    ...options({ strokeWidth: sizeOption(raw.strokeWidth, 40), shadowBlur: sizeOption(raw.shadowBlur, 120) }),
  }
}

/**
 * A pan of 0 is a real position at the edge and is kept, whereas a zoom of 0 means nothing and
 * becomes 1.
 */
function image(raw: Raw): Own<CanvasImageLayer> {
  return {
    type: 'image',
    src: asText(raw.src).trim(),
    fit: raw.fit === 'contain' ? 'contain' : 'cover',
    zoom: clampNumber(numberOr(raw.zoom, 1), 1, 3),
    panX: shareOr(raw.panX, 50, 100),
    panY: shareOr(raw.panY, 50, 100),
    radius: clampNumber(asNumber(raw.radius), 0, 500),
    filter: oneOf(COLOR_TONES, raw.filter) ?? 'none',
    ...options({ filledWith: asText(raw.filledWith).trim() }),
  }
}

function text(raw: Raw): Own<CanvasTextLayer> {
  const fontSize = clampNumber(numberOr(raw.fontSize, 48), 16, 260)
  // By default letters may shrink to half their size but not below 18, so 48 gives 24 and 30 gives
  // 18. The font size is at least 16, so the bounds of 14 and `fontSize` below cannot cross.
  const smallest = numberOr(raw.minFontSize, Math.max(18, Math.round(fontSize / 2)))
  return {
    type: 'text',
    text: textContent(raw.text),
    fontPreset: oneOf(FONT_PRESET_IDS, raw.fontPreset) ?? 'sans',
    fontSize,
    minFontSize: clampNumber(smallest, 14, fontSize),
    maxLines: clampNumber(Math.round(asNumber(raw.maxLines)), 0, 20),
    autoFit: isSet(raw.autoFit),
    fontWeight: raw.fontWeight === 'normal' ? 'normal' : 'bold',
    fill: asText(raw.fill).trim() || '#1e293b',
    align: oneOf(TEXT_ALIGNMENTS, raw.align) ?? 'center',
    lineHeight: clampNumber(numberOr(raw.lineHeight, 1.25), 0.9, 2.5),
    ...options({
      filledWith: textContent(raw.filledWith),
      stroke: colorOption(raw.stroke),
      shadowColor: colorOption(raw.shadowColor),
      highlightColor: colorOption(raw.highlightColor),
    }),
    ...options({
      strokeWidth: sizeOption(raw.strokeWidth, 30),
      shadowBlur: sizeOption(raw.shadowBlur, 80),
      highlightRadius: sizeOption(raw.highlightRadius, 120),
    }),
  }
}

/**
 * The keys are the stored type names. A new type needs a reader here and its name in the list that
 * `normalizeCanvasLayer` accepts.
 */
const readers = { rect, image, text }

/** The layer at a place of the stored list, or null for what is none. */
export function normalizeCanvasLayer(raw: unknown, index = 0): CanvasLayer | null {
  if (!isRecord(raw)) return null
  const type = oneOf(['rect', 'image', 'text'], raw.type)
  return type ? { ...normalizeLayerBase(raw, `layer-${index + 1}`), ...readers[type](raw) } : null
}

function readLayers(list: unknown): CanvasLayer[] {
  const layers: CanvasLayer[] = []
  for (const [index, entry] of (Array.isArray(list) ? list : []).entries()) {
    // Only layers that were kept count towards the limit, so invalid entries do not use up places.
    // Further layers, the frontmost ones, are dropped.
    if (layers.length === MAX_CANVAS_LAYERS) break
    const layer = normalizeCanvasLayer(entry, index)
    if (!layer) continue
    // Fallback ids are checked as well: a layer without an id in second place would be `layer-2`,
    // which an earlier one may already have stored.
    const isTaken = layers.some(({ id }) => id === layer.id)
    layers.push(isTaken ? { ...layer, id: newLayerId(layer.type) } : layer)
  }
  return layers
}

function readBackgroundImage(value: unknown): CanvasBackgroundImage | null {
  if (!isRecord(value)) return null
  // A picture without an address is as good as none, whatever its other fields say.
  const src = asText(value.src).trim()
  return src
    ? { src, fit: oneOf(BACKGROUND_FITS, value.fit) ?? 'cover', opacity: shareOr(value.opacity, 1, 1) }
    : null
}

/** A valid document out of whatever came; null for what is none, and for other versions. */
export function normalizeCanvasDoc(raw: unknown): CanvasDoc | null {
  // The comparison is strict, so a version stored as the text `1` is refused, too.
  if (!isRecord(raw) || raw.version !== 1) return null
  const orientation = raw.orientation === 'horizontal' ? 'horizontal' : 'vertical'
  // The size follows from the orientation alone; a stored width or height is not looked at.
  const { width, height } = CANVAS_SIZES[orientation]
  const backgroundImage = readBackgroundImage(raw.backgroundImage)
  // Spreading `null` adds nothing, so without a picture the key is absent and not set to `null`.
  return {
    version: 1,
    orientation,
    width,
    height,
    background: asText(raw.background).trim() || '#ffffff',
    ...(backgroundImage && { backgroundImage }),
    layers: readLayers(raw.layers),
  }
}
