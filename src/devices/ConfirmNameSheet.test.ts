import { flushPromises, mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import ConfirmNameSheet from './ConfirmNameSheet.vue'

it.each([
  ['Back wall', true],
  [' Back  wall ', true],
  ['Backwall', false],
  ['back wall', false],
])('a name with two blanks, of which the page shows one: "%s" confirms it: %s', async (typed, confirms) => {
  const sheet = mount(ConfirmNameSheet, {
    props: { show: true, title: '', name: 'Back  wall', confirmText: '', busy: false, error: '' },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  await flushPromises()
  const field = document.querySelector('input')
  if (field) field.value = typed
  field?.dispatchEvent(new Event('input'))
  field?.form?.dispatchEvent(new Event('submit'))
  await flushPromises()
  expect(sheet.emitted('confirm') !== undefined).toBe(confirms)
  sheet.unmount()
})
