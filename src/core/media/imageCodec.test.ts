/*
 * Checks with a fake clock that `browserImageCodec.decode` falls back to the page when its worker
 * stays silent.
 */
import { expect, it, vi } from 'vitest'
import { browserImageCodec } from './imageCodec'

it('reads a picture in the page when the code that should read it has not arrived after ten seconds', async () => {
  vi.useFakeTimers()
  const terminate = vi.fn()
  // `decode` tries a worker only where `OffscreenCanvas` exists.
  vi.stubGlobal('OffscreenCanvas', vi.fn())
  vi.stubGlobal(
    'Worker',
    class {
      /**
       * Never answers, like a worker whose code does not load.
       */
      postMessage() {}
      terminate = terminate
    },
  )
  vi.stubGlobal('createImageBitmap', async () => ({ width: 4, height: 3 }))
  const decoded = vi.fn()
  void browserImageCodec.decode(new File([], 'lunch.jpg')).then(decoded)

  // One millisecond short of the limit nothing may be decided yet.
  await vi.advanceTimersByTimeAsync(9_999)
  expect(decoded).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(decoded).toHaveBeenCalledWith(expect.objectContaining({ width: 4, height: 3 }))
  // The worker given up on must not live on beside the page's own picture.
  expect(terminate).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
