import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { h, useTemplateRef } from 'vue'
import { messageCatalog } from '@/core/messages/catalog'
import { isRefreshShortcut, pullProgress } from './pull'
import UiPullIndicator from './UiPullIndicator.vue'
import { usePullRefresh, type PullRefreshOptions } from './usePullRefresh'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it.each([
  [0, 5, 'waiting'],
  [0, -1, 'dropped'],
  [25, 20, 'dropped'],
  [25, 30, { state: 'pulling', offset: 15 }],
  [0, 127, { state: 'pulling', offset: 63.5 }],
  [0, 128, { state: 'ready', offset: 64 }],
  [0, 300, { state: 'ready', offset: 90 }],
])('%d px sideways and %d px down: %j', (dx, dy, progress) => {
  expect(pullProgress(dx, dy)).toEqual(progress)
})

it.each([
  [{ altKey: true, shiftKey: true, key: 'R' }, true],
  [{ altKey: true, key: 'ق', code: 'KeyR' }, true],
  [{ altKey: true, ctrlKey: true, key: 'r' }, false],
  [{ key: 'r' }, false],
])('the keys %j refresh: %s', (keys, isShortcut) => {
  expect(isRefreshShortcut(new KeyboardEvent('keydown', keys))).toBe(isShortcut)
})

async function open(options: PullRefreshOptions) {
  const page = mount(
    {
      setup() {
        const { indicator } = usePullRefresh(useTemplateRef<HTMLElement>('list'), options)
        return () => h('main', [h(UiPullIndicator, indicator.value), h('div', { ref: 'list' })])
      },
    },
    { attachTo: document.body, global: { plugins: [messageCatalog] } },
  )
  await page.vm.$nextTick()
  const list = page.get('main > div:last-child')
  const shown = () => page.get('[role=status]').text()
  const touch = (type: string, y: number) => {
    const event = new Event(type, { bubbles: true, cancelable: true })
    list.element.dispatchEvent(Object.assign(event, { touches: [{ clientX: 0, clientY: y }] }))
    return page.vm.$nextTick()
  }
  return { page, list, shown, touch }
}

it('refreshes once when the list is pulled far enough, and says how it went', async () => {
  const refresh = vi.fn(
    () => new Promise<object>((done) => setTimeout(done, 500, { message: 'All answered' })),
  )
  const { page, shown, touch } = await open({ refresh })
  await touch('touchstart', 0)
  await touch('touchmove', 100)
  expect(shown()).toBe('Pull to refresh')
  await touch('touchmove', 140)
  expect(shown()).toBe('Release to refresh')
  await touch('touchend', 140)
  expect(shown()).toBe('Refreshing…')
  await touch('touchstart', 0)
  await touch('touchmove', 140)
  await vi.advanceTimersByTimeAsync(500)
  expect(shown()).toBe('All answered')
  await vi.advanceTimersByTimeAsync(1600)
  expect(shown()).toBe('')
  expect(refresh).toHaveBeenCalledOnce()
  page.unmount()
})

it.each([
  [
    'what the page says',
    async () => ({ ok: false, message: 'Two displays are offline' }),
    'Two displays are offline',
  ],
  [
    'its own words for an error',
    () => Promise.reject(new Error()),
    'Refresh failed. Pull down to try again.',
  ],
])('after a failure shows %s for five seconds', async (_, refresh, text) => {
  const { page, list, shown } = await open({ refresh })
  await list.trigger('keydown', { key: 'r', altKey: true })
  await vi.advanceTimersByTimeAsync(4999)
  expect(shown()).toBe(text)
  await vi.advanceTimersByTimeAsync(1)
  expect(shown()).toBe('')
  page.unmount()
})
