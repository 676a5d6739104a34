/*
 * Composes an ad from a drawn backdrop and lettered words and returns it as a PNG buffer. The
 * canvas is first split into a box for the picture and one for the text; then the words are
 * lettered into pieces with known sizes, stacked and centred by those sizes, and laid over the
 * backdrop. Lettering has to finish before stacking, because the heights are not known earlier.
 * Arabic script in the headline mirrors wide layouts and price lists. A shorter path draws a
 * picture on its gradient without words.
 */
import sharp, { type OverlayOptions } from 'sharp'
import { pictures, type PictureName } from './pictures'
import { letter, type Piece } from './text'
import { palettes, type Palette, type PaletteName } from './themes'

/** Everything that an ad shows; the same poster always gives the same picture. */
export interface Poster {
  /**
   * In pixels. The proportion also chooses the arrangement: picture beside the words when the
   * width is more than 1.15 times the height, otherwise below them.
   */
  width: number
  height: number
  /**
   * Drawn only when no photo is passed to drawPoster.
   */
  picture: PictureName
  palette: PaletteName
  /**
   * An empty string leaves the brand out, and the headline then comes first.
   */
  brand: string
  /**
   * Besides being the largest text, it decides the reading direction of the whole ad, item names
   * included.
   */
  headline: string
  /**
   * An empty string drops the line together with the space above it.
   */
  line: string
  /** One item shows its price on a tag, several become a price list. */
  items: readonly { name: string; price: string }[]
}

/** The merchant's own picture, shown in place of a drawn one. */
export interface Photo {
  /**
   * A media type such as image/png, written unchanged into the data URL in framed.
   */
  type: string
  bytes: Uint8Array
}

/**
 * A rectangle in poster pixels from the top left. Values may be fractions, and a picture's box may
 * reach beyond the poster; rounding is left to the step that places the pieces.
 */
interface Box {
  x: number
  y: number
  width: number
  height: number
}

/**
 * One Arabic letter anywhere is enough, even in a mostly Latin text. Other scripts written from
 * the right, such as Hebrew, do not count. The u flag is what makes the script class work.
 */
const isRightToLeft = (text: string) => /\p{Script=Arabic}/u.test(text)

/** On a plate of the same square as the drawn pictures. */
export const framed = ({ type, bytes }: Photo) => `
  <clipPath id="plate"><circle cx="100" cy="100" r="88"/></clipPath>
  <circle cx="103" cy="107" r="95" opacity=".16"/><circle cx="100" cy="100" r="95" fill="#fff"/>
  <image width="200" height="200" clip-path="url(#plate)" preserveAspectRatio="xMidYMid slice"
    href="data:${type};base64,${Buffer.from(bytes).toString('base64')}"/>`

/**
 * Paints from back to front: gradient, glow behind the picture, a faint disc at the lower left,
 * then the picture. The words are not part of it and are composited later.
 */
function backdrop(poster: Poster, { ground, headline }: Palette, art: Box, photo?: Photo): Buffer {
  const { width, height, picture } = poster
  // The picture's box is square, and its corners lie about 0.707 of a side from the centre, so
  // 0.72 lets the glow fade out just beyond them.
  const glow = Math.max(art.width, art.height) * 0.72
  // The inner svg scales the 200 square to the art box, and its visible overflow keeps parts that
  // stick out of the square. Everything shares one document, so a drawing must not reuse the ids
  // "ground", "glow" or "plate".
  return Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <defs><linearGradient id="ground" x2="1" y2="1"><stop stop-color="${ground[0]}"/><stop offset="1" stop-color="${ground[1]}"/></linearGradient>
    <radialGradient id="glow"><stop stop-color="#fff" stop-opacity=".34"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></radialGradient></defs>
    <rect width="100%" height="100%" fill="url(#ground)"/>
    <circle cx="${art.x + art.width / 2}" cy="${art.y + art.height / 2}" r="${glow}" fill="url(#glow)"/>
    <circle cx="${width * 0.04}" cy="${height * 0.98}" r="${Math.min(width, height) * 0.22}" fill="${headline}" opacity=".06"/>
    <svg x="${art.x}" y="${art.y}" width="${art.width}" height="${art.height}" viewBox="0 0 200 200" overflow="visible">${photo ? framed(photo) : pictures[picture]}</svg>
  </svg>`)
}

/**
 * Draws text on a rounded plate that grows with it. The text is lettered first, since the plate is
 * measured from the result.
 */
async function tag(
  text: string,
  { tag: ground, tagText }: Palette,
  size: number,
  width: number,
): Promise<Piece> {
  const label = await letter({ text, colour: tagText, size, width })
  // A long price takes several lines.
  const height = Math.round(Math.max(size * 1.75, label.height + size * 0.7))
  // The plate adds 0.65 of the size on the left and on the right. At size 100, a label of 240 by
  // 90 gives 370 by 175, because the minimum height wins over 90 + 70; a label 300 high gives a
  // height of 370.
  const box = { width: Math.round(label.width + size * 1.3), height }
  // The corner radius stops growing at half the one-line height, so a single line gets a pill and
  // a taller plate keeps those same corners. The label is composited without a position, which
  // sharp centres; it fits because the plate is larger in both directions.
  const input = await sharp(
    Buffer.from(
      `<svg xmlns="http://www.w3.org/2000/svg" width="${box.width}" height="${box.height}"><rect width="100%" height="100%" rx="${Math.min(height, size * 1.75) / 2}" fill="${ground}"/></svg>`,
    ),
  )
    .composite([{ input: label.input }])
    .png()
    .toBuffer()
  // Reports the size of the plate, not of the label, so that the stacking leaves room for all of
  // it.
  return { input, ...box }
}

/** A long list stands in columns. */
export function columnsOf(count: number, width: number) {
  // At most 12 items to a column: 12 give one column, 13 give two and 30 give three. The count
  // must be at least 1, since 0 columns would make the rows below NaN; the calls in this module
  // are made for lists of two or more.
  const columns = Math.ceil(count / 12)
  // Spreads the items evenly instead of filling up to 12: 13 items stand as 7 and 6.
  const rows = Math.ceil(count / columns)
  // Space between columns only, so a single column keeps the full width.
  const gap = columns > 1 ? width * 0.06 : 0
  // With a width of 1000 and two columns the gap is 60 and each column gets 470.
  const columnWidth = (width - gap * (columns - 1)) / columns
  return {
    rows,
    columnWidth,
    // Fills each column from top to bottom before the next. The x is a distance in pixels from the
    // left of the list, while row is a count that the caller multiplies by its row height.
    placeOf: (index: number, isMirrored: boolean) => {
      const column = Math.floor(index / rows)
      // Mirroring puts the first column at the right. In the example of 13 items on 1000, index 9
      // is in the second column, row 2: x is 530, or 0 when mirrored.
      const x = (isMirrored ? columns - 1 - column : column) * (columnWidth + gap)
      return { x, row: index % rows }
    },
  }
}

/**
 * Draws the whole list as one transparent picture, so that the stacking treats it like any other
 * piece.
 */
async function priceList(poster: Poster, colours: Palette, width: number, size: number): Promise<Piece> {
  // Rounded, so the rows keep one whole height and add up exactly to the height of the list. The
  // factor 2.1 is also used in words to choose a size that fits; change both together.
  const row = Math.round(size * 2.1)
  // Taken from the headline and not from each name, so that all rows put their prices on the same
  // side.
  const isMirrored = isRightToLeft(poster.headline)
  const { rows, columnWidth, placeOf } = columnsOf(poster.items.length, width)
  let rules = ''
  const overlays: OverlayOptions[] = []
  for (const [index, { name, price }] of poster.items.entries()) {
    // A name may take 64% of the column and a price 34%, which leaves at least 2% between them.
    // The height limit keeps a long name inside its own row.
    const label = await letter({
      text: name,
      colour: colours.headline,
      size,
      width: columnWidth * 0.64,
      height: row * 0.9,
    })
    const place = placeOf(index, isMirrored)
    // Centres a piece in its row: with rows of 84, a piece 50 high in row 2 starts at 168 + 17 =
    // 185.
    const top = (piece: Piece) => Math.round(place.row * row + (row - piece.height) / 2)
    // The end here is the right edge of the column, whatever the reading direction. Names pass
    // isMirrored and prices its opposite, so the two land on opposite sides.
    const left = (piece: Piece, isEnd: boolean) =>
      Math.round(place.x + (isEnd ? columnWidth - piece.width : 0))
    overlays.push({ input: label.input, top: top(label), left: left(label, isMirrored) })
    // A rule is drawn above a row, so row 0 of each column has none and nothing is drawn below the
    // last.
    if (place.row)
      rules += `<path d="M${place.x} ${place.row * row}h${columnWidth}" stroke="${colours.headline}" stroke-opacity=".22" stroke-width="2"/>`
    // An item without a price keeps its name, its row and its rule. The skip therefore has to come
    // after those steps.
    if (!price) continue
    const amount = await letter({ text: price, colour: colours.line, size, width: columnWidth * 0.34 })
    overlays.push({ input: amount.input, top: top(amount), left: left(amount, !isMirrored) })
  }
  const box = { width: Math.round(width), height: row * rows }
  // An SVG with nothing but the rules serves as the transparent base, and names and prices are
  // laid on it.
  const lines = Buffer.from(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${box.width}" height="${box.height}">${rules}</svg>`,
  )
  return { input: await sharp(lines).composite(overlays).png().toBuffer(), ...box }
}

/** The words of an ad from top to bottom, each with the space that it wants above it. */
async function words(poster: Poster, colours: Palette, box: Box, align: 'start' | 'centre') {
  const { width, height } = box
  // All letter sizes and spaces are shares of this unit. A low text box lowers it: at 1920 by 1080
  // it is 1080, the short side, but at 1080 by 1080 with one item the box is about 342 high and
  // the unit falls to about 554.
  const unit = Math.min(poster.width, poster.height, height * 1.62)
  const pieces: { piece: Piece; above: number }[] = []
  // Takes the space as a share of the unit and stores pixels. The order of calls is the order on
  // the ad.
  const add = (piece: Piece, above: number) => pieces.push({ piece, above: unit * above })
  const isList = poster.items.length > 1

  // The brand stands first and asks for no space above it.
  if (poster.brand) {
    add(await letter({ text: poster.brand, colour: colours.line, size: unit * 0.046, width, align }), 0)
  }
  // A list needs the room, so its headline starts smaller: 129.6 instead of 189 at a unit of 1080.
  const headlineSize = unit * (isList ? 0.12 : 0.175)
  // The cap on the headline's height, a share of the text box, keeps a long headline from using up
  // the space of what follows.
  const headlineHeight = height * (isList ? 0.3 : 0.52)
  const headline = { text: poster.headline, colour: colours.headline, size: headlineSize, width, align }
  add(await letter({ ...headline, height: headlineHeight }), 0.035)
  if (poster.line) {
    const line = {
      text: poster.line,
      colour: colours.line,
      size: unit * 0.056,
      width,
      height: height * 0.2,
      align,
    }
    add(await letter(line), 0.05)
  }
  if (isList) {
    // The second value is the largest size at which all rows, each 2.1 sizes high, fit into 56% of
    // the box. With a height of 907 and 10 rows it is about 24, well below the usual 60 at a unit
    // of 1080.
    const size = Math.min(unit * 0.056, (height * 0.56) / columnsOf(poster.items.length, width).rows / 2.1)
    add(await priceList(poster, colours, width, size), 0.03)
  } else if (poster.items[0]?.price) {
    // A single item shows only its price; its name is not drawn. An empty price or an empty list
    // never gets here, so the division by the length is safe from zero. In a box 778 wide, a price
    // of 4 characters keeps the full 102.6 at a unit of 1080, while an offer of 20 is reduced to
    // about 54.
    const { price } = poster.items[0]
    // An offer has more letters than a price.
    add(await tag(price, colours, Math.min(unit * 0.095, (width * 1.4) / price.length), width), 0.065)
  }
  return pieces
}

/**
 * Only calculates boxes and draws nothing. The shares depend on each other, so the examples below
 * follow one ad of 1920 by 1080 with a single item.
 */
function layout({ width, height, headline, items }: Poster) {
  const isList = items.length > 1
  if (width > height * 1.15) {
    // The picture may be slightly higher than the ad, 1101.6 here, unless 60% of the width is
    // less. A list gets a smaller picture.
    const art = Math.min(height * (isList ? 0.86 : 1.02), width * 0.6)
    // Lets 12% of the picture run off the side, or 20% beside a list. Here it starts at 950.6 and
    // ends about 132 pixels beyond the right edge.
    const artX = width - art * (isList ? 0.8 : 0.88)
    const margin = width * 0.06
    // One margin lies outside the text and half a margin is kept between text and picture, which
    // makes the 1.5. Here that gives 777.8, less than 52% of the width.
    const textWidth = Math.min(width * 0.52, artX - margin * 1.5)
    const isMirrored = isRightToLeft(headline)
    // Mirroring reflects both boxes across the ad's middle, so the picture runs off the left side
    // by the same amount, at x -132.2.
    return {
      art: { x: isMirrored ? width - artX - art : artX, y: (height - art) * 0.6, width: art, height: art },
      text: {
        x: isMirrored ? width - margin - textWidth : margin,
        y: height * 0.08,
        width: textWidth,
        height: height * 0.84,
      },
      align: 'start',
    } as const
  }
  // Picture below the words. The height limit leaves room for the text above, and a list takes a
  // further fifth from the picture.
  const art = Math.min(width * 0.94, height * 0.56) * (isList ? 0.8 : 1)
  // A single item keeps a gap of 6% of the picture below it, while beside a list 28% of the
  // picture is cut off by the bottom edge to free height for the rows.
  const artY = height - art * (isList ? 0.72 : 1.06)
  // The text starts at 6% of the height and ends 3% above the picture, hence the 9% taken off.
  // This arrangement is symmetrical and needs no mirroring.
  return {
    art: { x: (width - art) / 2, y: artY, width: art, height: art },
    text: { x: width * 0.08, y: height * 0.06, width: width * 0.84, height: artY - height * 0.09 },
    align: 'centre',
  } as const
}

/**
 * The boxes come first, since the words are sized by the text box; the backdrop needs only the art
 * box and is drawn last.
 */
export async function drawPoster(poster: Poster, photo?: Photo): Promise<Buffer> {
  const colours = palettes[poster.palette]
  const { art, text, align } = layout(poster)
  const pieces = await words(poster, colours, text, align)
  // Includes the space above the first piece, so without a brand the headline's own space counts
  // in the centring.
  const total = pieces.reduce((sum, { piece, above }) => sum + piece.height + above, 0)
  const isMirrored = isRightToLeft(poster.headline)

  // Centres the stack in its box. When the words are higher than the box the offset stays at 0, so
  // they begin at its top and extend downwards instead of starting above it.
  let y = text.y + Math.max(0, (text.height - total) / 2)
  // The callback moves y down as it goes, so the pieces must be visited once and in order.
  const overlays = pieces.map(({ piece, above }) => {
    y += above
    const space = text.width - piece.width
    // Centred pieces get half the free space on each side; otherwise they start at the left, or
    // end at the right when mirrored.
    const x = text.x + (align === 'centre' ? space / 2 : isMirrored ? space : 0)
    // sharp takes whole pixels for positions. Only the copy is rounded and y keeps its fraction,
    // so rounding errors do not add up from piece to piece.
    const overlay = { input: piece.input, left: Math.max(0, Math.round(x)), top: Math.round(y) }
    y += piece.height
    return overlay
  })
  // The backdrop has the exact size of the poster and therefore sets the size of the result. Later
  // overlays lie above earlier ones.
  return sharp(backdrop(poster, colours, art, photo))
    .composite(overlays)
    .png({ compressionLevel: 9 })
    .toBuffer()
}

/** A picture without words, for logos. */
export async function drawPicture(picture: PictureName, palette: PaletteName): Promise<Buffer> {
  // Only the gradient of the palette is used here; its colours for words play no part.
  const { ground } = palettes[palette]
  // A margin of 24 units surrounds the 200 square, so 248 units fill 800 pixels, about 3.2 each.
  // The rectangle has to start at -24 as well, or the top and left margins would stay transparent.
  return sharp(
    Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="800" height="800" viewBox="-24 -24 248 248">
      <linearGradient id="ground" x2="1" y2="1"><stop stop-color="${ground[0]}"/><stop offset="1" stop-color="${ground[1]}"/></linearGradient>
      <rect x="-24" y="-24" width="248" height="248" fill="url(#ground)"/>${pictures[picture]}</svg>`),
  )
    .png()
    .toBuffer()
}
