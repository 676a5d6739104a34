/*
 * Checks how emptyArt picks a drawing for a kind, and that UiEmpty adds title and actions to it
 * only when given.
 */
import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { emptyArt } from './art/emptyArt'
import UiEmpty from './UiEmpty.vue'

// 'constructor' is a name that plain objects inherit, so a bare lookup would find a function
// instead of falling back to 'create'.
test.each([
  ['task', 'notice'],
  ['error', 'network'],
  ['unknown', 'create'],
  ['constructor', 'create'],
])('"%s" shows the drawing of "%s"', (kind, shown) => {
  expect(emptyArt(kind)).toBe(emptyArt(shown))
})

test('every kind has a drawing of its own', () => {
  const kinds = 'create favorite notice search network product store device permission loading'.split(' ')
  // A Set keeps equal drawings once, so a shared one would lower its size.
  expect(new Set(kinds.map(emptyArt)).size).toBe(kinds.length)
})

test('shows only the drawing until there is something to say or to do', () => {
  expect(mount(UiEmpty).element.children).toHaveLength(1)

  const page = mount(UiEmpty, {
    props: { title: 'No displays' },
    slots: { default: '<a href="/bind">Add</a>' },
  })
  expect(page.get('h2').text()).toBe('No displays')
  expect(page.find('p').exists()).toBe(false)
  expect(page.get('.ui-empty__actions').text()).toBe('Add')
})
