import { mount, RouterLinkStub } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import HomeFeatures from './HomeFeatures.vue'

vi.mock('vue-router', () => ({ RouterLink: RouterLinkStub }))

const store = { storeId: '12' }
const both = { storeId: '12', deviceId: '7' }
it.each([
  [{ storeId: 12, deviceId: 7 }, both, store],
  [{ storeId: 12, deviceId: null }, store, store],
  [{ storeId: 0 }, {}, {}],
])('takes what is chosen on home (%o) along', (chosen, withDisplay, withStore) => {
  const features = mount(HomeFeatures, { props: chosen, global: { plugins: [messageCatalog] } })
  expect(features.findAllComponents(RouterLinkStub).map((link) => link.props('to'))).toEqual([
    { path: '/create/ai', query: withDisplay },
    { path: '/templates' },
    { path: '/devices', query: withStore },
    { path: '/products', query: withStore },
    { path: '/devices/schedule', query: withDisplay },
    { path: '/characters' },
  ])
})
