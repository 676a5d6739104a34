import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import UiSearchField from './UiSearchField.vue'

it('can be cleared, and typing goes on', async () => {
  const search = mount(UiSearchField, {
    props: {
      label: 'Search ads',
      modelValue: 'noodles',
      'onUpdate:modelValue': (typed: string) => search.setProps({ modelValue: typed }),
    },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  await search.get('button').trigger('click')
  expect(search.get('input').element.value).toBe('')
  expect(document.activeElement).toBe(search.get('input').element)
  expect(search.find('button').exists()).toBe(false)
  search.unmount()
})
