import { mount } from '@vue/test-utils'
import { h, KeepAlive, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { pollWhileSeen } from './pollWhileSeen'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('polls only a screen that is seen, counted from the end of the last load', async () => {
  const load = vi.fn(() => new Promise((done) => setTimeout(done, 100)))
  const shown = ref(true)
  const Screen = { setup: () => (pollWhileSeen(load, 1000), () => h('p')) }
  const app = mount({ render: () => h(KeepAlive, () => (shown.value ? h(Screen) : null)) })
  expect(load).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(1099)
  expect(load).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(1)
  expect(load).toHaveBeenCalledTimes(2)

  const visibility = vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(5000)
  expect(load).toHaveBeenCalledTimes(2)
  visibility.mockReturnValue('visible')
  document.dispatchEvent(new Event('visibilitychange'))
  expect(load).toHaveBeenCalledTimes(3)

  shown.value = false
  await nextTick()
  await vi.advanceTimersByTimeAsync(5000)
  expect(load).toHaveBeenCalledTimes(3)
  app.unmount()
})

it('ends a running load for a newer one and for a page that is hidden', () => {
  const loads: (() => boolean)[] = []
  let refresh = () => {}
  const load = (isCurrent: () => boolean) => new Promise(() => loads.push(isCurrent))
  const Screen = { setup: () => ((refresh = pollWhileSeen(load, 1000)), () => h('p')) }
  const app = mount(Screen)
  refresh()
  expect(loads.map((isCurrent) => isCurrent())).toEqual([false, true])
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue('hidden')
  document.dispatchEvent(new Event('visibilitychange'))
  expect(loads.map((isCurrent) => isCurrent())).toEqual([false, false])
  app.unmount()
})

it('rests once the answer is final, until the merchant comes back or asks', async () => {
  const load = vi.fn(() => Promise.resolve())
  let isOpen = true
  let refresh = () => Promise.resolve()
  const Screen = { setup: () => ((refresh = pollWhileSeen(load, 1000, () => isOpen)), () => h('p')) }
  const app = mount(Screen)
  await vi.advanceTimersByTimeAsync(1000)
  isOpen = false
  await vi.advanceTimersByTimeAsync(5000)
  expect(load).toHaveBeenCalledTimes(3)

  await refresh()
  document.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(5000)
  expect(load).toHaveBeenCalledTimes(5)
  app.unmount()
})
