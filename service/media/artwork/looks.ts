/** How a template's ads look: ground, ornament, colours and letters. */
export interface Look {
  /**
   * Start and end of the gradient. drawGround puts the first colour at the top left and the second
   * at the far end.
   */
  ground: readonly [string, string]
  /**
   * Key into the ornaments table, which holds the function that draws it.
   */
  ornament: Ornament
  /** Of the ornament. */
  accent: string
  /**
   * This and the next three colours also come from a Palette when plain builds a Look, so both
   * types must keep the same field names.
   */
  headline: string
  line: string
  /**
   * Fill of the plate, with tagText for the letters on it. The two are read against each other, so
   * change them as a pair.
   */
  tag: string
  tagText: string
  letters?: 'serif'
  /** A thin line around the whole ad, and a calmer arrangement in it. */
  isFramed?: true
}

/**
 * The ornaments table is a Record over this union, so a name added here does not compile until it
 * has a drawing, and a drawing cannot be removed while its name remains.
 */
type Ornament =
  | 'rays'
  | 'speed'
  | 'dots'
  | 'waves'
  | 'stars'
  | 'grid'
  | 'mountains'
  | 'leaves'
  | 'night'
  | 'arches'
  | 'blocks'
  | 'stripes'
  | 'plain'

/**
 * "satisfies" checks each entry against Look while "as const" keeps the exact keys and values. The
 * price is that entries without letters or isFramed lack those fields in their type, so code that
 * reads them by a variable name needs the wider Look view, as grounds.ts takes it.
 */
export const looks = {
  ember: {
    ground: ['#ff8a3d', '#e2342c'],
    ornament: 'plain',
    accent: '#ffffff',
    headline: '#ffffff',
    line: '#ffe6cc',
    tag: '#ffffff',
    tagText: '#d92f27',
  },
  festive: {
    ground: ['#d9261c', '#8d0d14'],
    ornament: 'rays',
    accent: '#ffce6b',
    headline: '#ffe7ae',
    line: '#ffd3a0',
    tag: '#ffce6b',
    tagText: '#8d0d14',
    letters: 'serif',
  },
  formal: {
    ground: ['#2a2c35', '#121318'],
    ornament: 'plain',
    accent: '#cfa95f',
    headline: '#f6e8c8',
    line: '#cdbf9f',
    tag: '#cfa95f',
    tagText: '#17181d',
    letters: 'serif',
    isFramed: true,
  },
  neutral: {
    ground: ['#f8f5ee', '#e5ded0'],
    ornament: 'plain',
    accent: '#cabf9f',
    headline: '#25231e',
    line: '#6b6558',
    tag: '#25231e',
    tagText: '#f8f5ee',
  },
  tech: {
    ground: ['#1c62d6', '#0a1f5c'],
    ornament: 'grid',
    accent: '#7fd0ff',
    headline: '#ffffff',
    line: '#bfe2ff',
    tag: '#6ff0d8',
    tagText: '#08204f',
  },
  anime: {
    ground: ['#ffd84a', '#ff8fb2'],
    ornament: 'speed',
    accent: '#ffffff',
    headline: '#7a1244',
    line: '#8d2a58',
    tag: '#ee2f6b',
    tagText: '#ffffff',
  },
  illustration: {
    ground: ['#fdf1d3', '#f3d9a2'],
    ornament: 'leaves',
    accent: '#7eb06c',
    headline: '#2c4a30',
    line: '#56693f',
    tag: '#e2643c',
    tagText: '#ffffff',
  },
  ink: {
    ground: ['#f7f2e6', '#e6dcc6'],
    ornament: 'mountains',
    accent: '#4b5a5e',
    headline: '#1d2326',
    line: '#59605c',
    tag: '#b3261e',
    tagText: '#fff6e6',
    letters: 'serif',
  },
  classic: {
    ground: ['#2f7f78', '#14504c'],
    ornament: 'rays',
    accent: '#f7e3b4',
    headline: '#ffeec4',
    line: '#cfe3cd',
    tag: '#f7c65b',
    tagText: '#14504c',
    letters: 'serif',
    isFramed: true,
  },
  cyberpunk: {
    ground: ['#3a1277', '#0d0620'],
    ornament: 'grid',
    accent: '#ff3fa4',
    headline: '#7df9ff',
    line: '#ff9fd2',
    tag: '#ff3fa4',
    tagText: '#ffffff',
  },
  guochao: {
    ground: ['#12756d', '#0a4641'],
    ornament: 'waves',
    accent: '#f3c56b',
    headline: '#ffe6ad',
    line: '#cfe6d8',
    tag: '#e0412f',
    tagText: '#fff3d9',
    letters: 'serif',
  },
  majlis: {
    ground: ['#0f6a4d', '#06382b'],
    ornament: 'stars',
    accent: '#dcb35c',
    headline: '#fbe7b4',
    line: '#cfe0c6',
    tag: '#dcb35c',
    tagText: '#06382b',
    letters: 'serif',
    isFramed: true,
  },
  ramadan: {
    ground: ['#2b2f7a', '#10123a'],
    ornament: 'night',
    accent: '#ffd77a',
    headline: '#ffe9b3',
    line: '#c9ccf4',
    tag: '#ffd77a',
    tagText: '#1a1c4e',
    letters: 'serif',
  },
  sand: {
    ground: ['#f8e3c0', '#e2b57e'],
    ornament: 'arches',
    accent: '#b87a3e',
    headline: '#5a2f12',
    line: '#7d5230',
    tag: '#5a2f12',
    tagText: '#fdeccc',
  },
  bold: {
    ground: ['#6a35f0', '#4417c4'],
    ornament: 'blocks',
    accent: '#ffcf2e',
    headline: '#ffffff',
    line: '#dccfff',
    tag: '#ffcf2e',
    tagText: '#33109c',
  },
  mint: {
    ground: ['#d5f3ea', '#6fc9b4'],
    ornament: 'dots',
    accent: '#ffffff',
    headline: '#0c4a40',
    line: '#17594e',
    tag: '#0c4a40',
    tagText: '#ffffff',
  },
  rose: {
    ground: ['#ffe9e0', '#ffb49f'],
    ornament: 'leaves',
    accent: '#ff8f7d',
    headline: '#6d1f1a',
    line: '#8d3a31',
    tag: '#c4362c',
    tagText: '#ffffff',
  },
  sky: {
    ground: ['#e3ecff', '#9cbcff'],
    ornament: 'dots',
    accent: '#ffffff',
    headline: '#16286b',
    line: '#31458f',
    tag: '#2b49e6',
    tagText: '#ffffff',
  },
  sun: {
    ground: ['#ffe27a', '#ffb627'],
    ornament: 'rays',
    accent: '#ffffff',
    headline: '#5a2400',
    line: '#7a3d0a',
    tag: '#d92d20',
    tagText: '#ffffff',
  },
  wood: {
    ground: ['#7a4a2b', '#3d2111'],
    ornament: 'stripes',
    accent: '#c98f5b',
    headline: '#ffeccd',
    line: '#ebc7a0',
    tag: '#ffd27d',
    tagText: '#3d2111',
    letters: 'serif',
  },
  charcoal: {
    ground: ['#3b2a22', '#17100d'],
    ornament: 'stars',
    accent: '#f29a3c',
    headline: '#ffd9a0',
    line: '#e3b98c',
    tag: '#f26b2b',
    tagText: '#ffffff',
  },
  pistachio: {
    ground: ['#eef4d5', '#c2d694'],
    ornament: 'stars',
    accent: '#ffffff',
    headline: '#3c4f1b',
    line: '#5b6b32',
    tag: '#b98326',
    tagText: '#ffffff',
    letters: 'serif',
  },
} as const satisfies Record<string, Look>

/**
 * A union of the exact keys above. Annotating the table as a Record of string would widen this to
 * string and lose the check on names.
 */
export type LookName = keyof typeof looks

/**
 * Calls draw with 0 up to count - 1 and joins the fragments without a separator, so each must be
 * complete markup by itself. A count of 0 gives an empty string.
 */
const list = (count: number, draw: (index: number) => string) =>
  Array.from({ length: count }, (_, index) => draw(index)).join('')

/** A point around which an ad's picture stands, and the ad's size. */
interface Stage {
  /**
   * In pixels of the whole ad, not of the picture. Ornaments that cover the ad use these two.
   */
  width: number
  height: number
  /**
   * In the same pixels as the size. Ornaments such as rays fan out from this point, and blocks
   * compares it with half the width to learn on which side the picture stands.
   */
  x: number
  y: number
}

/** Wedges of light from a point. */
function wedges({ width, height, x, y }: Stage, count: number, share: number): string {
  // Width plus height is longer than the diagonal (3000 against about 2203 for 1080 by 1920), so
  // from a point inside the ad these narrow wedges end beyond its edges and their straight outer
  // sides stay out of sight.
  const reach = width + height
  return list(count, (index) => {
    // Angles are in radians and start at the right. With 18 wedges each begins 20 degrees after
    // the one before; y grows downwards in SVG, so they go round clockwise.
    const from = (index / count) * 2 * Math.PI
    // The share is the part of each step that is filled. A share of 0.5 with 18 wedges gives 10
    // degrees of light and 10 of gap; 1 would close the gaps.
    const to = from + (share * 2 * Math.PI) / count
    const at = (angle: number) => `${x + Math.cos(angle) * reach} ${y + Math.sin(angle) * reach}`
    // The path has no fill of its own and takes the colour from the group that the caller puts
    // around it.
    return `<path d="M${x} ${y}L${at(from)}L${at(to)}z"/>`
  })
}

/**
 * Repeats a tile over the whole ad. The tile is drawn on a square of 100 and scaled to the wanted
 * pixels, so size 150 means a scale of 1.5, stroke widths included. The pattern id is fixed, so
 * one drawing can hold only one tiled layer; a second would refer to the same id.
 */
function tiles({ width, height }: Stage, size: number, tile: string): string {
  return `<pattern id="tile" width="${size}" height="${size}" patternUnits="userSpaceOnUse"><g transform="scale(${size / 100})">${tile}</g></pattern>
    <rect width="${width}" height="${height}" fill="url(#tile)"/>`
}

/** What lies on the ground of an ad, behind its words and pictures. */
export const ornaments: Readonly<Record<Ornament, (stage: Stage, colour: string) => string>> = {
  // An empty string adds nothing to the SVG, so callers need no special case for a bare ground.
  plain: () => '',
  // Half of each 20 degree step is light, so beams and gaps are equally wide.
  rays: (stage, colour) => `<g fill="${colour}" opacity=".13">${wedges(stage, 18, 0.5)}</g>`,
  // The same wedges as the rays, but 42 of them filled to 28%: about 2.4 degrees of every 8.6,
  // which reads as thin streaks.
  speed: (stage, colour) => `<g fill="${colour}" opacity=".42">${wedges(stage, 42, 0.28)}</g>`,
  // Two circles on the tile's diagonal give staggered rows instead of a square grid. The replace
  // changes only the first group in the string, which is the one inside the pattern, so the dots
  // carry their colour within the tile itself.
  dots: (stage, colour) =>
    `<g fill="${colour}" opacity=".32">${tiles(stage, 74, '<circle cx="25" cy="25" r="8"/><circle cx="75" cy="75" r="8"/>').replace('<g ', `<g fill="${colour}" `)}</g>`,
  // Rings around the tile's middle alternate with rings around its two lower corners. Only a
  // quarter of each corner ring falls inside a tile, and the quarter in the neighbouring tile
  // completes it to a half ring, like overlapping scales.
  waves: (stage, colour) => {
    // All radii stay below 50, so the middle rings, with their stroke of 3, are not cut by the
    // tile's edge: 46 plus half the stroke is 47.5.
    const scale = [46, 35, 24, 13]
      .map(
        (r) =>
          `<circle cx="50" cy="50" r="${r}"/><circle cx="0" cy="100" r="${r}"/><circle cx="100" cy="100" r="${r}"/>`,
      )
      .join('')
    // The disc comes after the faint group and outside it, so it is opaque and hides the scales
    // behind the picture. Its red is fixed and does not follow the colour passed in. On a short
    // side of 1080 its radius is about 497 pixels.
    return `<g opacity=".2">${tiles(stage, 150, `<g fill="none" stroke="${colour}" stroke-width="3">${scale}</g>`)}</g>
      <circle cx="${stage.x}" cy="${stage.y}" r="${Math.min(stage.width, stage.height) * 0.46}" fill="#e0412f"/>`
  },
  // Two equal squares, one turned by 45 degrees, make an eight-pointed star. The turned one
  // reaches from about 10.4 to 89.6, so the dashes at the tile's edges, which end at 10 and start
  // at 90, nearly touch its tips and meet the neighbour's dashes to link the stars.
  stars: (stage, colour) =>
    `<g opacity=".26">${tiles(stage, 150, `<g fill="none" stroke="${colour}" stroke-width="2.500"><rect x="22" y="22" width="56" height="56"/><rect x="22" y="22" width="56" height="56" transform="rotate(45 50 50)"/><path d="M50 0v10M50 90v10M0 50h10M90 50h10"/></g>`)}</g>`,
  // A floor seen in perspective, from a horizon just below the stage point down to the bottom
  // edge. It takes no x: the lines run towards the middle of the ad even when the picture stands
  // to one side.
  grid: ({ width, height, y }, colour) => {
    // For a vertical ground this is 1401.6 + 129.6 = 1531.2, which leaves a floor of 388.8 pixels.
    const horizon = y + Math.min(width, height) * 0.12
    const floor = height - horizon
    // The 21 lines stand 5% of the width apart at the horizon and 34% apart at the bottom, with
    // index 10 upright in the middle. The cross lines sit at squared ninths of the floor, 1/81,
    // 4/81 and so on to 1, so they crowd at the horizon and the last one lies on the bottom edge.
    return `<g fill="none" stroke="${colour}" stroke-width="3" opacity=".5">
      ${list(21, (index) => `<path d="M${width / 2 + (index - 10) * width * 0.05} ${horizon}L${width / 2 + (index - 10) * width * 0.34} ${height}"/>`)}
      ${list(9, (index) => `<path d="M0 ${horizon + floor * ((index + 1) / 9) ** 2}H${width}"/>`)}</g>
      <rect y="${horizon - 4}" width="${width}" height="8" fill="${colour}" opacity=".8"/>`
  },
  // Two ridges as shares of the ad's size, so they stretch with its shape; the lower, stronger one
  // is painted over the fainter. Each T continues the curve smoothly from the one before, so
  // moving one control point bends the rest of the ridge too. The red disc is placed from the
  // stage point instead, up and to the right, and ignores the colour passed in.
  mountains: ({ width, height, x, y }, colour) => `<g fill="${colour}">
      <path d="M0 ${height * 0.72}Q${width * 0.16} ${height * 0.56} ${width * 0.3} ${height * 0.68}T${width * 0.62} ${height * 0.6}T${width} ${height * 0.66}V${height}H0z" opacity=".13"/>
      <path d="M0 ${height * 0.82}Q${width * 0.24} ${height * 0.68} ${width * 0.44} ${height * 0.8}T${width} ${height * 0.76}V${height}H0z" opacity=".2"/></g>
      <circle cx="${x + Math.min(width, height) * 0.3}" cy="${y - Math.min(width, height) * 0.32}" r="${Math.min(width, height) * 0.09}" fill="#b3261e" opacity=".85"/>`,
  // Four branches grow inwards from the corners, leaving the middle free for words and pictures.
  leaves: ({ width, height }, colour) => {
    // The shorter side sets the scale, so a branch is equally large in both shapes: 1080 / 520 is
    // about 2.08, and the stem of 130 units becomes 270 pixels.
    const size = Math.min(width, height)
    // The transforms apply from right to left: scale, then turn, then move. The stem starts at 0
    // 0, so x and y are the point it grows from and the turn swings it around that point. Leaves
    // alternate, even ones below the stem and odd ones above.
    const branch = (x: number, y: number, turn: number) =>
      `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${size / 520})"><path d="M0 0Q60-20 130-6" stroke="${colour}" stroke-width="5" fill="none"/>
      ${list(5, (index) => `<ellipse cx="${30 + index * 25}" cy="${index % 2 ? -26 : 12}" rx="20" ry="9" transform="rotate(${index % 2 ? -46 : 42} ${30 + index * 25} ${index % 2 ? -26 : 12})"/>`)}</g>`
    // Positive turns are clockwise: 34 points down to the right from the top left, 150 down to the
    // left from the top right, and the negative ones point upwards from the bottom. The offsets of
    // 10 and 20 pixels keep the cut ends of three stems outside the ad.
    return `<g fill="${colour}" opacity=".55">${branch(-10, 0, 34)}${branch(width + 10, 0, 150)}${branch(-20, height * 0.98, -24)}${branch(width, height * 0.94, -150)}</g>`
  },
  // The stage's x is renamed because x is needed below for the moon.
  night: ({ width, height, x: middle }, colour) => {
    const size = Math.min(width, height)
    // The moon's place and radius. For a horizontal ground this gives 1790.4, 97.2 and 75.6, so it
    // still fits below the top edge and inside the right one.
    const [x, y, r] = [middle + size * 0.36, height * 0.09, size * 0.07]
    // Stars are scattered without random numbers: the fraction of index times 0.618 gives the
    // place across and that of index times 0.377 the height, so the same size always gives the
    // same sky. Index 1 lands at 61.8% across and 26.4% down. The factor 0.7 keeps them in the
    // upper part. In the paths below, minus signs are written directly before the values, so those
    // values must stay positive or the path breaks.
    return `<g fill="${colour}">${list(34, (index) => `<circle cx="${((index * 0.618) % 1) * width}" cy="${((index * 0.377) % 1) * height * 0.7}" r="${size * (0.002 + (index % 3) * 0.0014)}" opacity="${0.4 + (index % 4) * 0.15}"/>`)}
      <path d="M${x} ${y - r}a${r} ${r} 0 1 0 ${r} ${r * 1.25}a${r * 0.82} ${r * 0.82} 0 1 1-${r}-${r * 1.25}z"/></g>
      <path d="M0 ${height}V${height * 0.88}h${width * 0.1}q${width * 0.05}-${height * 0.09} ${width * 0.1} 0h${width * 0.14}v-${height * 0.05}h${width * 0.03}v${height * 0.05}h${width * 0.12}q${width * 0.09}-${height * 0.14} ${width * 0.18} 0h${width * 0.13}v-${height * 0.06}h${width * 0.03}v${height * 0.06}H${width}V${height}z" fill="#080a26" opacity=".7"/>`
  },
  // A row of open arches standing on the bottom edge, with a band across the lowest tenth as a
  // floor.
  arches: ({ width, height }, colour) => {
    // A third of the shorter side, 360 pixels for both shapes of ground.
    const span = Math.min(width, height) / 3
    // Rounding up covers the full width: 3 arches on 1080, and 6 on 1920, where the last runs off
    // the right edge. Each is inset by 8 pixels on both sides, so neighbours stay 16 apart. A
    // quadratic curve rises half as far as its control point, so the top is 0.45 of a span above
    // the legs.
    return `<g fill="none" stroke="${colour}" stroke-width="4" opacity=".35">${list(Math.ceil(width / span), (index) => `<path d="M${index * span + 8} ${height}V${height * 0.62}q${span / 2 - 8}-${span * 0.9} ${span - 16} 0V${height}"/>`)}</g>
      <rect y="${height * 0.9}" width="${width}" height="${height * 0.1}" fill="${colour}" opacity=".35"/>`
  },
  // Two slanted blocks fill the lower part. An x left of the middle counts as a picture on the
  // left, and the slope then falls to the right, from 52% to 80% of the height. An x exactly in
  // the middle, as in a vertical ground, takes the other branch and rises to the right.
  blocks: ({ width, height, x }, colour) => {
    // Low beside the words, high under the picture.
    const [start, end] =
      x < width / 2 ? [0.52, 0.8] : [width < height ? 0.62 : 0.8, width < height ? 0.46 : 0.52]
    // Builds only the slanted upper edge; the caller closes the shape along the bottom. Shares
    // count from the top, so a positive shift moves the edge down.
    const slope = (shift: number) => `M0 ${height * (start + shift)}L${width} ${height * (end + shift)}`
    // The white block goes first and the coloured one covers it from 2% lower, which leaves a
    // white band along the slope, 38.4 pixels high on 1920.
    return `<path d="${slope(0)}V${height}H0z" fill="#fff" opacity=".85"/><path d="${slope(0.02)}V${height}H0z" fill="${colour}"/>`
  },
  // Dividing by 13 for 14 lines puts the first on the left edge and the last on the right one.
  // Strokes are centred on their path, so those two show only half their width.
  stripes: ({ width, height }, colour) =>
    `<g stroke="${colour}" stroke-width="3" opacity=".25">${list(14, (index) => `<path d="M${(index * width) / 13} 0V${height}"/>`)}</g>`,
}
