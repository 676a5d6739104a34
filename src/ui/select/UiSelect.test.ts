/*
 * Opens a select in the document and checks where the focus goes, what is emitted and what
 * assistive technology is told. `openSelect` mounts it with four fruits, Banana chosen, and clicks
 * its button; `press` and `search` then send events to the focused element or the search field and
 * wait until the component has settled. Options are looked up in the whole document, since the
 * list is drawn outside the select's own element. The chosen value is not fed back, so
 * `modelValue` stays as the test set it.
 */
import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { h, KeepAlive } from 'vue'
import { messageCatalog } from '@/core/messages/catalog'
import UiField from '../UiField.vue'
import UiSelect from './UiSelect.vue'

enableAutoUnmount(afterEach)

/**
 * Each value is its place plus one, which the test of choosing relies on. Avocado is there to be
 * skipped, and Blueberry to show a second line, which `textContent` joins to the label without a
 * space.
 */
const fruit = [
  { value: 1, label: 'Apple' },
  { value: 2, label: 'Avocado', disabled: true, disabledReason: 'Sold out' },
  { value: 3, label: 'Banana' },
  { value: 4, label: 'Blueberry', sub: 'Frozen' },
]

const all = (selector: string) => Array.from(document.querySelectorAll<HTMLElement>(selector))
const labels = () => all('[role="option"]').map((option) => option.textContent)
const focused = () => document.activeElement?.textContent

async function openSelect(props: object = {}, how: 'tap' | 'keyboard' = 'tap') {
  const select = mount(UiSelect<number>, {
    props: { options: fruit, modelValue: 3, ...props },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  const trigger = select.get('button')
  // A click that comes from the keyboard has a `detail` of 0, and this is how the select can tell
  // it from a tap.
  await trigger.trigger('click', { detail: how === 'tap' ? 1 : 0 })
  await flushPromises()
  return { select, trigger, isOpen: () => trigger.attributes('aria-expanded') === 'true' }
}

async function press(key: string, shiftKey = false): Promise<void> {
  const event = new KeyboardEvent('keydown', { key, shiftKey, bubbles: true, cancelable: true })
  document.activeElement?.dispatchEvent(event)
  await flushPromises()
}

async function search(words: string): Promise<void> {
  const field = document.querySelector('input')
  // Fails with a clear reason when the select was opened without `searchable`.
  if (!field) throw new Error('There is no search field')
  field.value = words
  field.dispatchEvent(new Event('input'))
  await flushPromises()
}

test('the keys go through the options that can be chosen, without turning round at the ends', async () => {
  await openSelect()
  const visited = [focused()]
  // The second ArrowDown stays on the last option and ArrowUp stays on the first; the ArrowDown
  // after that passes over the disabled Avocado to Banana.
  for (const key of ['ArrowDown', 'ArrowDown', 'Home', 'ArrowUp', 'ArrowDown', 'End']) {
    await press(key)
    visited.push(focused())
  }
  expect(visited).toEqual([
    'Banana',
    'BlueberryFrozen',
    'BlueberryFrozen',
    'Apple',
    'Apple',
    'Banana',
    'BlueberryFrozen',
  ])
})

test('letters typed without a pause find an option by its beginning', async () => {
  // Only the clock is faked, which is what the typeahead reads; real timers keep `flushPromises`
  // working.
  vi.useFakeTimers({ toFake: ['Date'] })
  await openSelect({ modelValue: 1 })
  await press('b')
  // "b" alone finds Banana, and "bl" goes on to Blueberry.
  await press('l')
  expect(focused()).toBe('BlueberryFrozen')
  // Longer than the pause of 600, so "a" starts a new word. Without it "bla" would match nothing.
  vi.advanceTimersByTime(700)
  await press('a')
  expect(focused()).toBe('Apple')
  vi.useRealTimers()
})

test.each([
  ['another option tells it', 4, [[4]], false],
  ['the option that was chosen already only closes', 3, undefined, false],
  ['an option that cannot be chosen does nothing', 2, undefined, true],
])('choosing %s', async (_, value, told, staysOpen) => {
  const { select, trigger, isOpen } = await openSelect()
  all('[role="option"]')[value - 1]?.click()
  await flushPromises()
  // `emitted` gives `undefined` for an event that never came, so both events must come together or
  // not at all.
  expect([select.emitted('update:modelValue'), select.emitted('change')]).toEqual([told, told])
  expect(isOpen()).toBe(staysOpen)
  if (!staysOpen) expect(document.activeElement).toBe(trigger.element)
})

test('a search keeps what matches, counts it aloud and offers a way back when nothing does', async () => {
  const { select } = await openSelect({ searchable: true }, 'keyboard')
  const announcement = () => select.get('[role="status"]').text()
  expect(document.activeElement?.tagName).toBe('INPUT')
  // Spaces and case do not count, and the match is in the reason why Avocado is disabled, not in
  // its label.
  await search(' SOLD ')
  expect([labels(), announcement()]).toEqual([['AvocadoSold out'], '1 option found'])
  await search('kiwi')
  expect([labels(), announcement()]).toEqual([[], 'No matches found'])
  all('.notice button')[0]?.click()
  await flushPromises()
  // The button in the notice empties the search, which brings back all four options and silences
  // the count.
  expect([labels().length, announcement()]).toEqual([4, ''])
  expect(document.activeElement?.tagName).toBe('INPUT')
})

test('Tab goes on to the next control of the sheet', async () => {
  document.body.innerHTML = '<div aria-modal="true"><p></p><input id="next"></div><input>'
  const { isOpen } = await openSelect({}, 'tap')
  // Moves the mounted select into the sheet, in front of `#next`. The input behind the sheet is a
  // wrong place for the focus to land.
  document.querySelector('p')?.replaceWith(document.querySelector('.ui-select')?.parentElement ?? '')
  await press('Tab')
  expect([document.activeElement?.id, isOpen()]).toEqual(['next', false])
})

test('options that arrive or vanish while it is open keep the focus in the panel', async () => {
  const { select } = await openSelect({ options: [], state: 'loading' })
  expect(focused()).toContain('Loading options')
  // The focused loading notice disappears here, and the focus has to pass to the chosen option
  // instead of falling to the body.
  await select.setProps({ options: fruit, state: 'normal' })
  await flushPromises()
  expect(focused()).toBe('Banana')
  await select.setProps({ options: [], state: 'error' })
  await flushPromises()
  expect(focused()).toBe('Reload')
})

test('one select is open at a time, and a press elsewhere closes it', async () => {
  const first = await openSelect()
  const second = await openSelect()
  expect([first.isOpen(), second.isOpen()]).toEqual([false, true])
  // The body lies outside both selects, so this counts as a press elsewhere.
  document.body.dispatchEvent(new Event('pointerdown', { bubbles: true }))
  await flushPromises()
  expect(second.isOpen()).toBe(false)
})

test('closes when its page is kept alive behind another', async () => {
  const page = mount(
    {
      props: { isAway: Boolean },
      // `KeepAlive` only deactivates the select and does not unmount it, so clean-up on unmounting
      // would not close the list. As the list stands outside the page, it would stay in sight.
      setup: (props: { isAway: boolean }) => () =>
        h(KeepAlive, () => [props.isAway ? h('p') : h(UiSelect, { options: fruit })]),
    },
    { global: { plugins: [messageCatalog] } },
  )
  await page.get('button').trigger('click')
  expect(labels()).toHaveLength(4)
  await page.setProps({ isAway: true })
  expect(labels()).toHaveLength(0)
})

test('in a field it bears the label of the field, and says what is chosen', () => {
  const field = mount(UiField, {
    props: { label: 'Fruit' },
    slots: {
      default: ({ control }: { control: object }) =>
        h(UiSelect<number>, { ...control, options: fruit, modelValue: 3 }),
    },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  // The attribute holds several ids, read out in their order: the field's label first, then the
  // chosen option. `getElementById` finds them only because the field is attached to the document.
  const words = (attribute: string) =>
    field
      .get('button')
      .attributes(attribute)
      ?.split(' ')
      .map((id) => document.getElementById(id)?.textContent?.trim())
  expect(words('aria-labelledby')).toEqual(['Fruit', 'Banana'])
})
