import type { ColorTone } from '@/ads/canvas/canvasDoc'

/** For a drawing context that takes CSS filters. */
export const COLOR_TONE_CSS: Readonly<Partial<Record<ColorTone, string>>> = {
  warm: 'sepia(28%) saturate(118%) brightness(103%)',
  mono: 'grayscale(100%) contrast(105%)',
  bright: 'brightness(114%) saturate(112%) contrast(103%)',
}

/** Colours that the sums may lead out of 0 to 255; the pixels keep them within. */
type Repaint = (pixels: Uint8ClampedArray, at: number, red: number, green: number, blue: number) => void

function mono(...[pixels, at, red, green, blue]: Parameters<Repaint>) {
  pixels.fill(Math.round((0.299 * red + 0.587 * green + 0.114 * blue - 128) * 1.05 + 128), at, at + 3)
}

function warm(...[pixels, at, red, green, blue]: Parameters<Repaint>) {
  const sepia = (r: number, g: number, b: number) => 0.28 * (r * red + g * green + b * blue)
  pixels[at] = Math.round((0.72 * red + sepia(0.393, 0.769, 0.189)) * 1.05)
  pixels[at + 1] = Math.round((0.72 * green + sepia(0.349, 0.686, 0.168)) * 1.02)
  pixels[at + 2] = Math.round((0.72 * blue + sepia(0.272, 0.534, 0.131)) * 0.96)
}

function bright(...[pixels, at, red, green, blue]: Parameters<Repaint>) {
  const middle = (red + green + blue) / 3
  const lit = (color: number) => Math.round((middle + (color - middle) * 1.12) * 1.14)
  pixels[at] = lit(red)
  pixels[at + 1] = lit(green)
  pixels[at + 2] = lit(blue)
}

const REPAINTS: Readonly<Partial<Record<ColorTone, Repaint>>> = { mono, warm, bright }

/** Where the drawing context takes no filter: four bytes a pixel, changed in place. */
export function applyColorTone(pixels: Uint8ClampedArray, tone: ColorTone): void {
  const repaint = REPAINTS[tone]
  if (!repaint) return
  for (let at = 0; at < pixels.length; at += 4) {
    repaint(pixels, at, pixels[at] ?? 0, pixels[at + 1] ?? 0, pixels[at + 2] ?? 0)
  }
}
