import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { defineComponent, h, nextTick, ref } from 'vue'
import { setLocalePreference, type LocaleCode } from '@/core/messages/catalog'
import { reordered, useDragOrder } from './useDragOrder'

enableAutoUnmount(afterEach)
afterEach(() => setLocalePreference('en-US'))

const WIDTH = 100

/** A strip of buttons, each 100 pixels wide; the first stands on the side where reading begins. */
async function strip(locale: LocaleCode, { isLong = false } = {}) {
  await setLocalePreference(locale)
  const forward = locale === 'ar' ? -1 : 1
  const placeOf = (element: HTMLElement) => [...(element.parentElement?.children ?? [])].indexOf(element)
  vi.spyOn(HTMLElement.prototype, 'offsetWidth', 'get').mockReturnValue(WIDTH)
  vi.spyOn(HTMLElement.prototype, 'scrollWidth', 'get').mockReturnValue(isLong ? 900 : 0)
  vi.spyOn(HTMLElement.prototype, 'offsetLeft', 'get').mockImplementation(function (this: HTMLElement) {
    return placeOf(this) * WIDTH * forward
  })

  const order = ref<readonly string[]>(['a', 'b', 'c'])
  const chosen = vi.fn()
  const list = mount(
    defineComponent(() => {
      const element = ref<HTMLElement>()
      useDragOrder({
        list: () => element.value,
        axis: 'x',
        handle: 'button',
        disabled: () => false,
        move: (from, to) => (order.value = reordered(order.value, from, to)),
      })
      const entries = () => order.value.map((key) => h('button', { key, onClick: chosen }, key))
      return () => h('div', { ref: element }, entries())
    }),
    { attachTo: document.body },
  )
  /** Across so many places, in steps as a finger makes them. */
  async function drag(places: number, pointerType = 'mouse') {
    const entry = list.find('button').element
    const from = WIDTH / 2
    const at = (type: string, clientX: number) =>
      entry.dispatchEvent(new PointerEvent(type, { bubbles: true, clientX, pointerType }))
    at('pointerdown', from)
    for (let moved = 0; moved <= places * WIDTH + 8; moved += 8) {
      at('pointermove', from + moved * forward)
      await nextTick()
    }
    at('pointerup', from)
    entry.click()
    await new Promise((resolve) => setTimeout(resolve))
    return order.value.join('')
  }
  async function press(key: string) {
    await list.find('button').trigger('keydown', { key, altKey: true })
    return order.value.join('')
  }
  return { drag, press, chosen, element: list.element }
}

it.each(['en-US', 'ar'] as const)(
  'moves an entry to where it is dragged, and chooses nothing, in %s',
  async (locale) => {
    const { drag, chosen } = await strip(locale)
    expect(await drag(2)).toBe('bca')
    expect(chosen).not.toHaveBeenCalled()
  },
)

it.each(['en-US', 'ar'] as const)(
  'moves an entry on in the order by the right arrow, in %s',
  async (locale) => {
    const { press } = await strip(locale)
    expect(await press('ArrowRight')).toBe('bac')
  },
)

it('takes a tremble for a press', async () => {
  const { drag, chosen } = await strip('en-US')
  expect(await drag(0)).toBe('abc')
  expect(chosen).toHaveBeenCalled()
})

it('scrolls a strip that is longer than its place when a finger moves at once', async () => {
  const { drag, element } = await strip('ar', { isLong: true })
  expect([await drag(2, 'touch'), element.scrollLeft > 100]).toEqual(['abc', true])
})
