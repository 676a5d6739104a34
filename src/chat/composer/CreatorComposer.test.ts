import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import { createCreationDraft } from '@/creation/engine/draft/creationDraft'
import CreatorComposer from './CreatorComposer.vue'

const place = { question: '', title: '', hasStarted: true, hasResult: false } as const

it.each([
  ['sends', 'Larger letters', {}, { isSent: true, isKept: true }],
  ['ends a line with Shift', 'Larger', { shiftKey: true }, { isSent: false, isKept: false }],
  ['confirms a Chinese word', '大字', { isComposing: true }, { isSent: false, isKept: false }],
  ['confirms a Chinese word on an iPhone', '大字', { keyCode: 229 }, { isSent: false, isKept: false }],
  ['sends once while it is held', 'Larger', { repeat: true }, { isSent: false, isKept: true }],
  ['sends nothing without words', ' \n', {}, { isSent: false, isKept: true }],
])('Enter %s', async (_, modelValue, key, { isSent, isKept }) => {
  const composer = mount(CreatorComposer, {
    props: { modelValue, place, draft: createCreationDraft(1), locked: false, outputOpen: false },
    global: { plugins: [messageCatalog] },
  })
  const event = new KeyboardEvent('keydown', { key: 'Enter', cancelable: true, ...key })
  composer.get('textarea').element.dispatchEvent(event)
  expect({ isSent: composer.emitted('send') !== undefined, isKept: event.defaultPrevented }).toEqual({
    isSent,
    isKept,
  })
})

it('sends materials that need no words', async () => {
  const composer = mount(CreatorComposer, {
    props: {
      modelValue: '',
      place,
      draft: createCreationDraft(1),
      locked: false,
      outputOpen: false,
      hasMaterials: true,
    },
    global: { plugins: [messageCatalog] },
  })
  await composer.get('form').trigger('submit')
  expect(composer.emitted('send')).toHaveLength(1)
})
