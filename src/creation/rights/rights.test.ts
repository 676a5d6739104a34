import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import UiSheet from '@/ui/sheets/UiSheet.vue'
import UiButton from '@/ui/UiButton.vue'
import { createCreationDraft } from '../engine/draft/creationDraft'
import { createCreationItem } from '../engine/draft/creationItem'
import CreatorRightsSheet from './CreatorRightsSheet.vue'
import { rightsSummary } from './rightsSummary'

enableAutoUnmount(afterEach)

const template = { ...createCreationDraft(), method: 'template' as const }

it('is confirmed anew each time, and stays while the generation is being ordered', async () => {
  const sheet = mount(CreatorRightsSheet, {
    props: { draft: template, 'onUpdate:show': (show) => void sheet.setProps({ show }) },
    global: { plugins: [messageCatalog] },
  })
  await sheet.setProps({ show: true })
  const confirm = () => sheet.findAllComponents(UiButton)[1]?.element as HTMLButtonElement
  const close = async () => {
    await sheet.getComponent(UiSheet).vm.requestClose()
    await flushPromises()
    return !sheet.props('show')
  }
  expect(confirm().disabled).toBe(true)

  document.querySelector<HTMLInputElement>('[type=checkbox]')?.click()
  await sheet.setProps({ starting: true })
  expect(await close()).toBe(false)
  confirm().click()
  expect(sheet.emitted('confirm')).toBeUndefined()

  await sheet.setProps({ starting: false })
  confirm().click()
  expect(sheet.emitted('confirm')).toHaveLength(1)
  expect(await close()).toBe(true)
  await sheet.setProps({ show: true })
  expect(confirm().disabled).toBe(true)
})

it('names what somebody may have rights in', () => {
  const items = ['Rice', 'Tea'].map((name) => ({ ...createCreationItem(), name, productId: 1 }))
  const draft = { ...template, images: ['/a', '/b'], items: [...items, createCreationItem()] }
  expect(rightsSummary(template)).toBe('Scene: Template scene')
  expect(rightsSummary(draft)).toBe('Images: 2; Products: Rice, Tea; Scene: Template scene')
  expect(rightsSummary({ ...draft, method: 'ai' })).toBe('Images: 2; Products: Rice, Tea')
})
