/*
 * Turns colour sets and vector drawings into PNG buffers by writing an SVG string and letting
 * sharp rasterise it. The table of grounds joins four plain palettes with the looks, and its keys
 * are the names that can be asked for. A name narrowed by isGround picks two gradient colours, an
 * ornament and an accent, and the ornament is drawn over the gradient. Cutouts take the other
 * path: one product picture on a transparent canvas, with no ground at all.
 */
import sharp from 'sharp'
import { looks, ornaments, type Look } from './looks'
import { showcasePictures, type ShowcasePicture } from './showcasePictures'
import { palettes, type Palette } from './themes'

/**
 * The spread comes first, so the ornament and accent set here win over fields of the same name in
 * the palette. The accent is there because Look requires it; the plain ornament draws nothing with
 * it.
 */
const plain = (palette: Palette): Look => ({
  ...palette,
  ornament: 'plain',
  accent: '#ffffff',
})

/** What an ad made by hand can stand on, and the colours that go with it. */
export const grounds = {
  cocoa: plain(palettes.cocoa),
  cream: plain(palettes.cream),
  jade: plain(palettes.jade),
  night: plain(palettes.night),
  ...(looks as Readonly<Record<keyof typeof looks, Look>>),
}
/**
 * Follows the merged table, so a new look becomes a ground without a change here. The looks are
 * spread last: one that took the name cocoa, cream, jade or night would replace that palette.
 */
export type GroundName = keyof typeof grounds
/**
 * Asks for own keys only, so inherited names such as "toString" or "constructor" are refused,
 * which the in operator would let through.
 */
export const isGround = (name: string): name is GroundName => Object.hasOwn(grounds, name)

/** A ground without words or pictures. */
export function drawGround(name: GroundName, shape: 'vertical' | 'horizontal'): Promise<Buffer> {
  // A name outside the table makes this destructuring throw at once instead of rejecting the
  // promise, because the function is not async.
  const { ground, ornament, accent } = grounds[name]
  // Both shapes share a short side of 1080, so ornaments sized by the shorter side come out
  // equally large in either.
  const [width, height] = shape === 'vertical' ? [1080, 1920] : [1920, 1080]
  // The point that the ornament is built around lies 73% along the longer side and halfway across
  // the shorter one: 540, 1401.6 when vertical and 1401.6, 540 when horizontal.
  const middle =
    shape === 'vertical' ? { x: width / 2, y: height * 0.73 } : { x: width * 0.73, y: height / 2 }
  // The gradient runs from the top left corner to a point 60% across the bottom edge. The ornament
  // follows the rectangle because SVG paints in document order; placed before it, it would be
  // covered. Its ids share this document, so none may be called "ground".
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <linearGradient id="ground" x2=".6" y2="1"><stop stop-color="${ground[0]}"/><stop offset="1" stop-color="${ground[1]}"/></linearGradient>
    <rect width="100%" height="100%" fill="url(#ground)"/>${ornaments[ornament]({ width, height, ...middle }, accent)}</svg>`
  // The PNG gets its pixel size from the width and height of the SVG. The compression level trades
  // time against file size and leaves the pixels as they are.
  return sharp(Buffer.from(drawing)).png({ compressionLevel: 8 }).toBuffer()
}

/** A product without a ground, to be laid on any. */
export function drawCutout(picture: ShowcasePicture): Promise<Buffer> {
  // The view box adds 18 units on each side of the 200 square, so parts that reach slightly past
  // it are kept. That makes 236 units on 900 pixels, about 3.8 pixels per unit. With no background
  // rectangle, the rest stays transparent.
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="900" height="900" viewBox="-18 -18 236 236">${showcasePictures[picture]}</svg>`
  // PNG keeps the alpha channel, which the cutout needs to be laid on another picture.
  return sharp(Buffer.from(drawing)).png({ compressionLevel: 8 }).toBuffer()
}
