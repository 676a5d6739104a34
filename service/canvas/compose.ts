import type {
  CanvasBox,
  CanvasDoc,
  CanvasImageLayer,
  CanvasLayer,
  CanvasOrientation,
  CanvasTextLayer,
  LayerRole,
  TextAlignment,
} from '@/ads/canvas/canvasDoc'
import { CANVAS_SIZES } from '../../src/ads/canvas/canvasDoc'
import { MEDIA } from '../core/answers'
import { grounds, type GroundName } from '../media/artwork/grounds'
import type { ShowcasePicture } from '../media/artwork/showcasePictures'
import { emsOf, setInLines } from './lines'

/** An ad that is made by hand, before its words and pictures have their places. */
export interface Composition {
  shape: CanvasOrientation
  ground: GroundName
  headline: string
  line: string
  price?: string
  picture?: ShowcasePicture
  /** Several things with their prices, all written by hand, in place of one. */
  rows?: readonly { name: string; price: string; picture: ShowcasePicture }[]
  /** Places for several of the merchant's products, which show nothing but their pictures. */
  places?: readonly ShowcasePicture[]
  storeName?: string
  /** Leaves a place for the merchant's sign. */
  hasLogo?: boolean
}

const isRightToLeft = (text: string) => /\p{Script=Arabic}/u.test(text)

const place = ({ x, y, width, height }: CanvasBox) => ({
  x: Math.round(x),
  y: Math.round(y),
  width: Math.round(width),
  height: Math.round(height),
  rotation: 0,
  opacity: 1,
  visible: true,
  lockedForMerchant: false,
})

const image = (id: string, role: LayerRole, src: string, box: CanvasBox): CanvasImageLayer => ({
  id,
  type: 'image',
  role,
  src,
  ...place(box),
  fit: 'cover',
  zoom: 1,
  panX: 50,
  panY: 50,
  radius: Math.round(box.width / 2),
  filter: 'none',
})

const cutoutUrl = (picture: ShowcasePicture) => `${MEDIA}templates/cutout/${picture}.png`
const groundUrl = (ground: GroundName, shape: string) => `${MEDIA}templates/ground/${ground}-${shape}.png`

/** What never moves: it keeps the ad together. */
const locked = (id: string, box: CanvasBox, fill: string, radius: number, opacity: number): CanvasLayer => ({
  id,
  type: 'rect',
  role: 'decor',
  ...place(box),
  fill,
  radius,
  opacity,
  lockedForMerchant: true,
})

interface Lettering {
  role: LayerRole
  text: string
  size: number
  most?: number
  fill: string
  weight?: CanvasTextLayer['fontWeight']
}

/** Puts texts one under the other into a box, around its middle. */
function stacked(
  texts: readonly (Lettering & { above: number })[],
  box: CanvasBox,
  ground: GroundName,
  align: TextAlignment,
) {
  const { letters, tag } = grounds[ground]
  const pieces = texts
    .filter(({ text }) => text)
    .map(({ role, text, size: largest, most = 1, fill, weight = 'bold', above }) => {
      const isPrice = role === 'price'
      const { size, lines } = setInLines(text, largest, box.width * 0.98, most)
      const lineHeight = isPrice ? 1.25 : 1.2
      const height = isPrice ? size * 1.7 : Math.ceil(lines.length * size * lineHeight) + 2
      const width = isPrice ? Math.min(box.width, (emsOf(text) + 1.3) * size) : box.width
      const x = box.x + (box.width - width) * { left: 0, center: 0.5, right: 1 }[align]
      const layer: CanvasTextLayer = {
        id: role,
        type: 'text',
        role,
        ...place({ x, y: 0, width, height }),
        text: lines.join('\n'),
        fontPreset: role === 'headline' ? (letters ?? 'sans') : 'sans',
        fontSize: size,
        minFontSize: Math.round(size / 2),
        maxLines: Math.max(most, lines.length),
        autoFit: true,
        fontWeight: weight,
        fill,
        align: isPrice ? 'center' : align,
        lineHeight,
        ...(isPrice && { highlightColor: tag, highlightRadius: Math.min(120, Math.round(height / 2)) }),
      }
      return { layer, above, height }
    })
  const total = pieces.reduce((sum, { above, height }) => sum + above + height, 0)
  let y = box.y + Math.max(0, (box.height - total) / 2)
  return pieces.map(({ layer, above, height }) => {
    y += above
    const placed = { ...layer, y: Math.round(y) }
    y += height
    return placed
  })
}

function sign({ hasLogo }: Composition, x: number, y: number): CanvasLayer[] {
  return hasLogo ? [{ ...image('logo', 'logo', '', { x, y, width: 112, height: 112 }), fit: 'contain' }] : []
}

/** One thing, large. */
function hero(ad: Composition): CanvasLayer[] {
  const { shape, ground, headline, line, price = '', picture, storeName = '' } = ad
  const { width, height } = CANVAS_SIZES[shape]
  const look = grounds[ground]
  const isWide = shape === 'horizontal'
  const isMirrored = isRightToLeft(headline)
  const side = isWide ? 850 : 860
  const art = isWide
    ? { x: isMirrored ? 90 : width - side - 90, y: 115, width: side, height: side }
    : { x: (width - side) / 2, y: height - side - 84, width: side, height: side }
  const margin = side * 0.04
  const plate = { x: art.x - margin, y: art.y - margin, width: side + 2 * margin, height: side + 2 * margin }
  const words = isWide
    ? { x: isMirrored ? 1000 : 110, y: 190, width: 810, height: 760 }
    : { x: 86, y: 190, width: 908, height: 660 }
  const align = isWide ? (isMirrored ? 'right' : 'left') : 'center'
  const signX = isWide ? (isMirrored ? width - 222 : 110) : (width - 112) / 2
  return [
    locked('plate', plate, look.accent, 500, 0.22),
    ...(picture ? [image('picture', 'productImage', cutoutUrl(picture), art)] : []),
    ...sign(ad, signX, 70),
    ...stacked(
      [
        { role: 'storeName', text: storeName, size: isWide ? 48 : 40, fill: look.line, above: 0 },
        {
          role: 'headline',
          text: headline,
          size: isWide ? 158 : 136,
          most: 2,
          fill: look.headline,
          above: 22,
        },
        {
          role: 'sellingPoints',
          text: line,
          size: isWide ? 56 : 50,
          most: 2,
          fill: look.line,
          above: 26,
          weight: 'normal',
        },
        { role: 'price', text: price, size: 76, fill: look.tagText, above: 40 },
      ],
      words,
      ground,
      align,
    ),
  ]
}

/** Two beside each other. */
function pictures(places: readonly ShowcasePicture[], panel: CanvasBox): CanvasLayer[] {
  const rows = Math.ceil(places.length / 2)
  const cell = { width: panel.width / 2, height: panel.height / rows }
  const side = Math.min(cell.width, cell.height) * 0.96
  return places.map((picture, index) => {
    const x = panel.x + (index % 2) * cell.width + (cell.width - side) / 2
    const y = panel.y + Math.floor(index / 2) * cell.height + (cell.height - side) / 2
    const box = { x, y, width: side, height: side }
    return image(`picture-${index + 1}`, 'productImage', cutoutUrl(picture), box)
  })
}

/** Every row is the merchant's to write: a product put into one of its pictures would get another one's price. */
function menu({ shape, ground, headline, rows = [] }: Composition, panel: CanvasBox): CanvasLayer[] {
  const { width } = CANVAS_SIZES[shape]
  const look = grounds[ground]
  const isMirrored = isRightToLeft(headline)
  const step = (panel.height - 60) / rows.length
  const side = Math.min(step * 0.86, 200)
  /** Named for a page that reads from left to right; the other way round it is mirrored. */
  const at = (x: number, middle: number, room: number, tall: number): CanvasBox => ({
    x: isMirrored ? width - x - room : x,
    y: middle - tall / 2,
    width: room,
    height: tall,
  })
  const [start, end] = isMirrored ? (['right', 'left'] as const) : (['left', 'right'] as const)
  return rows.flatMap(({ name, price, picture }, index) => {
    const middle = panel.y + 30 + (index + 0.5) * step
    const words = (id: string, text: string, box: CanvasBox, align: TextAlignment) =>
      stacked([{ role: 'decor', text, size: 48, fill: look.headline, above: 0 }], box, ground, align).map(
        (layer) => ({ ...layer, id: `${id}-${index + 1}` }),
      )
    return [
      {
        ...image(`picture-${index + 1}`, 'decor', cutoutUrl(picture), at(96, middle, side, side)),
        name,
      },
      ...words('name', name, at(side + 124, middle, 460, 60), start),
      ...words('price', price, at(width - 304, middle, 200, 60), end),
    ]
  })
}

/** Below a heading, what there is: in rows with their prices, or as pictures only. */
function board(ad: Composition): CanvasLayer[] {
  const { shape, ground, headline, line, places = [], storeName = '' } = ad
  const { width, height } = CANVAS_SIZES[shape]
  const look = grounds[ground]
  const panel = { x: 60, y: 560, width: width - 120, height: height - 640 }
  const items = places.length ? pictures(places, panel) : menu(ad, panel)
  return [
    locked('panel', panel, '#ffffff', 56, 0.5),
    ...sign(ad, (width - 112) / 2, 70),
    ...stacked(
      [
        { role: 'storeName', text: storeName, size: 40, fill: look.line, above: 0 },
        { role: 'headline', text: headline, size: 136, fill: look.headline, above: 14 },
        { role: 'sellingPoints', text: line, size: 48, fill: look.line, above: 18, weight: 'normal' },
      ],
      { x: 86, y: 190, width: width - 172, height: 350 },
      ground,
      'center',
    ),
    ...items,
  ]
}

export function composeCanvas(ad: Composition): CanvasDoc {
  const { shape, ground, rows, places } = ad
  const { width, height } = CANVAS_SIZES[shape]
  return {
    version: 1,
    orientation: shape,
    width,
    height,
    background: grounds[ground].ground[0],
    backgroundImage: { src: groundUrl(ground, shape), fit: 'cover', opacity: 1 },
    layers: (rows ?? places) ? board(ad) : hero(ad),
  }
}
