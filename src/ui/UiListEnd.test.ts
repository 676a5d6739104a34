/*
 * Puts UiListEnd under a small list and presses its button through a successful, a failed and a
 * last load. After each press the focused element's text tells where the keyboard user ends up.
 * Rows and list state are refs, so a load changes the page by setting them.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { h, ref } from 'vue'
import { afterEach, expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import UiListEnd from './UiListEnd.vue'

enableAutoUnmount(afterEach)

it('leads the keyboard on with the first new row, and stays where nothing came', async () => {
  const rows = ref(2)
  const list = { hasMore: ref(true), isLoading: ref(false), state: ref<'ready' | 'failed'>('ready') }
  // loadMore calls whatever load holds at that moment, so a new assignment decides the next press.
  let load = async () => {}
  const texts = { moreText: 'More', failedText: 'Away', endText: 'All' }
  const page = mount(
    () =>
      h('main', [
        h(
          'ul',
          Array.from({ length: rows.value }, (_, row) =>
            h('li', { key: row }, h('button', `Row ${row + 1}`)),
          ),
        ),
        h(UiListEnd, { list: { ...list, loadMore: () => load() }, ...texts }),
      ]),
    { attachTo: document.body, global: { plugins: [messageCatalog] } },
  )
  async function press(): Promise<string | null | undefined> {
    // The rows have buttons too; the one at the end of the list comes last on the page.
    const button = page.findAll('button').at(-1)
    button?.element.focus()
    await button?.trigger('click')
    await flushPromises()
    return document.activeElement?.textContent?.trim()
  }

  load = async () => void (rows.value = 4)
  // Two rows become four, so the first new one is the third.
  expect(await press()).toBe('Row 3')
  load = async () => void (list.state.value = 'failed')
  await press()
  expect(page.text()).toContain('Away')
  // The load fails again and adds no row, so focus stays on the button, which now offers to
  // reload.
  expect(await press()).toBe('Reload')
  load = async () => {
    rows.value = 5
    list.state.value = 'ready'
    list.hasMore.value = false
  }
  // Focus still moves to the new row although this load was the last.
  expect(await press()).toBe('Row 5')
  expect(page.text()).toContain('All')
})
