import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { uploadImage, uploadVideo } from './upload'

const SECOND = 1000

/** A line on which only what the test says moves. */
class Line {
  static last: Line
  upload: Partial<XMLHttpRequestUpload & { onprogress(event: object): void; onload(): void }> = {}
  onabort = () => {}
  onloadend = () => {}
  constructor() {
    Line.last = this
  }
  open() {}
  setRequestHeader() {}
  send() {}
  abort() {
    this.onabort()
    this.onloadend()
  }
  moveTo(share: number) {
    this.upload.onprogress?.({ loaded: share * 100, total: 100, lengthComputable: true })
    if (share === 1) this.upload.onload?.()
  }
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('XMLHttpRequest', Line)
})
afterEach(() => vi.useRealTimers())

function begin(send: typeof uploadImage) {
  const failure = vi.fn()
  send(new Blob(['x']), { silent: true }).catch(failure)
  return failure
}

it.each([
  ['that never moves', uploadImage, 0, 60],
  ['that stops half-way', uploadVideo, 0.5, 60],
  ['of a picture without an answer', uploadImage, 1, 60],
  ['of a film without an answer', uploadVideo, 1, 300],
])('an upload %s ends as a call that took too long', async (_, send, share, patience) => {
  const failure = begin(send)
  await vi.advanceTimersByTimeAsync(50 * SECOND)
  if (share) Line.last.moveTo(share)
  await vi.advanceTimersByTimeAsync((share ? patience : 10) * SECOND - 1)
  expect(failure).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1)
  expect(failure).toHaveBeenCalledWith(expect.objectContaining({ isTransportError: true, aborted: false }))
})

it('gives an upload its minute anew after the phone slept', async () => {
  const failure = begin(uploadImage)
  await vi.advanceTimersByTimeAsync(50 * SECOND)
  vi.setSystemTime(Date.now() + 300 * SECOND)
  await vi.advanceTimersByTimeAsync(69 * SECOND)
  expect(failure).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1 * SECOND)
  expect(failure).toHaveBeenCalledOnce()
})
