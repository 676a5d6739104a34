import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h, nextTick } from 'vue'
import UiLongList from './UiLongList.vue'

/** Says that somebody has come near an element. */
function watchedScreen(): (target?: Element) => void {
  let tell: (changes: object[]) => void
  class Observer {
    constructor(notify: typeof tell) {
      tell = notify
    }
    observe() {}
    unobserve() {}
    disconnect() {}
  }
  vi.stubGlobal('IntersectionObserver', Observer)
  return (target) => tell([{ target, isIntersecting: true }])
}

it('builds the first screen and what the merchant comes near, and only names the other rows', async () => {
  const comeNear = watchedScreen()
  const rows = Array.from({ length: 200 }, (_, index) => ({ id: index + 1 }))
  const list = mount(UiLongList<{ id: number }>, {
    props: { rows, list: 'test', height: 300, name: ({ id }) => `Row ${id}` },
    slots: { default: ({ row }: { row: { id: number } }) => h('button', row.id) },
  })
  const built = () => list.findAll('button').map((button) => Number(button.text()))
  const items = () => list.findAll('li')
  expect(built()).toEqual([1, 2, 3, 4])
  expect([items().length, items()[9]?.text()]).toEqual([60, 'Row 10'])

  comeNear(items().at(-1)?.element)
  await nextTick()
  expect(built()).toEqual([1, 2, 3, 4, 60, 61, 62, 63, 64])
})
