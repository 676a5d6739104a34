import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import TaskContentField from './TaskContentField.vue'

enableAutoUnmount(afterEach)

function fieldWith(count: number) {
  const works = Array.from({ length: count }, (_, at) => ({
    id: at + 1,
    name: `Work ${at + 1}`,
    assets: [{ id: 1, adId: at + 1, type: 'image', url: `${at}.png` }],
  }))
  const field = mount(TaskContentField, {
    props: {
      modelValue: works,
      seconds: {},
      plays: {},
      invalid: '',
      busy: false,
      'onUpdate:modelValue': (modelValue) => void field.setProps({ modelValue }),
    },
    global: { plugins: [messageCatalog], stubs: { TransitionGroup: false } },
    attachTo: document.body,
  })
  const order = () => field.props('modelValue').map(({ id }) => id)
  return { field, order, handles: () => field.findAll<HTMLElement>('.handle') }
}

it('moves a work by the arrow keys of its handle, and the focus goes with it', async () => {
  const { handles, order } = fieldWith(3)
  await handles()[0]?.trigger('keydown', { key: 'ArrowUp' })
  await handles()[0]?.trigger('keydown', { key: 'ArrowDown' })
  expect(order()).toEqual([2, 1, 3])
  expect(document.activeElement).toBe(handles()[1]?.element)
})

it('keeps the last work', async () => {
  const { field, order } = fieldWith(2)
  const remove = (name: string) => field.find<HTMLButtonElement>(`[aria-label="Remove “${name}”"]`)
  await remove('Work 1').trigger('click')
  expect([order(), remove('Work 2').element.disabled]).toEqual([[2], true])
})
