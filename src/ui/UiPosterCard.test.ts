import { mount } from '@vue/test-utils'
import { expect, test } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import UiPosterCard from './UiPosterCard.vue'

type Props = InstanceType<typeof UiPosterCard>['$props']

const card = (props: Partial<Props>) =>
  mount(UiPosterCard, { props: { title: 'Tea', ...props }, global: { plugins: [messageCatalog] } })

test.each([
  [
    ['Window', '', 'Until Friday'],
    ['Window', 'Until Friday'],
  ],
  ['Window', ['Window']],
  ['', []],
])('shows the lines of %j that say something', (meta, shown) => {
  expect(
    card({ meta })
      .findAll('small')
      .map((line) => line.text()),
  ).toEqual(shown)
})

test('made by AI goes before editable', () => {
  expect(card({ badgeLabel: 'Editable' }).text()).toContain('Editable')
  expect(card({ badgeLabel: 'Editable', ai: true }).text()).not.toContain('Editable')
})

test('is a toggle only when it is told whether it is chosen', () => {
  expect(card({}).attributes('aria-pressed')).toBeUndefined()
  expect(card({ selected: false }).attributes('aria-pressed')).toBe('false')
})

test('the entry to something new is never a video', () => {
  expect(card({ video: true }).find('.play').exists()).toBe(true)
  expect(card({ video: true, entry: true }).find('.play').exists()).toBe(false)
})

test('only a button has a type', () => {
  expect(card({}).attributes('type')).toBe('button')
  expect(card({ tag: 'article' }).attributes('type')).toBeUndefined()
})
