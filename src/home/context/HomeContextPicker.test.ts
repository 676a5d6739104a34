/*
 * Mounts the store and display picker on a real context store that holds two shops, with Noodles
 * selected. `openShop` sets this up and hands back both buttons, a way to press keys on whatever
 * has the focus, and the text of the focused element. The tests then check option texts, emitted
 * events, focus and the ways to close.
 */
import { enableAutoUnmount, mount } from '@vue/test-utils'
import { showToast } from 'vant'
import { afterEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { messageCatalog } from '@/core/messages/catalog'
import { dismissTopLayer } from '@/core/platform/backButton'
import { useContextStore } from '@/core/stores/context'
import HomeContextPicker from './HomeContextPicker.vue'

// The rest of the library stays real; only the toast is replaced, so that its calls can be read.
vi.mock('vant', async (vant) => ({ ...(await vant<object>()), showToast: vi.fn() }))
// The picker is attached to the body, so one left mounted would stay in the page during the next
// test.
enableAutoUnmount(afterEach)

/**
 * The first display has no name and is therefore shown by its code.
 */
const displays = [
  { id: 40, storeId: 4, name: '', uniqueCode: 'SV-1', status: 'online' },
  { id: 41, storeId: 4, name: 'Window', uniqueCode: 'SV-2', status: 'offline' },
  { id: 42, storeId: 4, name: 'Counter', uniqueCode: 'SV-3', status: 'online' },
]

async function openShop(devices = displays) {
  const context = useContextStore()
  context.upsertStore({ id: 4, name: 'Noodles', industry: 'retail', devices } as never)
  context.upsertStore({ id: 5, name: 'Bakery', industry: 'food', devices: [] } as never)
  context.selectStore(4)
  const picker = mount(HomeContextPicker, {
    attachTo: document.body,
    props: { contentPending: new Map([40, 41].map((id) => [id, true])) },
    global: { plugins: [messageCatalog], stubs: { transition: true } },
  })
  const [store, device] = picker.findAll('[aria-haspopup]')
  const press = async (key: string) => {
    // A dispatched Tab does not move the focus in itself, so any move comes from the component's
    // own handling.
    document.activeElement?.dispatchEvent(
      new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }),
    )
    await nextTick()
    await nextTick()
  }
  if (!store || !device) throw new Error('no picker')
  return { context, picker, store, device, press, focused: () => document.activeElement?.textContent?.trim() }
}

it('tells how each display of the store is, and asks for their news while they are seen', async () => {
  const { picker, device } = await openShop()
  await device.trigger('click')
  // Displays 40 and 41 both have content pending, but being offline comes first, so only 40 says
  // so. Display 42 is not in the map and counts as having nothing pending.
  expect(picker.findAll('[role="option"]').map((option) => option.text())).toEqual([
    'SV-1Content update pending',
    'WindowDevice offline',
    'CounterDevice online',
  ])
  await device.trigger('click')
  expect(picker.emitted('open')).toEqual([['device'], [null]])
})

it('moves to another store with a word on it, and says nothing of the same one', async () => {
  const { context, picker, store } = await openShop()
  // Noodles is already selected, so choosing it must add no toast; only Bakery brings one.
  for (const name of ['Noodles', 'Bakery']) {
    await store.trigger('click')
    await picker
      .findAll('[role="option"]')
      .find((option) => option.text().startsWith(name))
      ?.trigger('click')
  }
  expect(context.currentStoreId).toBe(5)
  expect(vi.mocked(showToast).mock.calls).toEqual([
    ['Switched to Bakery. Showing devices in this store only.'],
  ])
  expect(picker.find('[role="dialog"]').exists()).toBe(false)
})

it('keeps the focus among both buttons, the chosen display and "Add device"', async () => {
  const { device, press, focused } = await openShop()
  await device.trigger('click')
  await nextTick()
  const visited: (string | undefined)[] = []
  for (let step = 0; step < 4; step++) {
    // The focus is noted before each Tab, so the first entry is where opening put it. Window and
    // Counter are missing because Tab stops only at the chosen display within the list.
    visited.push(focused())
    await press('Tab')
  }
  expect(visited).toEqual([
    'SV-1Content update pending',
    'Add device',
    expect.stringContaining('Noodles'),
    expect.stringContaining('SV-1'),
  ])
})

it('closes for the phone’s back button, a press beside it and a page that scrolls', async () => {
  const { picker, store } = await openShop()
  const ways = [
    () => dismissTopLayer(),
    () => picker.get('.mask').trigger('click'),
    () => document.dispatchEvent(new Event('scroll')),
  ]
  // The picker is opened anew for each way, so each has to close it by itself.
  for (const way of ways) {
    await store.trigger('click')
    expect(picker.find('[role="dialog"]').exists()).toBe(true)
    await way()
    await nextTick()
    expect(picker.find('[role="dialog"]').exists()).toBe(false)
  }
})
