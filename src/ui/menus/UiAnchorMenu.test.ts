/*
 * Mounts two menu components and drives them with key events and clicks, then reads the focus, the
 * emitted events and the register of floating layers. `openMenu` focuses a button first and feeds
 * `update:show` back into the `show` prop, so a menu that asks to close really closes. The menus
 * are mounted without `attachTo`, yet the helpers find them through `document`, because they draw
 * themselves there and not inside the wrapper.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import { closeFloatingLayersIn, hasFloatingLayer } from '@/ui/sheets/floatingLayers'
import type { UiMenuItem } from './menuItem'
import UiAnchorMenu from './UiAnchorMenu.vue'
import UiLeaveMenu from './UiLeaveMenu.vue'

// A menu left mounted would still answer the `document` queries of the next test.
enableAutoUnmount(afterEach)

const find = <T extends HTMLElement>(selector: string) => document.querySelector<T>(selector)
const items = () => Array.from(document.querySelectorAll<HTMLButtonElement>('[role="menuitem"]'))
const error = () => find('[role="alert"]')?.textContent

/**
 * The key goes to whatever has the focus, as in a browser. A synthetic Tab moves nothing by
 * itself, so a changed focus is the menu's own doing.
 */
async function press(key: string, shiftKey = false): Promise<void> {
  const event = new KeyboardEvent('keydown', { key, shiftKey, bubbles: true, cancelable: true })
  document.activeElement?.dispatchEvent(event)
  await flushPromises()
}

/**
 * Disabled items count in `index` too, and an index without an item clicks nothing.
 */
async function choose(index: number): Promise<void> {
  items()[index]?.click()
  await flushPromises()
}

/** A control with an open menu, whose owner does what the menu asks for. */
async function openMenu(menuItems: UiMenuItem[]) {
  document.body.innerHTML = '<main><button id="more">More</button></main>'
  find('#more')?.focus()
  const menu = mount(UiAnchorMenu, {
    props: { show: true, items: menuItems, 'onUpdate:show': (show) => void menu.setProps({ show }) },
    global: { plugins: [messageCatalog] },
  })
  await flushPromises()
  return menu
}

test('the arrow keys and Tab go round the items that can be chosen', async () => {
  await openMenu([
    { key: 'rename', label: 'Rename' },
    { key: 'share', label: 'Share', disabled: true },
    { key: 'delete', label: 'Delete' },
  ])
  // The focus starts on the menu and not on an item, which is why the first ArrowUp below lands on
  // the last one.
  expect(document.activeElement?.role).toBe('menu')
  const visited: (string | null | undefined)[] = []
  for (const key of ['ArrowUp', 'ArrowDown', 'Tab', 'Tab', 'End', 'Home']) {
    await press(key)
    visited.push(document.activeElement?.textContent)
  }
  expect(visited).toEqual(['Delete', 'Rename', 'Delete', 'Rename', 'Delete', 'Rename'])
})

test('Escape, a press beside it and the end of its sheet close the menu without a choice', async () => {
  const ways = [
    () => press('Escape'),
    () => find('[aria-hidden="true"]')?.click(),
    () => closeFloatingLayersIn(find('main')),
  ]
  for (const dismiss of ways) {
    const menu = await openMenu([{ key: 'rename', label: 'Rename' }])
    await dismiss()
    await flushPromises()
    // Comparing the whole record also rules out a `select` and a second closing.
    expect(menu.emitted()).toEqual({ 'update:show': [[false]], cancel: [[]] })
    expect(document.activeElement?.id).toBe('more')
    expect(hasFloatingLayer()).toBe(false)
  }
})

test('stays open and busy while an item works, and says why it failed', async () => {
  // A text is shown as it is, `false` and a thrown error fall back to `errorText`, and `undefined`
  // counts as success.
  const outcomes = ['The display is offline.', false, new Error('network'), undefined]
  // Each run puts its own resolver here, so the test decides when the work ends.
  let finish = () => {}
  const run = vi.fn(async () => {
    await new Promise<void>((resolve) => (finish = resolve))
    const outcome = outcomes.shift()
    if (outcome instanceof Error) throw outcome
    return outcome
  })
  const menu = await openMenu([
    { key: 'restart', label: 'Restart', run, errorText: 'Not restarted.' },
    { key: 'rename', label: 'Rename' },
  ])

  for (const reason of ['The display is offline.', 'Not restarted.', 'Not restarted.', undefined]) {
    await choose(0)
    // The reason from the round before is gone as soon as new work starts.
    expect(error()).toBe('')
    expect(hasFloatingLayer()).toBe(false)
    // Another item, Escape and a press beside the menu all have to bounce off while the work is
    // pending.
    await choose(1)
    await press('Escape')
    find('[aria-hidden="true"]')?.click()
    expect(menu.emitted()).toEqual({})
    finish()
    await flushPromises()
    // After the last round there is no alert left to read, as success closes the menu.
    expect(error()).toBe(reason)
  }
  expect(menu.emitted()).toEqual({ 'update:show': [[false]], select: [['restart']] })
  expect(run).toHaveBeenCalledTimes(4)
})

test('work that ends after the menu was closed changes nothing, even when it is open again', async () => {
  let finish = () => {}
  const run = () => new Promise<void>((resolve) => (finish = resolve))
  const menu = await openMenu([{ key: 'restart', label: 'Restart', run }])
  await choose(0)
  // Closing and reopening through the prop emits nothing, so any event recorded below could come
  // only from the outdated run.
  await menu.setProps({ show: false })
  await menu.setProps({ show: true })
  finish()
  await flushPromises()
  expect(menu.emitted()).toEqual({})
})

test('the way out of an editor hangs from its back button and stays open when saving fails', async () => {
  document.body.innerHTML = '<button data-app-back>Back</button>'
  // The first save fails by resolving to `false`, and later ones succeed.
  const save = vi.fn().mockResolvedValueOnce(false).mockResolvedValue(undefined)
  const menu = mount(UiLeaveMenu, { props: { show: true, save }, global: { plugins: [messageCatalog] } })
  await flushPromises()
  await choose(1)
  expect(error()).toMatch(/^Not saved/)
  expect(menu.emitted('leave')).toBeUndefined()
  await choose(1)
  expect(menu.emitted('leave')).toEqual([['save']])
  // Nothing focused the button beforehand, so the menu found it by its attribute.
  expect(document.activeElement?.textContent).toBe('Back')
})
