import { enableAutoUnmount, mount } from '@vue/test-utils'
import { afterEach, expect, it } from 'vitest'
import { createBlankCanvasDoc, createImageLayer, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import { messageCatalog } from '@/core/messages/catalog'
import type { CanvasPanelProps } from './canvasPanel'
import CanvasPanels from './CanvasPanels.vue'
import { layerLabel } from './layerFace'
import { placed, placeOf } from './layerPlace'
import { highlightToggled, outlineToggled } from './textEffects'

enableAutoUnmount(afterEach)

const blank = createBlankCanvasDoc()
const headline = { ...createTextLayer(blank, 'headline', 'Tea'), id: 'headline' }
const picture = { ...createImageLayer(blank, '/tea.png'), id: 'picture', zoom: 2, panX: 10 }
const locked = { ...picture, id: 'locked', lockedForMerchant: true }

function open(panel: CanvasPanelProps['panel'], more: Partial<CanvasPanelProps> = {}) {
  const doc = { ...blank, layers: [locked, picture, headline] }
  const props: CanvasPanelProps = {
    panel,
    doc,
    selected: null,
    sourceKind: 'upload',
    uploadingImage: false,
    pendingOrientation: 'vertical',
    stores: [],
    storeId: 0,
    ...more,
  }
  const panels = mount(CanvasPanels, {
    props,
    global: { plugins: [messageCatalog] },
    attachTo: document.body,
  })
  const press = (text: string) =>
    panels
      .findAll('button')
      .find((button) => button.text() === text)
      ?.trigger('click')
  return { panels, press }
}

it.each([
  ['a text by its words', { ...headline, text: ' Tea \n' }, 'Tea'],
  ['an empty text as the canvas shows it', { ...headline, text: ' ' }, 'Enter your text'],
  ['the picture that a work began as', { ...picture, role: 'artwork', name: 'artwork' }, 'Base artwork'],
  ['a picture by its name', { ...picture, name: ' Noodles ' }, 'Noodles'],
  ['a picture without one', picture, 'Image'],
] as const)('calls %s', (_, layer, label) => {
  expect(layerLabel(layer)).toBe(label)
})

it('puts outline and pill on a text that can be read, and takes them off', () => {
  const white = { ...headline, fill: '#FFFFFF', stroke: undefined }
  expect(outlineToggled(white)).toEqual({ stroke: '#0f172a', strokeWidth: 6 })
  expect(outlineToggled({ ...white, fill: '#b91c1c' }).stroke).toBe('#ffffff')
  expect(outlineToggled({ ...white, ...outlineToggled(white) })).toEqual({ stroke: '', strokeWidth: 0 })
  expect(highlightToggled({ ...white, ...highlightToggled(white) }).highlightColor).toBe('')
})

it('moves and widens a turned layer about its middle', () => {
  const canvas = { width: 1000, height: 2000 }
  const turned = { ...picture, x: 500, y: 400, width: 200, height: 100, rotation: 90 }
  expect(placeOf(turned, canvas)).toEqual({ across: 45, down: 25, width: 20 })
  expect(placed(turned, canvas, { across: 50 })).toEqual({ x: 550, y: 400, width: 200, height: 100 })
  expect(placed(turned, canvas, { width: 40 })).toEqual({ x: 550, y: 300, width: 400, height: 200 })
})

it('shows a picture whole in one step', async () => {
  const { panels, press } = open('crop', { selected: picture })
  await press('Fit inside')
  expect(panels.emitted('updateLayer')).toEqual([[{ fit: 'contain', zoom: 1, panX: 50, panY: 50 }, false]])
})

it('takes a typed word for one change', async () => {
  const { panels } = open('text', { selected: headline })
  const field = panels.get('textarea')
  for (const text of ['Teas', 'Teas!']) {
    field.element.value = text
    await field.trigger('input')
  }
  await field.trigger('change')
  expect(panels.emitted('updateLayer')).toEqual([
    [{ text: 'Teas' }, true],
    [{ text: 'Teas!' }, true],
    [{ text: 'Teas!' }, false],
  ])
})

it('moves a layer by the arrow keys, once for each press, and past a locked one', async () => {
  const { panels } = open('layers')
  const grips = () => panels.findAll('.grip')
  expect(grips()).toHaveLength(2)
  await grips()[0]?.trigger('keydown', { key: 'ArrowUp' })
  await grips()[1]?.trigger('keydown', { key: 'ArrowDown' })
  expect(panels.emitted('reorderLayer')).toEqual([['picture', 0]])
})

it('offers a store to who has none', async () => {
  const { panels, press } = open('store')
  await press('Add store')
  expect(panels.emitted('addStore')).toHaveLength(1)
})
