/*
 * Draws a flat 60 by 40 PNG in memory for each colour, names it after the colour and keeps the
 * argument order.
 */
import sharp from 'sharp'

/** Files to upload, one in each colour. */
export async function pictures(...colours: string[]) {
  const draw = async (background: string) => ({
    name: `${background}.png`,
    mimeType: 'image/png',
    buffer: await sharp({ create: { width: 60, height: 40, channels: 3, background } })
      .png()
      .toBuffer(),
  })
  return Promise.all(colours.map(draw))
}
