import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import UiNumberInput from './UiNumberInput.vue'

it.each([
  ['١٥', 15],
  ['15', 15],
  ['1.', 1],
  ['', NaN],
  ['many', NaN],
])('reads "%s" as %s and leaves it as it was typed', async (typed, value) => {
  const input = mount(UiNumberInput, {
    props: { modelValue: 7, 'onUpdate:modelValue': (modelValue) => void input.setProps({ modelValue }) },
  })
  await input.get('input').setValue(typed)
  expect([input.props('modelValue'), input.element.value]).toEqual([value, typed])
  await input.setProps({ modelValue: 30 })
  expect(input.element.value).toBe('30')
})
