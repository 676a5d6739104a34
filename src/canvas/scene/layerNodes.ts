import Konva from 'konva/lib/Core.js'
import type { Context } from 'konva/lib/Context.js'
import { Rect } from 'konva/lib/shapes/Rect.js'
import type {
  CanvasDoc,
  CanvasImageLayer,
  CanvasLayer,
  CanvasRectLayer,
  CanvasTextLayer,
} from '@/ads/canvas/canvasDoc'
import { fontFamilyOf } from '../text/fonts'
import { createTextMeasurer, takeLanguage } from '../text/measureText'
import { layOutText } from '../text/textLayout'
import { pictureCut, type PictureFrame } from './pictureCut'
import type { CanvasPictures, Picture } from './pictures'
import { tonedPicture } from './tonedPicture'

const measure = createTextMeasurer()

type ContentNode = Konva.Shape | Konva.Group

/** How the canvas is drawn: for the editor, with marks where pictures are missing, or as the finished picture. */
export interface Drawing {
  pictures: CanvasPictures
  showsSlots: boolean
}

export function backgroundNodes(doc: CanvasDoc, { pictures }: Drawing): ContentNode[] {
  const { width, height, background, backgroundImage } = doc
  const colour = new Rect({ width, height, fill: background })
  if (!backgroundImage?.src) return [colour]
  const picture = pictures.find(backgroundImage.src)
  if (typeof picture === 'string') return [colour]
  const frame = { width, height, fit: backgroundImage.fit }
  return [colour, pictureShape(frame, picture, { opacity: backgroundImage.opacity })]
}

export function layerNode(layer: CanvasLayer, drawing: Drawing): ContentNode {
  const { x, y, rotation, opacity, visible } = layer
  const node = drawnLayer(layer, drawing)
  return node.setAttrs({ x, y, rotation, opacity, visible })
}

function drawnLayer(layer: CanvasLayer, drawing: Drawing): ContentNode {
  if (layer.type === 'rect') return rectNode(layer)
  return layer.type === 'image' ? imageNode(layer, drawing) : textNode(layer)
}

function rectNode({ width, height, fill, radius, stroke, strokeWidth = 0, ...layer }: CanvasRectLayer) {
  return new Rect({ width, height, fill, cornerRadius: radius, stroke, strokeWidth, ...shadow(layer, 12) })
}

function imageNode(layer: CanvasImageLayer, { pictures, showsSlots }: Drawing): ContentNode {
  const { width, height, src, radius, filter } = layer
  const picture = src ? pictures.find(src) : 'empty'
  if (typeof picture !== 'string') return pictureShape(layer, picture, { radius, filter })
  if (picture === 'empty' && !showsSlots) return new Konva.Group()
  const place = new Rect({ width, height, cornerRadius: radius, fill: '#e2e8f0' })
  if (picture === 'coming') return place
  const isMissing = picture === 'failed'
  place.setAttrs({ stroke: isMissing ? '#dc2626' : '#94a3b8', strokeWidth: 2, dash: [12, 8] })
  return isMissing ? new Konva.Group().add(place, missingMark(layer)) : place
}

/** A crossed-out picture in the middle of its place. */
function missingMark({ width, height }: CanvasImageLayer): Konva.Shape {
  const size = Math.min(160, width / 2, height / 2)
  return new Konva.Shape({
    x: (width - size) / 2,
    y: (height - size) / 2,
    stroke: '#dc2626',
    strokeWidth: size / 12,
    lineCap: 'round',
    lineJoin: 'round',
    sceneFunc(context, shape) {
      context.beginPath()
      context.rect(0, size * 0.1, size, size * 0.8)
      context.moveTo(size * 0.15, size * 0.75)
      context.lineTo(size * 0.4, size * 0.45)
      context.lineTo(size * 0.7, size * 0.75)
      context.moveTo(0, size)
      context.lineTo(size, 0)
      context.strokeShape(shape)
    },
  })
}

interface PictureLook {
  radius?: number
  filter?: CanvasImageLayer['filter']
  opacity?: number
}

function pictureShape(frame: PictureFrame, picture: Picture, look: PictureLook): Konva.Shape {
  const { width, height } = frame
  const { radius = 0, filter = 'none', opacity = 1 } = look
  const size = { width: picture.naturalWidth || width, height: picture.naturalHeight || height }
  const { from, to } = pictureCut(frame, size)
  const toned = filter === 'none' ? null : tonedPicture(picture, from, to, filter)
  return new Konva.Shape({
    width,
    height,
    opacity,
    sceneFunc(context) {
      if (radius) {
        context.beginPath()
        Konva.Util.drawRoundedRectPath(context, width, height, radius)
        context.closePath()
        context.clip()
      } else {
        context.beginPath()
        context.rect(0, 0, width, height)
        context.clip()
      }
      context.imageSmoothingQuality = 'high'
      if (toned) context.drawImage(toned, to.x, to.y, to.width, to.height)
      else
        context.drawImage(picture, from.x, from.y, from.width, from.height, to.x, to.y, to.width, to.height)
    },
  })
}

function textNode(layer: CanvasTextLayer): ContentNode {
  const { width, height, highlightColor, highlightRadius = 20 } = layer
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
    // A text may be longer than its box.
    selfRectFunc: () => ({
      x: 0,
      y: Math.min(0, top),
      width,
      height: Math.max(height, text.height),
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
