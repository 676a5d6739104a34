/*
 * Renders ads as PNGs from a description of offers, texts and look. The two exported functions
 * both go through draw, which picks one of three layouts: given slots, a price list for several
 * offers, or one large product. Each layout puts its pictures as SVG into the backdrop and lays
 * the lettering over it as images, which stack or the layout itself positions from their measured
 * sizes. An Art function hides from the layouts whether an offer shows a photo or a drawing. For a
 * merchant's ad, the logo and character are added to the finished layout, and the whole is
 * enlarged last.
 */
import sharp, { type OverlayOptions } from 'sharp'
import { looks, ornaments, type Look, type LookName } from './looks'
import { showcasePictures, type ShowcasePicture } from './showcasePictures'
import { columnsOf, framed, type Photo } from './poster'
import { letter, type Piece } from './text'

/** A place for a product, the logo or a text, in fractions of the ad. */
interface Slot {
  /**
   * Decides the content: 'product' takes the next offer, 'topLabel' the headline, 'logo' stays
   * empty for the merchant's sign, and other keys take the line.
   */
  key: string
  x: number
  y: number
  w: number
  h: number
}

export interface Offer {
  name: string
  price: string
  picture: ShowcasePicture
}

/** The finished ad that a template shows before anybody has used it. */
export interface Showcase {
  shape: 'vertical' | 'horizontal'
  look: LookName
  headline: string
  line: string
  /** One offer stands large with its price; several become a price list, or fill the slots. */
  offers: readonly Offer[]
  slots?: readonly Slot[]
}

interface Box {
  x: number
  y: number
  width: number
  height: number
}

/**
 * Width, then height. The layouts work at this size; only drawFilled enlarges the result.
 */
const SIZES = { vertical: [900, 1600], horizontal: [1600, 900] } as const
/**
 * One character of Arabic script anywhere is enough. The layouts ask this of the headline alone,
 * so names and prices don't change the direction of an ad.
 */
const isRightToLeft = (text: string) => /\p{Script=Arabic}/u.test(text)

interface Line {
  piece: Piece
  /** Space that it wants above itself. */
  above: number
}

/** Puts lines one under the other into a box, around its middle. */
function stack(lines: readonly Line[], box: Box, align: 'start' | 'centre' | 'end'): OverlayOptions[] {
  // The space above the first line counts as well. Lines of 100 and 40 with 34 between them make
  // 174, so in a box 600 high they start 213 below its top.
  const total = lines.reduce((sum, { piece, above }) => sum + piece.height + above, 0)
  const space = { start: 0, centre: 0.5, end: 1 }[align]
  // Lines too tall for the box start at its top and run over below, instead of moving up into what
  // stands above.
  let y = box.y + Math.max(0, (box.height - total) / 2)
  return lines.map(({ piece, above }) => {
    y += above
    // A piece wider than its box gives a negative rest and moves left of the box, but not past the
    // edge of the ad.
    const left = Math.max(0, Math.round(box.x + (box.width - piece.width) * space))
    const overlay = { input: piece.input, left, top: Math.round(y) }
    // y carries over from one line to the next, so the lines must be handled in order.
    y += piece.height
    return overlay
  })
}

/**
 * Letters the price first and then fits a pill around it: at size 66 a label 200 wide gives 286 by
 * 116. The width limit goes to the label, and the padding comes on top of it.
 */
async function priceTag(text: string, { tag, tagText }: Look, size: number, width: number): Promise<Piece> {
  const label = await letter({ text, colour: tagText, size, width })
  const box = { width: Math.round(label.width + size * 1.3), height: Math.round(size * 1.75) }
  const ground = `<svg xmlns="http://www.w3.org/2000/svg" width="${box.width}" height="${box.height}"><rect width="100%" height="100%" rx="${box.height / 2}" fill="${tag}"/></svg>`
  const input = sharp(Buffer.from(ground)).composite([{ input: label.input }])
  // Has the shape of a lettered piece, so stack can treat the tag like a line of text.
  return { input: await input.png().toBuffer(), ...box }
}

/** The merchant's own pictures, as far as there are any. */
export interface Photos {
  /** By the places of the offers. */
  offers: readonly (Photo | null)[]
  logo: Photo | null
  character: Photo | null
}

/**
 * Gives the markup for the offer at a place, fitted into the box, or an empty string if there is
 * no such offer.
 */
type Art = (place: number, box: Box) => string

/**
 * A nested svg scales the 200 by 200 square to the box without distortion. Visible overflow keeps
 * the parts that reach beyond the square.
 */
const drawing = (svg: string, { x, y, width, height }: Box) =>
  `<svg x="${x}" y="${y}" width="${width}" height="${height}" viewBox="0 0 200 200" overflow="visible">${svg}</svg>`

/** What the offers look like. */
function artOf(offers: readonly Offer[], photos?: Photos): Art {
  return (place, box) => {
    const [offer, photo] = [offers[place], photos?.offers[place]]
    // A photo goes before the template's drawing. A missing or null one falls through to it, so
    // photos may cover just some of the offers.
    if (photo) return drawing(framed(photo), box)
    return offer ? drawing(showcasePictures[offer.picture], box) : ''
  }
}

/**
 * The art box sets the centre of the ornament and the size of the glow. The markup in more comes
 * last, over the glow and the frame, so products are not covered by them.
 */
function backdrop(look: Look, width: number, height: number, art: Box, more: string): Buffer {
  const [x, y] = [art.x + art.width / 2, art.y + art.height / 2]
  const margin = Math.min(width, height) * 0.045
  // The inner line lies 14 inside the outer one on each side, hence 28 less in width and height.
  const frame = look.isFramed
    ? `<g fill="none" stroke="${look.accent}"><rect x="${margin}" y="${margin}" width="${width - 2 * margin}" height="${height - 2 * margin}" stroke-width="5"/>
       <rect x="${margin + 14}" y="${margin + 14}" width="${width - 2 * margin - 28}" height="${height - 2 * margin - 28}" stroke-width="2" opacity=".6"/></g>`
    : ''
  return Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <defs><linearGradient id="ground" x2=".6" y2="1"><stop stop-color="${look.ground[0]}"/><stop offset="1" stop-color="${look.ground[1]}"/></linearGradient>
    <radialGradient id="glow"><stop stop-color="#fff" stop-opacity=".36"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient></defs>
    <rect width="100%" height="100%" fill="url(#ground)"/>
    ${ornaments[look.ornament]({ width, height, x, y }, look.accent)}
    <circle cx="${x}" cy="${y}" r="${Math.max(art.width, art.height) * 0.74}" fill="url(#glow)"/>${frame}${more}
  </svg>`)
}

/**
 * The ground sets the size of the result, and later overlays cover earlier ones.
 */
const compose = (ground: Buffer, overlays: OverlayOptions[]) =>
  sharp(ground).composite(overlays).png({ compressionLevel: 8 }).toBuffer()

/** One product, large, with its price. */
async function drawHero({ shape, headline, line, offers }: Showcase, look: Look, art: Art): Promise<Buffer> {
  const [width, height] = SIZES[shape]
  const isMirrored = isRightToLeft(headline)
  const isWide = shape === 'horizontal'
  const side = isWide ? 0.88 * height : 0.94 * width
  // In a wide ad the product stands opposite the start of the text: 792 wide, it begins at 760, or
  // at 48 when mirrored. In a tall one it is centred.
  const x = isWide ? (isMirrored ? width * 0.03 : width * 0.97 - side) : (width - side) / 2
  const stage: Box = { x, y: isWide ? height * 0.07 : height * 0.47, width: side, height: side }
  // Must keep clear of the stage. In a wide ad the text ends at 752, just before the product at
  // 760; mirrored, it begins at 848, after the product's end at 840.
  const text: Box = isWide
    ? {
        x: isMirrored ? width * 0.53 : width * 0.06,
        y: height * 0.18,
        width: width * 0.41,
        height: height * 0.49,
      }
    : { x: width * 0.08, y: height * 0.1, width: width * 0.84, height: height * 0.35 }
  const align = isWide ? 'start' : 'centre'
  const family = look.letters
  const [offer] = offers
  // The headline is given 56 % of the height of the box, which leaves the rest for the line and
  // the price. Either of those is left out when empty.
  const lines: Line[] = [
    {
      piece: await letter({
        text: headline,
        colour: look.headline,
        size: isWide ? 106 : 124,
        width: text.width,
        height: text.height * 0.56,
        align,
        family,
      }),
      above: 0,
    },
  ]
  const second = { text: line, colour: look.line, size: isWide ? 42 : 44, width: text.width, align } as const
  if (line) lines.push({ piece: await letter(second), above: 34 })
  if (offer?.price)
    lines.push({ piece: await priceTag(offer.price, look, isWide ? 66 : 72, text.width), above: 36 })
  const ground = backdrop(look, width, height, stage, art(0, stage))
  return compose(ground, stack(lines, text, isWide ? (isMirrored ? 'end' : 'start') : 'centre'))
}

/** A menu: what there is and what it costs. */
async function drawBoard({ shape, headline, line, offers }: Showcase, look: Look, art: Art): Promise<Buffer> {
  const [width, height] = SIZES[shape]
  const isMirrored = isRightToLeft(headline)
  const isWide = shape === 'horizontal'
  const side = isWide ? height * 0.62 : width * 0.74
  const x = isWide ? (isMirrored ? width * 0.97 - side : width * 0.03) : (width - side) / 2
  // Reaches past the lower edge, which crops the picture: in a tall ad it runs from 1120 to 1786
  // of 1600.
  const stage: Box = { x, y: isWide ? height * 0.42 : height * 0.7, width: side, height: side }
  const rows: Box = isWide
    ? {
        x: isMirrored ? width * 0.07 : width * 0.5,
        y: height * 0.12,
        width: width * 0.43,
        height: height * 0.6,
      }
    : { x: width * 0.1, y: height * 0.31, width: width * 0.8, height: height * 0.38 }
  const title: Box = isWide
    ? {
        x: isMirrored ? width * 0.53 : width * 0.05,
        y: height * 0.14,
        width: width * 0.42,
        height: height * 0.3,
      }
    : { x: width * 0.08, y: height * 0.1, width: width * 0.84, height: height * 0.19 }
  const family = look.letters
  const head = {
    text: headline,
    colour: look.headline,
    size: 100,
    width: title.width,
    align: 'centre',
    family,
  } as const
  const second = { text: line, colour: look.line, size: 40, width: title.width, align: 'centre' } as const
  const words = [{ piece: await letter({ ...head, height: title.height * 0.68 }), above: 0 }]
  if (line) words.push({ piece: await letter(second), above: 26 })
  const overlays = stack(words, title, 'centre')
  // Columns and rows come from the number of offers. Draw calls this layout only with two or more,
  // so there is a row to divide by.
  const list = columnsOf(offers.length, rows.width)
  const row = rows.height / list.rows
  // Letters shrink when rows get low: in a tall ad 5 rows of 121.6 keep 48, while 10 rows of 60.8
  // give about 28.
  const size = Math.min(48, row * 0.46)
  let rules = ''
  for (const [index, { name, price }] of offers.entries()) {
    // The name may take 66 % of the column and the price 32 %, so they leave a gap when they share
    // a row.
    const label = await letter({
      text: name,
      colour: look.headline,
      size,
      width: list.columnWidth * 0.66,
      height: row * 0.8,
    })
    const place = list.placeOf(index, isMirrored)
    const [x, y] = [rows.x + place.x, rows.y + place.row * row]
    // Names stand at the start of the column and prices at its end, and mirroring swaps them.
    // Unmirrored, a name has false === false and goes to the left edge, and a price goes to the
    // right; mirrored, it is the other way round.
    const at = (piece: Piece, isEnd: boolean) => ({
      input: piece.input,
      left: Math.round(x + (isEnd === isMirrored ? 0 : list.columnWidth - piece.width)),
      top: Math.round(y + (row - piece.height) / 2),
    })
    overlays.push(at(label, false))
    if (price) {
      const amount = { text: price, colour: look.tag, size, width: list.columnWidth * 0.32 }
      overlays.push(at(await letter(amount), true))
    }
    // The dotted rule belongs above a row, so the first row of a column has none.
    if (place.row)
      rules += `<path d="M${x} ${y}h${list.columnWidth}" stroke="${look.headline}" stroke-opacity=".28" stroke-width="2" stroke-dasharray="2 8"/>`
  }
  return compose(backdrop(look, width, height, stage, art(0, stage) + rules), overlays)
}

/** Several products side by side, each in the place that the layout gives it. */
async function drawSlots(
  { shape, headline, line, offers, slots = [] }: Showcase,
  look: Look,
  art: Art,
): Promise<Buffer> {
  const [width, height] = SIZES[shape]
  const overlays: OverlayOptions[] = []
  let plates = ''
  let product = 0
  for (const { key, x, y, w, h } of slots) {
    const box: Box = { x: x * width, y: y * height, width: w * width, height: h * height }
    if (key === 'product') {
      // Counts product slots only and begins again when the offers run out: 3 offers in 5 slots
      // give 0, 1, 2, 0, 1. With no offers the remainder is NaN, no offer is found and the slot is
      // skipped.
      const place = product++ % offers.length
      const offer = offers[place]
      if (!offer) continue
      const labelHeight = Math.min(box.height * 0.24, 120)
      // Fits a square above the label. A box of 400 by 500 has a label of 120, so the side is the
      // lesser of 336 and 342, which leaves 32 at each side and 22 above.
      const side = Math.min(box.width * 0.84, (box.height - labelHeight) * 0.9)
      const stage = {
        x: box.x + (box.width - side) / 2,
        y: box.y + (box.height - labelHeight - side) / 2,
        width: side,
        height: side,
      }
      // The plate must precede its picture in the markup, or it would cover it.
      plates += `<rect x="${box.x}" y="${box.y}" width="${box.width}" height="${box.height}" rx="22" fill="#fff" opacity=".9"/>${art(place, stage)}`
      const size = Math.min(labelHeight * 0.36, box.width * 0.12)
      // Empty texts are dropped before the index is given. An offer without a name therefore shows
      // its price in the dark colour and without space above.
      const lines = [offer.name, offer.price].filter(Boolean).map(async (text, index) => ({
        piece: await letter({
          text,
          colour: index ? '#c4362c' : '#1d2130',
          size,
          width: box.width * 0.92,
          height: labelHeight * 0.48,
          align: 'centre',
        }),
        above: index ? 10 : 0,
      }))
      const label = { ...box, y: box.y + box.height - labelHeight - 8, height: labelHeight }
      overlays.push(...stack(await Promise.all(lines), label, 'centre'))
    } else if (key !== 'logo') {
      const isTop = key === 'topLabel'
      const words = {
        text: isTop ? headline : line,
        colour: isTop ? look.headline : look.line,
        size: box.height * (isTop ? 0.72 : 0.56),
        width: box.width,
        height: box.height,
        align: 'centre',
        family: isTop ? look.letters : undefined,
      } as const
      if (words.text) overlays.push(...stack([{ piece: await letter(words), above: 0 }], box, 'centre'))
    }
  }
  // The whole ad serves as the art box, so glow and ornament are centred on it instead of on one
  // product.
  return compose(backdrop(look, width, height, { x: 0, y: 0, width, height }, plates), overlays)
}

function draw(showcase: Showcase, photos?: Photos): Promise<Buffer> {
  const look = looks[showcase.look]
  const art = artOf(showcase.offers, photos)
  // Slots decide before the number of offers does, so even a single offer goes into them.
  if (showcase.slots) return drawSlots(showcase, look, art)
  return showcase.offers.length > 1 ? drawBoard(showcase, look, art) : drawHero(showcase, look, art)
}

export const drawShowcase = (showcase: Showcase) => draw(showcase)

/** The template as an ad of the merchant's: with their pictures, their sign in its place and their character in a corner. */
export async function drawFilled(showcase: Showcase, photos: Photos): Promise<Buffer> {
  const [width, height] = SIZES[showcase.shape]
  const unit = Math.min(width, height)
  const slot = showcase.slots?.find(({ key }) => key === 'logo')
  const side = unit * 0.13
  // The sign is centred across the logo slot and starts at its top; the slot's height plays no
  // part. In a tall ad a slot at x 0.4 with w 0.2 has its middle at 450, so the sign of 117 starts
  // at 391.5. Without such a slot it goes to the upper left corner.
  const sign = slot
    ? { x: (slot.x + slot.w / 2) * width - side / 2, y: slot.y * height }
    : { x: unit * 0.05, y: unit * 0.05 }
  // Ends as far from the lower edge as it starts from the left one: 0.33 less the height of 0.28
  // leaves 0.05 of the shorter side.
  const guest = { x: unit * 0.05, y: height - unit * 0.33, width: unit * 0.28, height: unit * 0.28 }
  const extras = [
    photos.logo && drawing(framed(photos.logo), { ...sign, width: side, height: side }),
    photos.character && drawing(framed(photos.character), guest),
  ]
  // A missing photo leaves null in the list, which must be filtered out or it would leave a stray
  // comma in the markup.
  const layer = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${extras.filter(Boolean).join('')}</svg>`
  // Encoded before enlarging, because sharp composites after resizing within one pipeline: the
  // layer would then keep its small size on a larger ad.
  const whole = await sharp(await draw(showcase, photos))
    .composite([{ input: Buffer.from(layer) }])
    .png()
    .toBuffer()
  // Brings 900 by 1600 to 1080 by 1920, and the wide shape to 1920 by 1080.
  return sharp(whole)
    .resize(width * 1.2, height * 1.2)
    .png({ compressionLevel: 8 })
    .toBuffer()
}
