/*
 * Runs the picture store and the real shrinker together, with only `Worker` and `fetch` replaced.
 * The first case follows one source through two frame sizes, the second through a failure and a
 * new attempt.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { neededScale } from './pictureCut'
import { canvasPictures } from './pictures'
import type { ShrinkOrder } from './pictureWorker'

const original = { width: 4000, height: 3000 }
const small = { src: '/noodles.jpg', width: 400, height: 300, fit: 'cover' } as const

/** Answers as the worker does, whose browser can decode. */
class ShrinkingWorker {
  onmessage?: (event: { data: object }) => void
  postMessage({ frame }: ShrinkOrder) {
    const scale = neededScale(frame, original)
    const size = { width: original.width * scale, height: original.height * scale }
    // Answers after `postMessage` has returned, as a real worker does.
    queueMicrotask(() => this.onmessage?.({ data: { image: {}, ...size, original, scale } }))
  }
}

afterEach(() => vi.unstubAllGlobals())

it('keeps a photo as small as it is shown, and gets a sharper one for a larger frame', async () => {
  vi.stubGlobal('Worker', ShrinkingWorker)
  vi.stubGlobal('fetch', async () => new Response('photo'))
  const changed = vi.fn()
  const pictures = canvasPictures(changed)
  expect(pictures.find(small)).toBe('coming')
  await pictures.load([small])
  expect(pictures.find(small)).toMatchObject({ width: 400, height: 300 })

  const large = { ...small, width: 800, height: 300 }
  // This frame needs 800 / 4000 = 0.2 and the kept picture has 0.1, so a sharper one is ordered
  // while the old one is still handed out.
  expect(pictures.find(large)).toMatchObject({ width: 400 })
  // Joins the loading that `find` began. Both frames share one entry per `src`, hence two changes
  // in all and the larger picture for the small frame too.
  await pictures.load([large, small])
  expect(pictures.find(small)).toMatchObject({ width: 800, height: 600 })
  expect(changed).toHaveBeenCalledTimes(2)
})

it('tries a picture again that failed before', async () => {
  vi.stubGlobal('Worker', ShrinkingWorker)
  // A 500 is an answer and not a rejection, so `fetchPicture` throws without its second fetch.
  const fetch = vi.fn().mockResolvedValueOnce(new Response(null, { status: 500 }))
  vi.stubGlobal(
    'fetch',
    fetch.mockImplementation(async () => new Response('photo')),
  )
  const pictures = canvasPictures(() => {})
  await expect(pictures.load([small])).rejects.toThrow('image_load_failed')
  expect(pictures.find(small)).toBe('failed')
  await pictures.load([small])
  expect(pictures.find(small)).toMatchObject({ width: 400 })
})
