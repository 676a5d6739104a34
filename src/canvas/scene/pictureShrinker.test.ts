/*
 * Drives the shrinker with a worker that answers only on command, so the first picture's wait runs
 * out before its answer comes and the second picture's turn begins.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { pictureShrinker } from './pictureShrinker'

const workers: SlowWorker[] = []

class SlowWorker {
  onmessage?: (event: { data: unknown }) => void
  postMessage = vi.fn()
  constructor() {
    workers.push(this)
  }
  answer(data: unknown) {
    this.onmessage?.({ data })
  }
  terminate() {
    this.onmessage = undefined
  }
}

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('never takes the late answer about one picture for the next one', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('Worker', SlowWorker)
  const shrinker = pictureShrinker()
  const frame = { width: 400, height: 300, fit: 'cover' } as const
  const noodles = shrinker.shrink(new Blob(['noodles']), frame)
  const tea = shrinker.shrink(new Blob(['tea']), frame)
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await noodles).toBeNull()
  // The first worker has been terminated and lost its listener; were it still in use, this answer
  // would settle the promise for tea.
  workers[0]?.answer('noodles')
  workers.at(-1)?.answer('tea')
  expect(await tea).toBe('tea')
})
