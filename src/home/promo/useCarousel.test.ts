/*
 * Steps fake time through useCarousel to pin when slides change and what stops them.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { useCarousel } from './useCarousel'

afterEach(() => vi.useRealTimers())

it('goes on by itself while it is seen, and stops at the slide that somebody chose', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('matchMedia', () => ({ matches: false }))
  const isSeen = ref(true)
  const { index, isPaused, goTo } = useCarousel(3, () => isSeen.value)

  vi.advanceTimersByTime(4000)
  isSeen.value = false
  await nextTick()
  isSeen.value = true
  await nextTick()
  // Being hidden cleared the timer, so the 4000 ms before it do not count and a full 5000 ms run
  // anew.
  vi.advanceTimersByTime(4999)
  expect(index.value).toBe(0)
  vi.advanceTimersByTime(1)
  expect(index.value).toBe(1)

  // With three slides, -1 becomes (-1 + 3) % 3 = 2.
  goTo(-1)
  await nextTick()
  vi.advanceTimersByTime(20_000)
  expect([index.value, isPaused.value]).toEqual([2, true])
})
