import type { CanvasTextLayer } from '@/ads/canvas/canvasDoc'

/** The width of a text in pixels. */
export type TextMeasureFn = (
  text: string,
  fontSize: number,
  fontWeight: CanvasTextLayer['fontWeight'],
  fontFamily: string,
) => number

let shared: CanvasRenderingContext2D | null | undefined

/** Chinese has other faces in each language, and a canvas that isn't part of the page doesn't know the page's. */
export function takeLanguage(context: CanvasRenderingContext2D): void {
  const { lang } = document.documentElement
  if ('lang' in context && context.lang !== lang) context.lang = lang
}

function drawingContext(): CanvasRenderingContext2D | null {
  if (shared === undefined) shared = document.createElement('canvas').getContext('2d')
  if (shared) takeLanguage(shared)
  return shared
}

const isNarrow = (character: string) => character <= '\u00FF'
const isArabic = (character: string) => /[\u0600-\u08FF\uFB50-\uFEFF]/.test(character)

function estimatedWidth(text: string, fontSize: number): number {
  const shares = [...text].map((character) => (isNarrow(character) ? 0.58 : isArabic(character) ? 0.56 : 1))
  return shares.reduce((sum, share) => sum + share, 0) * fontSize
}

/** Measures as the canvas draws, and estimates where nothing can be drawn. */
export function createTextMeasurer(): TextMeasureFn {
  return (text, fontSize, fontWeight, fontFamily) => {
    const context = drawingContext()
    if (!context) return estimatedWidth(text, fontSize)
    context.font = `${fontWeight} ${fontSize}px ${fontFamily}`
    // Before a web font is ready, some browsers answer 0.
    return context.measureText(text).width || estimatedWidth(text, fontSize)
  }
}
