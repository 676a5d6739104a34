/*
 * Renders a heading, a box and a button, and turns busy on and off while a spy notes who is given
 * the focus. The three rows walk down the order of heirs: button, box, heading.
 */
import { defineComponent, h, nextTick, ref } from 'vue'
import { mount } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { useKeptFocus } from './useKeptFocus'

afterEach(() => vi.restoreAllMocks())

it.each([
  ['the button that was pressed', true, true, 'BUTTON'],
  ['what stands around it when it has gone', false, true, 'DIV'],
  ['the heading above when nothing else is named', false, false, 'H2'],
])('gives the focus back to %s', async (_, stays, hasHeir, heir) => {
  const isBusy = ref(false)
  const isThere = ref(true)
  const form = mount(
    defineComponent(() => {
      const around = ref<HTMLElement>()
      useKeptFocus(
        () => isBusy.value,
        () => (hasHeir ? around.value : null),
      )
      return () =>
        h('section', [
          h('h2'),
          h(
            'div',
            { ref: around, tabindex: -1 },
            isThere.value ? h('button', { disabled: isBusy.value }) : [],
          ),
        ])
    }),
    { attachTo: document.body },
  )
  // Before the spy, because the button must really hold the focus when busy begins.
  form.get('button').element.focus()
  const takers: string[] = []
  vi.spyOn(HTMLElement.prototype, 'focus').mockImplementation(function (this: HTMLElement) {
    // A browser gives it to nothing that is disabled.
    if (!this.hasAttribute('disabled')) takers.push(this.tagName)
  })
  isBusy.value = true
  // In the same tick as busy, so the composable still finds the button in place before the render
  // removes it.
  isThere.value = stays
  // Without a render in between, busy would be false again before the watcher that runs after
  // rendering saw a change.
  await nextTick()
  isBusy.value = false
  await nextTick()
  expect(takers).toEqual([heir])
  form.unmount()
})
