import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { nextTick } from 'vue'
import { messageCatalog } from '@/core/messages/catalog'
import { useContextStore } from '@/core/stores/context'
import StorePicker from './StorePicker.vue'

enableAutoUnmount(afterEach)

function openShop(count: number) {
  const context = useContextStore()
  for (let id = count; id > 0; id--)
    context.upsertStore({ id, name: `Store ${id}`, industry: 'bakery' } as never)
  const picker = mount(StorePicker, {
    attachTo: document.body,
    props: {
      open: false,
      selectedId: 3,
      label: 'Store 3',
      'onUpdate:open': (open: boolean) => void picker.setProps({ open }),
    },
    slots: { trigger: 'Store' },
    global: { plugins: [messageCatalog], stubs: { transition: true } },
  })
  const press = async (key: string, shiftKey = false) => {
    document.activeElement?.dispatchEvent(
      new KeyboardEvent('keydown', { key, shiftKey, bubbles: true, cancelable: true }),
    )
    await nextTick()
    await nextTick()
  }
  const focused = () => document.activeElement?.textContent?.trim()
  return { context, picker, press, focused, trigger: picker.get('button') }
}

it('walks through the stores by keyboard, round and round', async () => {
  const { press, focused, trigger, picker } = openShop(5)
  await trigger.trigger('click')
  await nextTick()
  expect(focused()).toContain('Store 3')
  await press('Escape')
  expect([picker.props('open'), focused()]).toEqual([false, expect.stringContaining('Switch store')])
  await press('ArrowUp')
  expect(focused()).toContain('Store 5')
  await press('ArrowDown')
  expect(focused()).toContain('Store 1')
  await press('Tab')
  expect(focused()).toBe('Add store')
  await press('Tab')
  expect(focused()).toContain('Switch store')
  await press('Tab', true)
  expect(focused()).toBe('Add store')
})

it('reports a choice and closes, also on a press outside', async () => {
  const { picker, trigger, context } = openShop(2)
  context.devicesError[2] = true
  await trigger.trigger('click')
  const [first, second] = picker.findAll('[role="option"]')
  expect(first?.text()).toBe('Store 10 devices · bakery')
  expect(second?.text()).toBe('Store 2Device count unavailable · bakery')
  await second?.trigger('click')
  expect([picker.emitted('select'), picker.props('open')]).toEqual([[[2]], false])

  await trigger.trigger('click')
  document.body.dispatchEvent(new Event('pointerdown'))
  await nextTick()
  expect(picker.props('open')).toBe(false)
})

it('offers a new store when there is none', async () => {
  const { trigger, focused } = openShop(0)
  await trigger.trigger('click')
  await nextTick()
  expect(focused()).toBe('Add store')
})
