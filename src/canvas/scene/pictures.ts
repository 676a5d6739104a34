import type { Size } from '@/ads/canvas/canvasDoc'
import { within } from '@/core/async/within'
import { neededScale, type PictureFrame } from './pictureCut'
import { pictureShrinker } from './pictureShrinker'

const PATIENCE = 30_000

/** A picture as it's drawn, with less pixels than its original where the canvas shows less. */
export interface Picture extends Size {
  image: ImageBitmap | HTMLImageElement
  original: Size
  scale: number
}

export interface FramedPicture extends PictureFrame {
  src: string
}

interface Kept {
  file: Promise<Blob>
  picture?: Picture
  loading?: Promise<void>
  hasFailed?: boolean
}

export interface CanvasPictures {
  /**
   * The picture, or how it stands with it. What hasn't been asked for yet is fetched, and for a larger frame a sharper
   * one comes.
   */
  find(framed: FramedPicture): Picture | 'coming' | 'failed'
  /** Waits for all of them and tries again those that failed before; rejects when one can't be had. */
  load(framed: readonly FramedPicture[]): Promise<void>
  /** Those that failed may be asked for again. */
  forgetFailed(): void
  destroy(): void
}

/** The pictures of one canvas. `changed` is called whenever one has come or failed. */
export function canvasPictures(changed: () => void): CanvasPictures {
  const shelf = new Map<string, Kept>()
  const shrinker = pictureShrinker()

  function ask(src: string): Kept {
    const entry: Kept = { file: within(PATIENCE, fetchPicture(src)) }
    shelf.set(src, entry)
    return entry
  }

  async function open(entry: Kept, frame: PictureFrame): Promise<void> {
    try {
      const file = await entry.file
      const { width, height, fit, zoom } = frame
      entry.picture =
        (await shrinker.shrink(file, { width, height, fit, zoom })) ?? (await openWhole(file, frame))
    } catch {
      entry.hasFailed = true
    }
    entry.loading = undefined
    changed()
  }

  /** Nothing when the picture is there and sharp enough, or can't be had. */
  function missing(entry: Kept, frame: PictureFrame): Promise<void> | undefined {
    const { picture, hasFailed } = entry
    if (hasFailed || (picture && neededScale(frame, picture.original) <= picture.scale)) return undefined
    return (entry.loading ??= open(entry, frame))
  }

  return {
    find(framed) {
      const entry = shelf.get(framed.src) ?? ask(framed.src)
      void missing(entry, framed)
      return entry.picture ?? (entry.hasFailed ? 'failed' : 'coming')
    },
    async load(framed) {
      this.forgetFailed()
      await Promise.all(
        framed.map(async (each) => {
          const entry = shelf.get(each.src) ?? ask(each.src)
          for (let coming = missing(entry, each); coming; coming = missing(entry, each)) await coming
          if (entry.hasFailed) throw new Error(`image_load_failed:${each.src}`)
        }),
      )
    },
    forgetFailed() {
      for (const [src, { hasFailed }] of shelf) if (hasFailed) shelf.delete(src)
    },
    destroy: () => shrinker.destroy(),
  }
}

async function fetchPicture(src: string): Promise<Blob> {
  const answer = await fetch(src)
    // Another page may have shown it without cross-origin rights; the browser then keeps an answer that has none.
    .catch(() => fetch(src, { cache: 'reload' }))
  if (!answer.ok) throw new Error(`image_load_failed:${src}`)
  return answer.blob()
}

/** Where the browser can't shrink it, as with drawings. */
async function openWhole(file: Blob, frame: Size): Promise<Picture> {
  const address = URL.createObjectURL(file)
  const image = new Image()
  try {
    await new Promise((resolve, reject) => {
      image.onload = resolve
      image.onerror = reject
      image.src = address
    })
  } finally {
    URL.revokeObjectURL(address)
  }
  const original = { width: image.naturalWidth || frame.width, height: image.naturalHeight || frame.height }
  return { image, ...original, original, scale: 1 }
}
