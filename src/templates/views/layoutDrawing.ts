/*
 * Computes a layout's drawing as plain data: rectangles, images and texts with SVG attributes, in
 * units of which 100 make the width. drawLayout turns each slot's fractions into a box and hands
 * it to drawProduct, drawLogo or drawText, which share the content and height scale of that call.
 * Each of them returns real content where there is some and a placeholder otherwise, and the
 * editable flag changes how placeholders and outlines look. Texts get their size from fitText.
 */
import { optimizedImageUrl } from '@/core/media/imageUrl'
import { t } from '@/core/messages/catalog'
import type { LayoutSchema, LayoutSlot } from '../catalog/rows'
import { fitText } from './fitText'

/** What an ad shows in one product slot. */
export interface LayoutPreviewProduct {
  imageUrl: string
  /** Name, price and the like, as the ad writes them. */
  displayLines?: readonly string[]
}

export interface LayoutContent {
  /** Entry 2 fills the slot whose index is 2. */
  products?: readonly (LayoutPreviewProduct | null | undefined)[]
  /**
   * An empty text counts as none, so its slot shows a placeholder.
   */
  topLabel?: string
  bottomText?: string
  showLogo?: boolean
  logoUrl?: string
  /**
   * Applies to product pictures; a logo is contained whatever this says. Left out, it means
   * 'contain'.
   */
  imageFit?: 'contain' | 'cover'
  /** Slots then invite to be filled. */
  editable?: boolean
}

/**
 * In units of the drawing, with x and y at the upper left corner.
 */
export interface Box {
  x: number
  y: number
  width: number
  height: number
}

/** An element of the drawing with its attributes. */
interface Part {
  tag: 'rect' | 'image' | 'text'
  attributes: Record<string, string | number | undefined>
  text?: string
}

export interface DrawnSlot {
  slot: LayoutSlot
  box: Box
  /** Cut off at the slot's edges. */
  parts: Part[]
  /** Over the slot's edges. */
  outline?: Part
}

/** The drawing is 100 units wide. */
export function layoutHeight(aspectRatio: string): number {
  // A missing or unreadable side becomes undefined or NaN and a zero stays 0. All are falsy, so
  // the height is 100 and nothing is divided by zero.
  const [width, height] = aspectRatio.split(':').map(Number)
  return width && height ? (100 * height) / width : 100
}

const rect = (box: Box, attributes: Part['attributes']): Part => ({
  tag: 'rect',
  attributes: { ...box, ...attributes },
})

/**
 * 'slice' fills the box and crops what goes over it; 'meet' shows the whole picture and may leave
 * room at two sides.
 */
const image = (box: Box, href: string, fit: LayoutContent['imageFit']): Part => ({
  tag: 'image',
  attributes: { ...box, href, preserveAspectRatio: `xMidYMid ${fit === 'cover' ? 'slice' : 'meet'}` },
})

/**
 * Sizes stop at 0, since a box narrower than twice the inset would otherwise get a negative width.
 */
const inset = ({ x, y, width, height }: Box, by: number): Box => ({
  x: x + by,
  y: y + by,
  width: Math.max(0, width - 2 * by),
  height: Math.max(0, height - 2 * by),
})

const INK = 'var(--ink)'
const MUTED = 'var(--ink-3)'
const LINE = 'var(--line-strong)'
const BRAND = 'var(--brand-strong)'

interface LabelRules {
  widest: number
  largest: number
  smallest: number
  fill: string
  weight?: number
  isLeft?: boolean
}

/**
 * Centres the text on the box's height and, unless isLeft is set, on its width. The smallest size
 * wins over the largest if the two cross, as they can in a very low box. A text that still does
 * not fit is cut.
 */
function label(text: string, box: Box, rules: LabelRules): Part {
  const { widest, largest, smallest, fill, weight = 500, isLeft } = rules
  const fitted = fitText(text, widest, largest, smallest)
  return {
    tag: 'text',
    text: fitted.text,
    attributes: {
      x: isLeft ? box.x + 0.5 : box.x + box.width / 2,
      y: box.y + box.height / 2,
      'font-size': fitted.size,
      'font-weight': weight,
      'text-anchor': isLeft ? 'start' : 'middle',
      'dominant-baseline': 'central',
      fill,
    },
  }
}

const clamp = (value: number, least: number, most: number) => Math.min(most, Math.max(least, value))

/** The lines of a product stand over a shade at its lower edge, the last one lowest. */
function productLines(lines: readonly string[], box: Box, shade: string): Part[] {
  // A box 40 high would give 6.4 and is held at 3.5; one 5 high would give 0.8 and is raised to
  // 1.4.
  const size = clamp(0.16 * box.height, 1.4, 3.5)
  const margin = 0.4 * size
  // The baseline of the last line, a little above the edge to leave room for descenders. Earlier
  // lines go up by 1.18 sizes each: at size 3.5 the first of two stands 4.13 higher.
  const bottom = box.y + box.height - 0.35 * size
  // The shade covers the lower half and comes first in the list, because SVG paints later elements
  // over earlier ones.
  const half = { ...box, y: box.y + box.height / 2, height: box.height / 2 }
  return [
    rect(half, { fill: `url(#${shade})` }),
    ...lines.map((line, index): Part => ({
      tag: 'text',
      text: fitText(line, box.width - 2 * margin, size).text,
      attributes: {
        x: box.x + margin,
        y: bottom - (lines.length - 1 - index) * 1.18 * size,
        'font-size': size,
        'font-weight': 600,
        fill: '#fff',
      },
    })),
  ]
}

/** Where each slot of a layout stands and what is drawn in it; `shade` names the gradient under product lines. */
export function drawLayout(
  schema: LayoutSchema,
  aspectRatio: string,
  content: LayoutContent,
  shade: string,
): DrawnSlot[] {
  const height = layoutHeight(aspectRatio)
  // Stays 1 for square and wide drawings and grows with tall ones: 9:16 gives about 1.78. It
  // raises the size limit of placeholder names outside editing.
  const scale = Math.max(100, height) / 100
  const { products, topLabel = '', bottomText = '', showLogo, logoUrl, imageFit, editable } = content

  function drawProduct(slot: LayoutSlot, box: Box): Omit<DrawnSlot, 'slot' | 'box'> {
    // Without an index there is no product to take, even if the list has some; the placeholder
    // then counts from 0 and reads as number 1.
    const product = slot.index === undefined ? null : products?.[slot.index]
    if (!product) {
      const name = t(editable ? 'misc.tplProduct' : 'misc.tplProductName', { n: (slot.index ?? 0) + 1 })
      // In a square drawing, a box 40 high gives 4.8 when editing (0.12 * 40) and also 4.8
      // otherwise, where 0.4 * 40 = 16 meets the limit.
      const largest = editable ? clamp(0.12 * box.height, 3, 6) : Math.min(0.4 * box.height, 4.8 * scale)
      const frame = {
        fill: 'var(--brand-soft)',
        stroke: 'var(--brand-line)',
        'stroke-width': 0.4,
        'stroke-dasharray': editable ? '1.5 1.5' : undefined,
        rx: 1,
      }
      const words = { widest: 0.86 * box.width, largest, smallest: 1.6, fill: BRAND }
      return { parts: [rect(box, frame), label(name, box, words)] }
    }
    const { imageUrl, displayLines = [] } = product
    // The outline is kept apart from the parts because a stroke lies half outside its rectangle,
    // and cutting at the slot's edges would take that half away.
    return {
      parts: [
        imageUrl
          ? image(box, optimizedImageUrl(imageUrl, 'thumb-md'), imageFit)
          : rect(box, { fill: 'var(--brand-soft)', rx: 1 }),
        ...(displayLines.length ? productLines(displayLines, box, shade) : []),
      ],
      outline: editable ? rect(box, { fill: 'none', stroke: BRAND, 'stroke-width': 0.4, rx: 1 }) : undefined,
    }
  }

  function drawLogo(box: Box): Omit<DrawnSlot, 'slot' | 'box'> {
    const dashes = { fill: 'none', stroke: LINE, 'stroke-width': 0.3, 'stroke-dasharray': '1 1', rx: 0.8 }
    const outline = editable ? rect(box, dashes) : undefined
    // Both are needed: a logo that is switched on but has no address still gets the placeholder.
    if (showLogo && logoUrl) {
      // The inset keeps the picture clear of the dashed outline, whose stroke reaches 0.15 into
      // the box.
      return { parts: [image(inset(box, 0.3), optimizedImageUrl(logoUrl, 'thumb-sm'), 'contain')], outline }
    }
    const largest = Math.min(0.5 * box.height, editable ? 8 : 3.6 * scale)
    const words = { widest: 0.86 * box.width, largest, smallest: 1.4, fill: MUTED, weight: 400 }
    return {
      parts: [
        ...(editable ? [] : [rect(box, { fill: 'var(--surface)', rx: 0.8 })]),
        label(t(editable ? 'misc.tplLogo' : 'misc.tplLogoName'), box, words),
      ],
      outline,
    }
  }

  function drawText({ key, align }: LayoutSlot, box: Box): Omit<DrawnSlot, 'slot' | 'box'> {
    // Any key other than 'topLabel' that gets here shows the bottom text, 'slogan' for one.
    const text = key === 'topLabel' ? topLabel : bottomText
    const isLeft = align === 'left'
    // Taking 1 off the width leaves half a unit at each side, which matches the 0.5 by which
    // label() moves left-aligned text in.
    const rules = { widest: box.width - 1, largest: clamp(0.5 * box.height, 2, 3.8), smallest: 1.6, isLeft }
    if (text) return { parts: [label(text, box, { ...rules, fill: INK })] }
    if (editable) {
      return { parts: [label(t('misc.tplAddText'), box, { ...rules, fill: MUTED, weight: 400 })] }
    }
    // With neither text nor editing, a bar stands for the line. A box of 50 by 40 gets one 25
    // wide, or 27.5 if left-aligned, and 3 high.
    const bar = { width: (isLeft ? 0.55 : 0.5) * box.width, height: Math.min(0.42 * box.height, 3) }
    const x = isLeft ? box.x + 0.5 : box.x + (box.width - bar.width) / 2
    const y = box.y + (box.height - bar.height) / 2
    return { parts: [rect({ x, y, ...bar }, { fill: LINE, rx: bar.height / 2 })] }
  }

  return schema.slots.map((slot) => {
    // Slots are given as fractions of the drawing, across by 100 and down by its height: y 0.5 is
    // 50 in a square but 88.89 in 9:16.
    const box = { x: slot.x * 100, y: slot.y * height, width: slot.w * 100, height: slot.h * height }
    if (slot.key === 'product') return { slot, box, ...drawProduct(slot, box) }
    return { slot, box, ...(slot.key === 'logo' ? drawLogo(box) : drawText(slot, box)) }
  })
}
