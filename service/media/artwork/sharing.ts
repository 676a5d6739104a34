/*
 * Turns the bytes of a picture into PNGs to pass on: either the picture at its own size with a
 * name on a dark pill, or a poster of fixed size with the picture, a title and a line. Both first
 * turn the picture upright by its orientation tag. Shapes are small SVGs that sharp renders, and
 * text comes from letter as an image with its measures. Intermediate results are encoded to
 * buffers where the next step needs their final size or must start a new sharp pipeline.
 */
import sharp from 'sharp'
import { letter } from './text'

/**
 * The content goes in as markup, unescaped. Without a view box, its units are pixels of the given
 * size.
 */
const svg = (width: number, height: number, content: string) =>
  Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${content}</svg>`)

/** A picture with the maker's name in its lower corner, as it goes out to others. */
export async function drawMarked(picture: Uint8Array): Promise<Buffer> {
  // Called without an angle, rotate follows the EXIF orientation, so the mark lands in the corner
  // that people see as the lower one.
  const source = sharp(picture).rotate()
  // The size is read from a rendered clone, because a picture on its side swaps width and height
  // when it is turned. The clone leaves source free for the final pipeline.
  const { width, height } = (await source.clone().toBuffer({ resolveWithObject: true })).info
  // 2.6 % of the shorter side, but at least 14: a 1000 by 1500 picture gets 26, and the minimum
  // applies below about 538 pixels.
  const size = Math.max(14, Math.min(width, height) * 0.026)
  const name = await letter({ text: 'Sovella', colour: '#ffffff', size, width: width / 2 })
  // The pill grows with the measured name. At size 26 a name 90 wide gives 126 by 49.
  const box = { width: Math.round(name.width + size * 1.4), height: Math.round(size * 1.9) }
  const ground = svg(
    box.width,
    box.height,
    `<rect width="100%" height="100%" rx="${box.height / 2}" fill="#0b0d12" opacity=".46"/>`,
  )
  // No position is given, so sharp centres the name on the pill.
  const mark = await sharp(ground)
    .composite([{ input: name.input }])
    .png()
    .toBuffer()
  const margin = Math.round(size * 0.9)
  // Measured back from the right and lower edges. In the 1000 by 1500 example the margin is 23, so
  // the 126 by 49 pill starts at 851, 1428.
  return source
    .composite([{ input: mark, left: width - box.width - margin, top: height - box.height - margin }])
    .png()
    .toBuffer()
}

/**
 * The haze is made at a tenth of this size and sharp takes whole pixels only, so both sides must
 * stay divisible by ten.
 */
export const SHARE_POSTER = { width: 1080, height: 1350 } as const
/**
 * The most that the picture may take up. It starts at y 80 and ends at 1090, above the title at
 * 1126.
 */
const ROOM = { width: 880, height: 1010 } as const
const CORNER = 14

/** The picture as in a window, with its name and a line below. */
export async function drawSharePoster(picture: Uint8Array, title: string, line: string): Promise<Buffer> {
  const { width, height } = SHARE_POSTER
  // The fit keeps the proportions, so one side may come out shorter than the room. The real size
  // comes back in info, and the corners, the position and the shadow all depend on it.
  const shown = await sharp(picture)
    .rotate()
    .resize(ROOM.width, ROOM.height, { fit: 'inside' })
    .png()
    .toBuffer({ resolveWithObject: true })
  const { info } = shown
  const corners = svg(info.width, info.height, `<rect width="100%" height="100%" rx="${CORNER}"/>`)
  // The blend dest-in keeps the picture only where the rounded rectangle is opaque. PNG carries
  // the transparent corners on to the poster.
  const rounded = await sharp(shown.data)
    .composite([{ input: corners, blend: 'dest-in' }])
    .png()
    .toBuffer()
  const left = Math.round((width - info.width) / 2)
  // Centres the picture within the room, not the poster: one of 880 by 440 gets top 80 + 285 =
  // 365.
  const top = Math.round(80 + (ROOM.height - info.height) / 2)
  // A pale layer that mutes the haze, and on it a blurred shadow 22 pixels lower than the picture.
  // The filter area is enlarged so that the blur isn't cut off at the edges of the rectangle.
  const veil = svg(
    width,
    height,
    `<filter id="soft" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="26"/></filter>
     <rect width="100%" height="100%" fill="#f6f7fb" opacity=".78"/>
     <rect x="${left}" y="${top + 22}" width="${info.width}" height="${info.height}" fill="#11141b" opacity=".34" filter="url(#soft)"/>`,
  )
  // Without a title the line moves up from 1226 to 1170, so no hole is left where the title would
  // stand.
  const words = [
    ...(title ? [{ text: title, colour: '#11141b', size: 52, height: 76, y: 1126 }] : []),
    { text: line, colour: '#4b5263', size: 30, height: 46, y: title ? 1226 : 1170 },
  ]
  const overlays = words.map(async ({ y, ...its }) => {
    const piece = await letter({ ...its, width: ROOM.width, align: 'centre' })
    return { input: piece.input, left: Math.round((width - piece.width) / 2), top: y }
  })
  // Small, as nothing of it stays sharp: a wide blur of the whole size takes seconds.
  const haze = await sharp(picture)
    .rotate()
    .resize(width / 10, height / 10)
    .blur(6)
    .png()
    .toBuffer()
  // A new pipeline, because a second resize in the same one would replace the first. Sharp
  // composites after resizing, so the overlays meet the full 1080 by 1350, with the veil under the
  // picture and the words.
  return sharp(haze)
    .resize(width, height, { kernel: 'cubic' })
    .composite([{ input: veil }, { input: rounded, left, top }, ...(await Promise.all(overlays))])
    .png()
    .toBuffer()
}
