import type { Orientation } from '@/core/media/orientation'

type Shape = string | number | { width: number; height: number } | null | undefined

/** The shape of a poster from "9:16", "1920x1080", a word, a quotient or two sides; squares count as portrait. */
export function posterOrientation(shape: Shape): Orientation {
  const quotient = shapeQuotient(shape)
  return Number.isFinite(quotient) && quotient > 1 ? 'landscape' : 'portrait'
}

function shapeQuotient(shape: Shape): number {
  if (typeof shape === 'number') return shape
  if (typeof shape !== 'string') return shape?.width && shape.height ? shape.width / shape.height : 0
  const text = shape.trim().toLowerCase()
  if (text === 'landscape' || text === 'horizontal') return 2
  if (text === 'portrait' || text === 'vertical') return 0.5
  const [, width, height] = /^(\d+(?:\.\d+)?)\s*[:/x×]\s*(\d+(?:\.\d+)?)$/.exec(text) ?? []
  return width && height ? Number(width) / Number(height) : Number(text)
}

/** Orders posters for two columns without gaps: landscape ones fill a row, portrait ones come in pairs. */
export function packPosters<T>(posters: readonly T[], orientationOf: (poster: T) => Orientation): T[] {
  const packed: T[] = []
  let unpaired: T[] = []
  let waiting: T[] = []
  for (const poster of posters) {
    if (orientationOf(poster) === 'landscape') {
      ;(unpaired.length ? waiting : packed).push(poster)
    } else if (unpaired.length) {
      packed.push(...unpaired, poster, ...waiting)
      unpaired = []
      waiting = []
    } else {
      unpaired = [poster]
    }
  }
  return [...packed, ...waiting, ...unpaired]
}
