import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import UiSlider from './UiSlider.vue'

enableAutoUnmount(afterEach)

function slider(value = 50) {
  const wrapper = mount(UiSlider, { props: { label: 'Opacity', value, shown: `${value}%` } })
  const input = wrapper.get('input')
  /** As a browser tells it: the value first, and that it stands once nothing holds it any more. */
  const set = async (to: number, ...events: string[]) => {
    input.element.value = String(to)
    for (const event of events) await input.trigger(event)
  }
  return { input, set, told: () => wrapper.emitted('change') }
}

it('tells a pull as one change that is under way until the finger lifts', async () => {
  const { set, told } = slider()
  await set(51, 'input')
  await set(60, 'input', 'change', 'blur')
  expect(told()).toEqual([
    [51, true],
    [60, true],
    [60, false],
  ])
})

it('takes a key that is held for one change, too', async () => {
  const { input, set, told } = slider()
  await input.trigger('keydown')
  await set(51, 'input', 'change')
  await set(52, 'input', 'change', 'keyup')
  expect(told()).toEqual([
    [51, true],
    [52, true],
    [52, false],
  ])
})

it('is not moved by a finger that scrolls past it', async () => {
  const { input, set, told } = slider()
  await input.trigger('pointerdown', { pointerType: 'touch' })
  await set(80, 'input', 'pointercancel', 'change')
  expect([input.element.value, told()]).toEqual(['50', undefined])
  await input.trigger('pointerdown', { pointerType: 'touch' })
  await set(80, 'input', 'pointerup', 'change')
  expect(told()).toEqual([[80, false]])
})

it('changes nothing of a value beyond its ends before somebody moves it', async () => {
  const { input, told } = slider(430)
  await input.trigger('keydown', { key: 'Tab' })
  await input.trigger('blur')
  expect([input.element.value, told()]).toEqual(['100', undefined])
})
