import { enableAutoUnmount, flushPromises, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import type { StyleItem } from '@/templates/catalog/item'
import CreatorTemplatePreview from './CreatorTemplatePreview.vue'

enableAutoUnmount(afterEach)

const template = (ratios: readonly string[]): StyleItem => ({
  kind: 'image',
  key: 'image--steam',
  media: 'image',
  name: 'Steam',
  description: '',
  styleKey: 'steam',
  ratios,
  scenes: [],
  covers: { vertical: '', horizontal: '' },
})

it.each([
  ['the first shape of displays', ['16:9', '9:16'], {}, '9:16'],
  ['the ad’s own shape', ['16:9', '9:16'], { ratio: '16:9' }, '16:9'],
  ['another one where it lacks that', ['16:9', '9:16'], { ratio: '3:4' }, '9:16'],
  ['its own shapes where it has none of a display', ['1:1', '4:3'], {}, '1:1'],
  ['nothing to a saved ad of another shape', ['9:16'], { fixedRatio: '16:9' }, null],
  ['nothing once the service has it no more', ['9:16'], { ready: false }, null],
])('a template gives %s', async (_, ratios, props, used) => {
  const item = template(ratios)
  const preview = mount(CreatorTemplatePreview, {
    props: { item, ready: true, locked: false, ...props },
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  await flushPromises()
  document.querySelector<HTMLElement>('.ui-sheet__footer .ui-btn')?.click()
  expect(preview.emitted('use')).toEqual(used ? [[item, used]] : undefined)
})
