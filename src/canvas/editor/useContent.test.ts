/*
 * Tests what happens when an upload ends while the merchant may be busy with something else. A
 * real controller runs on a fake scene, and the upload's answer is held back until a test lets it
 * arrive. In between, a test can type, select or change the panel, then compare the page before
 * and after. The photo has to reach the document in any case; only the panel and the selection
 * depend on what the merchant is doing.
 */
import { flushPromises } from '@vue/test-utils'
import { effectScope, ref } from 'vue'
import { showToast } from 'vant'
import { expect, it, vi } from 'vitest'
import { createBlankCanvasDoc, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import { apiClient } from '@/core/http/client'
import type { CanvasPanelKind, PicturePurpose } from '../panels/canvasPanel'
import { layerInSlot } from '../panels/textSlot'
import { CanvasController } from '../scene/canvasController'
import type { CanvasScene, SceneEvents } from '../scene/canvasScene'
import { useCanvas } from './useCanvas'
import { useContent } from './useContent'

// Only the toast is replaced, so that its text can be checked; the rest of the library stays real.
vi.mock('vant', async (load) => ({ ...(await load<object>()), showToast: vi.fn() }))
vi.mock('@/core/media/imageIntake', async (load) => ({
  ...(await load<object>()),
  // Lets the empty test file through as it is, without any check or conversion.
  prepareImageFile: async (file: File) => ({ ok: true, file }),
}))

const blank = createBlankCanvasDoc()
const headline = { ...createTextLayer(blank, 'headline', 'Hello'), id: 'headline' }

/** In the field over a text of the canvas, as long as it is open. */
let typed: string | undefined
/**
 * The events that the controller hands to its scene; calling them stands for touching the canvas.
 */
let finger: SceneEvents
const openScene = (_host: unknown, _background: unknown, events: SceneEvents) => {
  finger = events
  const scene: Partial<CanvasScene> = {
    openText: ({ text }) => void (typed = text),
    // Gives the typed text back once and forgets it, so a second close finds nothing.
    closeText() {
      const text = typed
      typed = undefined
      return text
    },
  }
  // Whatever else the controller calls on its scene does nothing, so the fake needs only the
  // methods that matter here.
  return new Proxy(scene as CanvasScene, {
    get: (known, name: keyof CanvasScene) => known[name] ?? (() => {}),
  })
}

/** A canvas on which a photo is on its way. */
async function upload(purpose: PicturePurpose) {
  const canvas = useCanvas({ ...blank, layers: [headline] })
  // The callbacks carry the controller's changes into the refs that `useContent` reads; without
  // them, its checks of selection and room would see the canvas as it was at first.
  const controller = new CanvasController(canvas.doc.value, {
    openScene,
    onSelect: (id) => (canvas.selectedId.value = id),
    onChange: (doc) => (canvas.doc.value = doc),
  })
  controller.mount(document.body)
  canvas.controller.value = controller
  const panel = ref<CanvasPanelKind | ''>('image')

  let arrive = () => {}
  const answer = { code: 0, message: '', data: { url: 'bowl.png' } }
  // The promise runs its function at once, so `arrive` is already the real one when this line is
  // done.
  vi.spyOn(apiClient, 'post').mockReturnValue(new Promise((resolve) => (arrive = () => resolve(answer))))
  const content = effectScope().run(() => useContent(canvas, panel))
  void content?.addPicture(new File([], 'bowl.png'), purpose, null)
  // Lets the upload get as far as the held-back request before a test goes on.
  await flushPromises()
  async function arrives(): Promise<void> {
    arrive()
    await flushPromises()
  }
  return { controller, panel, arrives }
}

it('goes on with the photo that the merchant has waited for', async () => {
  const { controller, panel, arrives } = await upload('add')
  await arrives()
  expect([panel.value, controller.getSelectedLayer()]).toMatchObject(['', { src: 'bowl.png' }])
  const background = await upload('background')
  await background.arrives()
  expect(background.panel.value).toBe('background')
})

// The slot does find the locked layer, so no second headline is added; the toast explains why the
// panel stays where it was.
it('shows a locked headline where no other one stands, and adds none beside it', () => {
  const layers = [{ ...headline, lockedForMerchant: true }]
  const canvas = useCanvas({ ...blank, layers })
  expect(layerInSlot(canvas.doc.value, 'headline')).toEqual(layers[0])
  const panel = ref<CanvasPanelKind | ''>('copy')
  effectScope().run(() => useContent(canvas, panel).editSlot('headline'))
  expect(showToast).toHaveBeenCalledWith('Locked')
  expect(panel.value).toBe('copy')
})

type Page = Awaited<ReturnType<typeof upload>>

it.each([
  [
    'over a text of the canvas',
    ({ controller, panel }: Page) => {
      panel.value = ''
      controller.selectLayer('headline')
      // The tap lands inside the headline and opens its field with the text it has; the next line
      // then stands for typing over it.
      finger.tapped({ x: headline.x + 10, y: headline.y + 10 }, 0)
      typed = 'Today only'
    },
  ],
  [
    'in a panel',
    ({ controller, panel }: Page) => {
      controller.selectLayer('headline')
      panel.value = 'text'
    },
  ],
  [
    'the ad’s name',
    ({ panel }: Page) => {
      panel.value = ''
      // A focused field outside the canvas: the panel is closed and the selection unchanged, so
      // only the focus shows that someone is typing.
      document.body.appendChild(document.createElement('input')).focus()
    },
  ],
])('leaves whoever types %s alone when a photo arrives', async (_, type) => {
  for (const purpose of ['add', 'background'] as const) {
    // `typed` outlives a page, so what the last round has left would otherwise count as typed in
    // this one.
    typed = undefined
    const page = await upload(purpose)
    const { controller, panel, arrives } = page
    type(page)
    const before = [panel.value, controller.getSelectedId(), typed]
    await arrives()
    expect([panel.value, controller.getSelectedId(), typed]).toEqual(before)
    // Text in an open field must be in the document, too, once the photo has arrived: "Today only"
    // in the first case, "Hello" in the others.
    const text = typed ?? 'Hello'
    const { backgroundImage, layers } = controller.getDoc()
    const brought = purpose === 'add' ? layers[1] : backgroundImage
    expect([layers[0], brought]).toMatchObject([{ text }, { src: 'bowl.png' }])
  }
})
