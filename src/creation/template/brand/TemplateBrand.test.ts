import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import { clearBrand } from '../../engine/draft/brand'
import { createCreationDraft } from '../../engine/draft/creationDraft'
import TemplateBrand from './TemplateBrand.vue'

enableAutoUnmount(afterEach)

const stores = [
  { id: 11, name: 'Nathan Road', logoUrl: 'https://media.example/11.png' },
  { id: 12, name: 'Tseung Kwan O', logoUrl: 'logo.png' },
] as never

function openBrand(storeId: number) {
  const draft = createCreationDraft(storeId)
  clearBrand(draft)
  const brand = mount(TemplateBrand, {
    props: { draft, stores, locked: false },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  const shown = () => {
    const { showStoreName, brandStoreId, logo } = brand.props('draft')
    return [showStoreName, brandStoreId, logo]
  }
  return { brand, shown, toggle: (on: boolean) => brand.get('[role=switch]').setValue(on) }
}

it('remembers whose brand it was while the ad shows none', async () => {
  const { brand, shown, toggle } = openBrand(11)
  await toggle(true)
  expect(shown()).toEqual([true, 11, 'https://media.example/11.png'])
  await brand.get('[role=radiogroup]').trigger('keydown', { key: 'End' })
  expect(brand.text()).toContain('The brand name will be used.')
  await toggle(false)
  expect(shown()).toEqual([false, 12, ''])
  await toggle(true)
  expect(shown()).toEqual([true, 12, ''])
})

it('asks for a store where the ad has none', async () => {
  const { brand, shown, toggle } = openBrand(99)
  await toggle(true)
  expect(shown()).toEqual([true, undefined, ''])
  expect(brand.text()).toContain('Choose a brand identity')
  await brand.get('input[type=radio]').setValue(true)
  expect(shown()[1]).toBe(11)
})
