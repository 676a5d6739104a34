import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { noteComeback } from '@/core/async/comebacks'
import { ApiError } from '@/core/http/errors'
import { messageCatalog } from '@/core/messages/catalog'
import UiLoadFailure from './UiLoadFailure.vue'

enableAutoUnmount(afterEach)

it.each([
  [new ApiError('no signal', { isTransportError: true }), 'Network connection lost'],
  [new ApiError('gone', { code: 404 }), 'Ad is unavailable'],
])('after "%s" it says: %s', (failure, title) => {
  const global = { plugins: [messageCatalog] }
  const page = mount(UiLoadFailure, { props: { failure, title: 'Ad is unavailable' }, global })
  expect(page.get('h2').text()).toBe(title)
})

it('asks again when things may be well, unless that has begun', async () => {
  const global = { plugins: [messageCatalog] }
  const page = mount(UiLoadFailure, { props: { failure: null, title: 'Away' }, global })
  noteComeback()
  await page.setProps({ busy: true })
  expect(page.emitted('retry')).toBeUndefined()
  await page.setProps({ busy: false })
  noteComeback()
  await page.vm.$nextTick()
  expect(page.emitted('retry')).toHaveLength(1)
})
