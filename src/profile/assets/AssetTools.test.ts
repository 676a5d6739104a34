import { mount } from '@vue/test-utils'
import { ref } from 'vue'
import { expect, it, vi } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import AssetTools from './AssetTools.vue'

it('leads from a store that is gone to all stores, which may be the only choice', async () => {
  const selectStore = vi.fn()
  const assets = {
    view: { storeId: ref(null), isScopeKnown: ref(true), unavailableStore: ref(true), selectStore },
    filter: { keyword: ref(''), isSearchOpen: ref(false) },
  }
  const tools = mount(AssetTools, {
    attachTo: document.body,
    props: { assets: assets as never, addLabel: '' },
    global: { plugins: [messageCatalog] },
  })
  await tools.get('[aria-haspopup]').trigger('click')
  document.querySelector<HTMLElement>('[role=option]')?.click()
  expect(selectStore).toHaveBeenCalledWith(0)
  tools.unmount()
})
