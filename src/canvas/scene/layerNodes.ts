import Konva from 'konva/lib/Core.js'
import type { Context } from 'konva/lib/Context.js'
import { Rect } from 'konva/lib/shapes/Rect.js'
import type {
  CanvasBackgroundImage,
  CanvasDoc,
  CanvasImageLayer,
  CanvasLayer,
  CanvasRectLayer,
  CanvasTextLayer,
  Size,
} from '@/ads/canvas/canvasDoc'
import { fontFamilyOf } from '../text/fonts'
import { createTextMeasurer, takeLanguage } from '../text/measureText'
import { layOutText } from '../text/textLayout'
import { pictureCut, type PictureFrame } from './pictureCut'
import type { CanvasPictures, FramedPicture, Picture } from './pictures'
import { tonedPicture } from './tonedPicture'

const measure = createTextMeasurer()

const MISSING = '#dc2626'

export type ContentNode = Konva.Shape | Konva.Group

/** How the canvas is drawn: for the editor, with marks where pictures are missing, or as the finished picture. */
export interface Drawing {
  pictures: CanvasPictures
  showsSlots: boolean
}

export function backgroundNodes(doc: CanvasDoc, { pictures }: Drawing): ContentNode[] {
  const { width, height, background, backgroundImage } = doc
  const colour = new Rect({ width, height, fill: background })
  if (!backgroundImage?.src) return [colour]
  const frame = backgroundFrame(doc, backgroundImage)
  const picture = pictures.find(frame)
  if (picture === 'failed') return [colour, pictureSign(doc, MISSING, true)]
  if (picture === 'coming') return [colour]
  return [colour, pictureShape(frame, picture, { opacity: backgroundImage.opacity })]
}

export function backgroundFrame({ width, height }: Size, { src, fit }: CanvasBackgroundImage): FramedPicture {
  return { width, height, src, fit }
}

export function layerNode(layer: CanvasLayer, drawing: Drawing): ContentNode {
  const { x, y, rotation, opacity, visible } = layer
  const node = drawnLayer(layer, drawing)
  return node.setAttrs({ x, y, rotation, opacity, visible })
}

function drawnLayer(layer: CanvasLayer, drawing: Drawing): ContentNode {
  if (layer.type === 'rect') return rectNode(layer)
  return layer.type === 'image' ? imageNode(layer, drawing) : textNode(layer, drawing)
}

function rectNode({ width, height, fill, radius, stroke, strokeWidth = 0, ...layer }: CanvasRectLayer) {
  return new Rect({ width, height, fill, cornerRadius: radius, stroke, strokeWidth, ...shadow(layer, 12) })
}

function imageNode(layer: CanvasImageLayer, { pictures, showsSlots }: Drawing): ContentNode {
  const { width, height, src, radius, filter } = layer
  const picture = src ? pictures.find(layer) : 'empty'
  if (typeof picture !== 'string') return pictureShape(layer, picture, { radius, filter })
  if (picture === 'empty' && !showsSlots) return new Konva.Group()
  const place = new Rect({ width, height, cornerRadius: radius, fill: '#e2e8f0' })
  if (picture === 'coming') return place
  const isMissing = picture === 'failed'
  const stroke = isMissing ? MISSING : '#94a3b8'
  place.setAttrs({ stroke, strokeWidth: 2, dash: [12, 8] })
  return new Konva.Group({ isolated: layer.opacity < 1 }).add(place, pictureSign(layer, stroke, isMissing))
}

/** A little picture in the middle of the place where one belongs, crossed out when it can't be had. */
function pictureSign({ width, height }: Size, stroke: string, isCrossedOut: boolean): Konva.Shape {
  const size = Math.min(120, width / 2, height / 2)
  return new Konva.Shape({
    x: (width - size) / 2,
    y: (height - size) / 2,
    scale: { x: size / 24, y: size / 24 },
    stroke,
    strokeWidth: 1.6,
    lineCap: 'round',
    lineJoin: 'round',
    sceneFunc(context, shape) {
      context.beginPath()
      context.translate(2, 4)
      Konva.Util.drawRoundedRectPath(context, 20, 16, 3)
      context.moveTo(2, 14)
      context.lineTo(8, 8)
      context.lineTo(14, 14)
      context.moveTo(12, 12)
      context.lineTo(14.5, 9.5)
      context.lineTo(18, 13)
      if (isCrossedOut) {
        context.moveTo(0, 18)
        context.lineTo(20, -2)
      }
      context.strokeShape(shape)
    },
  })
}

/** Safari draws nothing any more when too many canvases wait to be found unneeded. */
class TonedShape extends Konva.Shape {
  toned: HTMLCanvasElement | null = null

  override destroy(): this {
    if (this.toned) Konva.Util.releaseCanvas(this.toned)
    return super.destroy()
  }
}

interface PictureLook {
  radius?: number
  filter?: CanvasImageLayer['filter']
  opacity?: number
}

function pictureShape(frame: PictureFrame, picture: Picture, look: PictureLook): Konva.Shape {
  const { width, height } = frame
  const { radius = 0, filter = 'none', opacity = 1 } = look
  const { from, to } = pictureCut(frame, picture)
  const { image } = picture
  const toned = filter === 'none' ? null : tonedPicture(image, from, to, filter)
  const shape = new TonedShape({
    width,
    height,
    opacity,
    sceneFunc(context) {
      if (radius) {
        context.beginPath()
        Konva.Util.drawRoundedRectPath(context, width, height, radius)
        context.clip()
      }
      context.imageSmoothingQuality = 'high'
      if (toned) context.drawImage(toned, to.x, to.y, to.width, to.height)
      else context.drawImage(image, from.x, from.y, from.width, from.height, to.x, to.y, to.width, to.height)
    },
  })
  shape.toned = toned
  return shape
}

function textNode(layer: CanvasTextLayer, { showsSlots }: Drawing): ContentNode {
  const { width, height, highlightColor, highlightRadius = 20 } = layer
  // Nobody prints the pill of a price that isn't there.
  if (!layer.text.trim() && !showsSlots) return new Konva.Group()
  const text = textShape(layer)
  if (!highlightColor) return text
  const pill = new Rect({ width, height, fill: highlightColor, cornerRadius: highlightRadius })
  return new Konva.Group({ isolated: layer.opacity < 1 }).add(pill, text)
}

/** Where the text of a layer stands, in the size and the lines that were found to fit. */
export function placeText(layer: CanvasTextLayer) {
  const { fontSize, lines } = layOutText(layer, measure)
  const lineHeight = fontSize * layer.lineHeight
  const height = lines.length * lineHeight
  return {
    font: `${layer.fontWeight} ${fontSize}px ${fontFamilyOf(layer.fontPreset)}`,
    lines,
    lineHeight,
    height,
    // A pill holds its text in the middle and keeps its ends free.
    top: layer.highlightColor ? (layer.height - height) / 2 : 0,
    inset: layer.highlightColor ? 12 : 0,
  }
}

function textShape(layer: CanvasTextLayer): Konva.Shape {
  const { fill, stroke, strokeWidth = 0, align, width, height } = layer
  const { font, lines, lineHeight, top, inset, ...text } = placeText(layer)
  const x = { left: inset, center: width / 2, right: width - inset }[align]

  function eachLine(context: Context, draw: (text: string, x: number, y: number) => void): void {
    takeLanguage(context._context)
    context.font = font
    context.textAlign = align
    context.textBaseline = 'alphabetic'
    const { fontBoundingBoxAscent: ascent, fontBoundingBoxDescent: descent } = context.measureText('')
    const baseline = top + (lineHeight + ascent - descent) / 2
    lines.forEach((line, place) => {
      context.direction = line.direction
      draw(line.text, x, baseline + place * lineHeight)
    })
  }

  return new Konva.Shape({
    width,
    height,
    fill,
    stroke,
    // Half of it lies under the letters.
    strokeWidth: 2 * strokeWidth,
    lineJoin: 'round',
    ...shadow(layer, 8),
    // A text may be longer than its box, and accents and tails reach beyond their line: what lies outside is cut off.
    selfRectFunc: () => ({
      x: -lineHeight / 4,
      y: Math.min(0, top) - lineHeight / 2,
      width: width + lineHeight / 2,
      height: Math.max(height, text.height) + lineHeight,
    }),
    sceneFunc(context) {
      if (stroke && strokeWidth) {
        context.strokeStyle = stroke
        context.lineWidth = 2 * strokeWidth
        eachLine(context, (text, left, baseline) => context.strokeText(text, left, baseline))
      }
      context.fillStyle = fill
      eachLine(context, (text, left, baseline) => context.fillText(text, left, baseline))
    },
  })
}

function shadow({ shadowColor, shadowBlur }: { shadowColor?: string; shadowBlur?: number }, blur: number) {
  return shadowColor ? { shadowColor, shadowBlur: shadowBlur ?? blur, shadowOffsetY: 4 } : {}
}
