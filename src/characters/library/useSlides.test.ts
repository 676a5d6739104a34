import { mount } from '@vue/test-utils'
import { nextTick, ref } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import { useSlides } from './useSlides'

afterEach(() => void vi.useRealTimers())

it('turns by itself unless somebody is busy with it, and begins its time anew after a turn by hand', async () => {
  vi.useFakeTimers()
  const count = ref(3)
  let slides: ReturnType<typeof useSlides> | undefined
  const carousel = mount({ setup: () => ((slides = useSlides(() => count.value)), () => null) })
  if (!slides) throw new Error('no carousel')
  const { place, isPaused, show } = slides
  const after = (time: number) => vi.advanceTimersByTime(time) && place.value

  expect([after(5999), after(1)]).toEqual([0, 1])
  after(5000)
  show(-1)
  expect([after(5999), after(1)]).toEqual([2, 0])
  isPaused.value = true
  expect(after(20_000)).toBe(0)
  isPaused.value = false
  show(2)
  count.value = 1
  await nextTick()
  expect(after(20_000)).toBe(0)
  carousel.unmount()
  expect(vi.getTimerCount()).toBe(0)
})
