/*
 * Runs a real canvas controller over a template with one layer for a store's name and one for its
 * logo, and checks what these show as stores arrive, are chosen and are taken back. Changes go
 * from the controller into canvas.doc, where shown() reads them, while the details hold the work's
 * own name and store.
 */
import { flushPromises } from '@vue/test-utils'
import { effectScope, ref } from 'vue'
import { expect, it } from 'vitest'
import { createBlankCanvasDoc, createImageLayer, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import type { Store } from '@/core/api/stores'
import { useContextStore } from '@/core/stores/context'
import { asSample } from '../ad/productSlots'
import { CanvasController } from '../scene/canvasController'
import type { CanvasScene } from '../scene/canvasScene'
import { blankWork } from './openedWork'
import { useCanvas } from './useCanvas'
import { useLinkedStore } from './useLinkedStore'
import { useWorkDetails } from './useWorkDetails'

const blank = createBlankCanvasDoc()
const name = { ...createTextLayer(blank, 'headline', 'Sample'), id: 'name', role: 'storeName' as const }
const logo = { ...createImageLayer(blank, '', 'logo'), id: 'logo' }
const work = {
  ...blankWork(),
  sourceKind: 'canvas_template' as const,
  doc: asSample({ ...blank, layers: [name, logo] }),
}

/** A template on the canvas, before the list of stores has come. */
function open() {
  const canvas = useCanvas(work.doc)
  const controller = new CanvasController(work.doc, {
    // Whatever the controller asks of its scene is a function that does nothing, so documents and
    // history work without any drawing.
    openScene: () => new Proxy({} as CanvasScene, { get: () => () => {} }),
    onChange: (doc) => (canvas.doc.value = doc),
  })
  controller.mount(document.body)
  canvas.controller.value = controller
  const details = useWorkDetails(blankWork())
  const linked = effectScope().run(() => useLinkedStore(work, canvas, details, ref('')))
  if (!linked) throw new Error('no scope')
  const shown = () =>
    canvas.doc.value.layers.map((layer) => (layer.type === 'text' ? layer.text : 'src' in layer && layer.src))
  return { controller, details, linked, shown }
}

async function storesCome(): Promise<void> {
  const context = useContextStore()
  context.upsertStore({ id: 6, name: 'Harbour', logoUrl: 'harbour.png' } as Store)
  context.upsertStore({ id: 5, name: 'Nathan Road', logoUrl: 'nathan.png' } as Store, true)
  await flushPromises()
}

it('shows a store that comes late where the merchant has written nothing', async () => {
  const { controller, shown } = open()
  // Written before the stores come, this text is no longer the sample, so only the logo's place is
  // still free for store 5.
  controller.updateLayer('name', { text: 'My noodles' })
  await storesCome()
  expect(shown()).toEqual(['My noodles', 'nathan.png'])
})

it('takes back a chosen store together with its name, and brings it again', async () => {
  const { controller, details, linked, shown } = open()
  await storesCome()
  linked.select(6)
  controller.setBackground('#0f172a')
  // The first undo takes back the background, which matches no recorded step, so store 6 stays.
  // The second goes from the document after select(6) to the one before it, and store 5 returns
  // with it. The redo walks the same step forwards.
  const seen = [linked.undo, linked.undo, linked.redo].map((go) => {
    go()
    return [details.storeId.value, ...shown()]
  })
  expect(seen).toEqual([
    [6, 'Harbour', 'harbour.png'],
    [5, 'Nathan Road', 'nathan.png'],
    [6, 'Harbour', 'harbour.png'],
  ])
})

it('brings back the name that went together with the drawing', () => {
  const { controller, details, linked } = open()
  controller.setBackground('#0f172a')
  details.name.value = 'Friday prices'
  linked.asOneStep(() => {
    // The step is recorded only because the document changes here, too. With a reset of the
    // details alone, undo would have no step to take the name from.
    controller.setDoc(work.doc)
    details.reset()
  })
  expect(details.name.value).toBe('')
  linked.undo()
  expect(details.name.value).toBe('Friday prices')
})
