/*
 * Takes a focused button through disabled and back. The focus must return to it only when nothing
 * else took it meanwhile.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import UiQuietButton from './UiQuietButton.vue'

test.each([
  ['gets the focus back', false],
  ['leaves it to whoever took it', true],
])('a button that was disabled for a while %s', async (_, isTaken) => {
  const other = document.body.appendChild(document.createElement('input'))
  const button = mount(UiQuietButton, { attachTo: document.body })
  const element = button.get('button').element
  element.focus()
  await button.setProps({ disabled: true })
  // A browser does this by itself.
  element.blur()
  // The focus is then not lost, so enabling the button must leave it in the field.
  if (isTaken) other.focus()
  await button.setProps({ disabled: false })
  expect(document.activeElement).toBe(isTaken ? other : element)
  other.remove()
})
