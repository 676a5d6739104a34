import { within } from '@/core/async/within'

const PATIENCE = 30_000

export type Picture = HTMLImageElement

interface Kept {
  loading: Promise<Picture>
  picture?: Picture
  hasFailed?: boolean
}

export interface CanvasPictures {
  /** The picture, or how it stands with it. What hasn't been asked for yet is fetched. */
  find(src: string): Picture | 'coming' | 'failed'
  /** Waits for all of them and tries again those that failed before; rejects when one can't be had. */
  load(sources: readonly string[]): Promise<void>
  /** Those that failed may be asked for again. */
  forgetFailed(): void
}

/** The pictures of one canvas. `changed` is called whenever one has come or failed. */
export function canvasPictures(changed: () => void): CanvasPictures {
  const shelf = new Map<string, Kept>()

  function ask(src: string): Kept {
    const entry: Kept = { loading: within(PATIENCE, loadPicture(src)) }
    shelf.set(src, entry)
    entry.loading
      .then(
        (picture) => void (entry.picture = picture),
        () => void (entry.hasFailed = true),
      )
      .finally(changed)
    return entry
  }

  return {
    find(src) {
      const { picture, hasFailed } = shelf.get(src) ?? ask(src)
      return picture ?? (hasFailed ? 'failed' : 'coming')
    },
    async load(sources) {
      const entries = [...new Set(sources)].map((src) => {
        const entry = shelf.get(src)
        return entry && !entry.hasFailed ? entry : ask(src)
      })
      await Promise.all(entries.map(({ loading }) => loading))
    },
    forgetFailed() {
      for (const [src, { hasFailed }] of shelf) if (hasFailed) shelf.delete(src)
    },
  }
}

async function loadPicture(src: string): Promise<Picture> {
  try {
    return await decode(src)
  } catch {
    // Another page may have shown it without cross-origin rights; the browser then keeps an answer that has none.
    const answer = await fetch(src, { cache: 'reload' })
    if (!answer.ok) throw new Error(`image_load_failed:${src}`)
    const address = URL.createObjectURL(await answer.blob())
    return await decode(address).finally(() => URL.revokeObjectURL(address))
  }
}

function decode(src: string): Promise<Picture> {
  return new Promise((resolve, reject) => {
    const picture = new Image()
    picture.crossOrigin = 'anonymous'
    picture.onload = () => resolve(picture)
    picture.onerror = () => reject(new Error(`image_load_failed:${src}`))
    picture.src = src
  })
}
