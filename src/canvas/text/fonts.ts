import type { CanvasDoc, FontPresetId } from '@/ads/canvas/canvasDoc'
import { within } from '@/core/async/within'
import './faces/faces.css'

interface FontPreset {
  /** The faces of the phones and computers that a merchant may hold. The Arabic one comes with the app. */
  family: string
  primaryFace: string
}

export const FONT_PRESETS: Readonly<Record<FontPresetId, FontPreset>> = {
  sans: {
    family:
      '"Noto Sans HK", "PingFang HK", "PingFang TC", "Microsoft JhengHei", "Noto Sans SC", "IBM Plex Sans Arabic", "Noto Sans Arabic", "Segoe UI", Tahoma, sans-serif',
    primaryFace: 'Noto Sans HK',
  },
  serif: {
    family:
      '"Noto Serif TC", "Songti TC", "PMingLiU", "Amiri", "Noto Naskh Arabic", "IBM Plex Sans Arabic", Georgia, serif',
    primaryFace: 'Noto Serif TC',
  },
  rounded: {
    family:
      '"Arial Rounded MT Bold", "PingFang HK", "Microsoft JhengHei", "Hiragino Maru Gothic ProN", "IBM Plex Sans Arabic", "Noto Sans Arabic", Tahoma, sans-serif',
    primaryFace: 'Arial Rounded MT Bold',
  },
  mono: {
    family:
      '"JetBrains Mono", ui-monospace, "SF Mono", "Courier New", "IBM Plex Sans Arabic", "Noto Sans Arabic", monospace',
    primaryFace: 'JetBrains Mono',
  },
}

export function fontFamilyOf(preset: string): string {
  return (FONT_PRESETS[preset as FontPresetId] ?? FONT_PRESETS.sans).family
}

const ARABIC = /[\u0600-\u06FF\u0750-\u077F\u08A0-\u08FF\uFB50-\uFDFF\uFE70-\uFEFF]/

export function containsArabic(text: string): boolean {
  return ARABIC.test(text)
}

/** What a document needs, as `document.fonts` is asked for it: a face, and letters that it is for. */
function facesOf({ layers }: CanvasDoc): [face: string, letters?: string][] {
  const texts = layers.filter((layer) => layer.type === 'text')
  const faces = texts.map(({ fontPreset, fontWeight }) => {
    return `${fontWeight} 48px "${FONT_PRESETS[fontPreset].primaryFace}"`
  })
  const arabic = texts.some(({ text }) => containsArabic(text)) ? ['bold', 'normal'] : []
  return [
    ...[...new Set(faces)].map((face): [string] => [face]),
    ...arabic.map((weight): [string, string] => [`${weight} 48px "IBM Plex Sans Arabic"`, 'عربي']),
  ]
}

/** Waits for the faces of a document, no longer than `cap` milliseconds. */
export async function ensureCanvasFonts(doc: CanvasDoc, cap = 2500): Promise<void> {
  const fonts = 'fonts' in document ? document.fonts : null
  const faces = facesOf(doc)
  if (!fonts || !faces.length) return
  // A face that does not come leaves the next one of its row.
  await within(cap, Promise.allSettled(faces.map((face) => fonts.load(...face)))).catch(() => undefined)
}

/**
 * Gives a function that takes each document that is shown. `come` is called when one of its faces has arrived: Safari
 * has no event for that.
 */
export function followCanvasFonts(come: () => void): (doc: CanvasDoc) => void {
  const asked = new Set<string>()
  return (doc) => {
    for (const face of facesOf(doc).filter(([name]) => !asked.has(name))) {
      asked.add(face[0])
      if (!document.fonts.check(...face)) document.fonts.load(...face).then(come, () => undefined)
    }
  }
}
