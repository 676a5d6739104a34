import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { messageCatalog } from '@/core/messages/catalog'
import { assetPlace } from '@/playback/works/positions'
import InsertionSlots from './InsertionSlots.vue'
import type { SlotItem } from './slotItem'

enableAutoUnmount(afterEach)

const entry = (key: number, video = false): SlotItem => ({
  key,
  title: `Ad ${key}`,
  thumb: `${key}`,
  meta: '',
  video,
})

interface Given {
  items?: SlotItem[]
  place?: number
  /** How many leave from the place on. */
  leaving?: number
  disabled?: boolean
}

function slots(props: Given) {
  const { items = [entry(1), entry(2, true)], place = 1, leaving, disabled } = props
  const pending = [entry(9, true)]
  const modelValue = assetPlace(place)
  const replaced = leaving === undefined ? null : { position: modelValue, length: leaving }
  const list = mount(InsertionSlots, {
    props: { items, pending, modelValue, replaced, disabled },
    global: { plugins: [messageCatalog] },
  })
  const choices = () => list.findAll('button')
  return { list, choices, names: () => choices().map((choice) => choice.text()) }
}

it.each([
  ['an empty task', { items: [] }, ['Add after the last ad']],
  ['a task', {}, ['Add before the first ad', 'Add after ad 1', 'Add after the last ad']],
  ['an exchange', { leaving: 1 }, [1, 2].map((n) => expect.stringContaining(`Replace item ${n}, “Ad ${n}”`))],
])('offers the places of %s', (_, props, expected) => expect(slots(props).names()).toEqual(expected))

it.each([
  ['in the chosen gap', {}, ['Ad 1', 'Ad 9', 'Ad 2']],
  ['below the entry that leaves', { place: 0, leaving: 1 }, ['Ad 1', 'Ad 9', 'Ad 2']],
  ['below all that leave', { place: 0, leaving: 2 }, ['Ad 1', 'Ad 2', 'Ad 9']],
])('shows the new works %s', (_, props, expected) => {
  const { list } = slots(props)
  expect(list.findAll('strong').map((title) => title.text())).toEqual(expected)
  // A film that plays already has no picture, one that is about to join has its cover.
  expect(list.findAll('img').map((image) => image.attributes('src'))).toEqual(['1', '9'])
})

it('tells the place that was chosen, unless nothing can be chosen', async () => {
  const { list, choices } = slots({})
  await choices()[2]?.trigger('click')
  await list.setProps({ disabled: true })
  await choices()[0]?.trigger('click')
  expect(list.emitted('update:modelValue')).toEqual([[2]])
})
