import { mount } from '@vue/test-utils'
import { h } from 'vue'
import { expect, it, vi } from 'vitest'
import { helpLostComponents, retriedComponent } from './retriedComponent'

it('comes when the signal is back, and calls for help where a script fails or never arrives', async () => {
  vi.useFakeTimers()
  const help = vi.fn()
  helpLostComponents(help)
  const tries = [Promise.reject(new Error('offline')), new Promise<never>(() => {})]
  const module = { __esModule: true, default: { render: () => 'here' } }
  const Shown = retriedComponent(() => tries.shift() ?? Promise.resolve(module))
  const page = mount({ render: () => h('main', h(Shown)) })

  await vi.advanceTimersByTimeAsync(3000)
  expect(help.mock.calls).toEqual([[false]])
  await vi.advanceTimersByTimeAsync(30_000)
  expect(help.mock.calls).toEqual([[false], [true]])
  await vi.advanceTimersByTimeAsync(3000)
  expect(page.text()).toBe('here')
  vi.useRealTimers()
})
