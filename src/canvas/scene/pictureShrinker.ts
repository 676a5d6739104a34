import { within } from '@/core/async/within'
import type { PictureFrame } from './pictureCut'
import type { ShrinkAnswer, ShrinkOrder } from './pictureWorker'

/** The worker's code may never arrive. */
const PATIENCE = 10_000

export interface PictureShrinker {
  /** The picture with about as many pixels as its frame shows, or null where the browser can't do that. */
  shrink(file: Blob, frame: PictureFrame): Promise<ShrinkAnswer>
  destroy(): void
}

/**
 * Decodes beside the page, which would stand still for half a second with each photo. One after the other: a photo has
 * fifty megabytes until it's shrunk.
 */
export function pictureShrinker(): PictureShrinker {
  let worker: Worker | undefined
  let isOver = false
  let last: Promise<ShrinkAnswer> = Promise.resolve(null)

  function order(message: ShrinkOrder): Promise<ShrinkAnswer> {
    const hired = (worker ??= new Worker(new URL('./pictureWorker.ts', import.meta.url), { type: 'module' }))
    const answer = new Promise<ShrinkAnswer>((resolve) => {
      hired.onmessage = ({ data }: MessageEvent<ShrinkAnswer>) => resolve(data)
      hired.onerror = () => resolve(null)
      hired.postMessage(message)
    })
    return within(PATIENCE, answer).catch(() => {
      // Its late answer would be taken for the next picture.
      hired.terminate()
      worker = undefined
      return null
    })
  }

  return {
    shrink: (file, frame) => (last = last.then(() => (isOver ? null : order({ file, frame })))),
    destroy() {
      isOver = true
      worker?.terminate()
    },
  }
}
