/*
 * Checks that UiLinkRow becomes a button, a router link or an outward link, depending on its
 * props.
 */
import { mount, RouterLinkStub } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import UiLinkRow from './UiLinkRow.vue'

vi.mock('vue-router', () => ({ RouterLink: RouterLinkStub }))

it.each([
  ['acts by itself', {}, { type: 'button' }],
  ['leads to a page of the app', { to: '/settings' }, { to: '/settings' }],
  ['leads out of the app', { href: 'https://example.com' }, { target: '_blank', rel: 'noopener noreferrer' }],
])('a row %s', (_, props, attributes) => {
  const row = mount(UiLinkRow, { props: { title: 'Settings', ...props } })
  const link = row.findComponent(RouterLinkStub)
  // A router link is judged by the stub's props, the other two by the attributes of the row's own
  // element.
  expect(link.exists() ? link.props() : row.attributes()).toMatchObject(attributes)
})
