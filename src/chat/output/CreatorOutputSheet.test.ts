import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it } from 'vitest'
import { reactive } from 'vue'
import { messageCatalog, t } from '@/core/messages/catalog'
import { createCreationDraft, type CreationDraft } from '@/creation/engine/draft/creationDraft'
import CreatorOutputSheet from './CreatorOutputSheet.vue'

enableAutoUnmount(afterEach)
beforeEach(() => setActivePinia(createPinia()))

async function openSheet(props: Partial<InstanceType<typeof CreatorOutputSheet>['$props']> = {}) {
  const draft = reactive(createCreationDraft(1))
  const sheet = mount(CreatorOutputSheet, {
    props: {
      show: false,
      draft,
      locked: false,
      adjust: () => false,
      persist: () => true,
      ...props,
      'onUpdate:show': (show: boolean) => void sheet.setProps({ show }),
    },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  await sheet.setProps({ show: true })
  async function press(words: string): Promise<void> {
    const buttons = [...document.querySelectorAll<HTMLElement>('[role="dialog"] button')]
    buttons.find((button) => button.textContent.trim() === words)?.click()
    await flushPromises()
  }
  const text = () => document.querySelector('[role="dialog"]')?.textContent
  return { sheet, draft, press, text, isOpen: () => sheet.props('show') }
}

const landscape = () => t('creatorFlow.landscapeRatio')
const done = () => t('creatorPanels.done')

it('changes a brief at once, and says so until the phone has kept it', async () => {
  let isFull = true
  const { draft, press, text } = await openSheet({ persist: () => !isFull })
  await press(landscape())
  expect(draft.ratio).toBe('16:9')
  expect(text()).toContain(t('creatorPanels.outputSaveFailed'))
  isFull = false
  await press(t('creatorPanels.retrySave'))
  expect(text()).not.toContain(t('creatorPanels.outputSaveFailed'))
})

it('leaves a finished ad as it is, and gives the settings to its next version', async () => {
  const next: CreationDraft = reactive({ ...createCreationDraft(1), parentAdId: 7 })
  const { sheet, draft, press, isOpen } = await openSheet({
    resultPage: true,
    adjust: () => {
      void sheet.setProps({ draft: next, resultPage: false })
      return true
    },
  })
  await press(landscape())
  expect([draft.ratio, next.ratio]).toEqual(['9:16', '9:16'])
  await press(done())
  expect([draft.ratio, next.ratio, isOpen()]).toEqual(['9:16', '16:9', false])
})

it('stays with what was chosen when no next version can begin', async () => {
  const { draft, press, text, isOpen } = await openSheet({ resultPage: true })
  await press(landscape())
  await press(done())
  expect(text()).toContain(t('creatorPanels.applyFailed'))
  expect([draft.ratio, isOpen()]).toEqual(['9:16', true])
})

it('begins no version for nothing', async () => {
  const { press, isOpen } = await openSheet({
    resultPage: true,
    adjust: () => {
      throw new Error('nothing has changed')
    },
  })
  await press(done())
  expect(isOpen()).toBe(false)
})
