import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { h, ref } from 'vue'
import { afterEach, expect, it } from 'vitest'
import UiLoadMore from './UiLoadMore.vue'

enableAutoUnmount(afterEach)

it.each([3, 4])('leads the keyboard on with the first new row, %i rows being all or not', async (all) => {
  const rows = ref(2)
  const load = async () => void (rows.value = 3)
  const List = () => [
    h(
      'ul',
      Array.from({ length: rows.value }, (_, row) => h('li', { key: row }, h('button', `Row ${row + 1}`))),
    ),
    rows.value < all ? h(UiLoadMore, { load }, () => 'More') : null,
  ]
  const page = mount(() => h('main', List()), { attachTo: document.body })
  const more = page.findAll('button')[2]
  more?.element.focus()
  await more?.trigger('click')
  await flushPromises()
  expect(document.activeElement?.textContent).toBe('Row 3')
})
