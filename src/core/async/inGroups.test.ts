import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { inGroups } from './inGroups'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('runs six at a time and tells each outcome in order', async () => {
  let running = 0
  let most = 0
  const results = inGroups([...Array(20).keys()], async (item) => {
    most = Math.max(most, ++running)
    await new Promise((done) => setTimeout(done, 20 - item))
    running--
    if (item === 7) throw new Error('seven')
    return item
  })
  await vi.runAllTimersAsync()
  const outcomes = (await results).map((result) => (result.status === 'fulfilled' ? result.value : 'failed'))
  expect(outcomes).toEqual([...Array(20).keys()].map((item) => (item === 7 ? 'failed' : item)))
  expect(most).toBe(6)
})
