/*
 * Checks how events are batched, delayed and trimmed, on fake timers and with a `send` that fails
 * each time.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { trackChangeEvent } from './trackChangeEvent'

/**
 * `vi.mock` is moved above the imports, so the mock it uses has to be hoisted too.
 */
const send = vi.hoisted(() => vi.fn())
vi.mock('@/playback/api', () => ({ sendTaskChangeEvents: send }))

beforeEach(() => {
  vi.useFakeTimers()
  send.mockRejectedValue(new Error('no signal'))
  return () => vi.useRealTimers()
})

it('sends twenty events at once, and the others two seconds after the first of them', async () => {
  for (let n = 0; n < 25; n++) {
    trackChangeEvent(`e${n}`)
    vi.advanceTimersByTime(20)
  }
  expect(send.mock.calls.map(([batch]) => batch.length)).toEqual([20])
  // Event 21 starts the timer at 400 ms and the loop ends at 500, so 1900 more make up its two
  // seconds.
  vi.advanceTimersByTime(1899)
  expect(send).toHaveBeenCalledTimes(1)
  vi.advanceTimersByTime(1)
  expect(send.mock.lastCall?.[0]).toHaveLength(5)
})

it('sends only what the service accepts', () => {
  trackChangeEvent('seen', { operationId: 'x'.repeat(70), previewVersion: 'a1 · b2', mode: '' })
  vi.runAllTimers()
  expect(send).toHaveBeenCalledWith([{ name: 'seen', operationId: 'x'.repeat(64), previewVersion: 'a1-b2' }])
})
