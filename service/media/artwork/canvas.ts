import sharp from 'sharp'
import type { CanvasDoc, CanvasLayer, CanvasTextLayer } from '@/ads/canvas/canvasDoc'
import type { MediaBytes } from '../mediaBytes'
import { escape, FAMILIES } from './text'

const isRightToLeft = (text: string) => /\p{Script=Arabic}/u.test(text)

function lettering(layer: CanvasTextLayer): string {
  const { width, height, text, fontSize, lineHeight, align, fontPreset, fontWeight, fill } = layer
  const lines = text.split('\n')
  const step = fontSize * lineHeight
  const top = layer.highlightColor ? (height - lines.length * step) / 2 : 0
  const x = { left: 0, center: width / 2, right: width }[align]
  return lines
    .map((line, index) => {
      const [first, last] = isRightToLeft(line) ? ['end', 'start'] : ['start', 'end']
      const anchor = { left: first, center: 'middle', right: last }[align]
      // Letters stand about a third of their height above the middle of their line, and two thirds below its top.
      const y = top + (index + 0.5) * step + fontSize * 0.35
      return `<text x="${x}" y="${y}" text-anchor="${anchor}" direction="${first === 'end' ? 'rtl' : 'ltr'}"
        font-family="${fontPreset === 'serif' ? FAMILIES.serif : FAMILIES.sans}" font-size="${fontSize}" font-weight="${fontWeight}" fill="${fill}">${escape(line)}</text>`
    })
    .join('')
}

function drawn(layer: CanvasLayer, pictures: ReadonlyMap<string, string>): string {
  const { width, height } = layer
  const plate = (fill: string, radius: number) =>
    `<rect width="${width}" height="${height}" rx="${Math.min(radius, width / 2, height / 2)}" fill="${fill}"/>`
  if (layer.type === 'rect') return plate(layer.fill, layer.radius)
  if (layer.type === 'text') {
    const { highlightColor, highlightRadius = 20 } = layer
    return (highlightColor ? plate(highlightColor, highlightRadius) : '') + lettering(layer)
  }
  const picture = pictures.get(layer.src)
  if (!picture) return ''
  const fit = layer.fit === 'cover' ? 'slice' : 'meet'
  return `<clipPath id="${layer.id}">${plate('#000', layer.radius)}</clipPath>
    <image width="${width}" height="${height}" clip-path="url(#${layer.id})" preserveAspectRatio="xMidYMid ${fit}" href="${picture}"/>`
}

/** The picture of a document, with the pictures in it opened by their addresses. */
export async function drawCanvas(
  { width, height, background, backgroundImage, layers }: CanvasDoc,
  open: (address: string) => Promise<MediaBytes | null>,
): Promise<Buffer> {
  const addresses = [
    backgroundImage?.src ?? '',
    ...layers.map((layer) => (layer.type === 'image' ? layer.src : '')),
  ]
  const pictures = new Map<string, string>()
  for (const address of new Set(addresses.filter(Boolean))) {
    const picture = await open(address)
    if (picture)
      pictures.set(address, `data:${picture.type};base64,${Buffer.from(picture.bytes).toString('base64')}`)
  }
  const ground = pictures.get(backgroundImage?.src ?? '')
  const drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">
    <rect width="100%" height="100%" fill="${background}"/>
    ${ground ? `<image width="${width}" height="${height}" preserveAspectRatio="xMidYMid slice" href="${ground}"/>` : ''}
    ${layers
      .map(
        (layer) =>
          `<g transform="translate(${layer.x} ${layer.y})" opacity="${layer.opacity}">${drawn(layer, pictures)}</g>`,
      )
      .join('')}</svg>`
  return sharp(Buffer.from(drawing), { unlimited: true }).png({ compressionLevel: 8 }).toBuffer()
}
