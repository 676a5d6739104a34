import { beforeEach, expect, it, vi } from 'vitest'
import type { CanvasDoc, CanvasLayer, CanvasTextLayer } from '@/ads/canvas/canvasDoc'
import { createBlankCanvasDoc, createImageLayer, createTextLayer } from '@/ads/canvas/newCanvasDoc'
import { CanvasController, type CanvasControllerOptions } from './canvasController'
import type { CanvasScene, SceneEvents, ShownCanvas } from './canvasScene'

const onSelect = vi.fn()
const onChange = vi.fn<(doc: CanvasDoc) => void>()
const onHistory = vi.fn()

let finger: SceneEvents
let shown: ShownCanvas
let typed: string | undefined
const scene = {
  show: (canvas: ShownCanvas) => void (shown = canvas),
  showGuides: vi.fn(),
  showHandles: vi.fn(),
  fit: vi.fn(),
  zoom: vi.fn(),
  setBackground: vi.fn(),
  openText: vi.fn((layer: CanvasTextLayer) => void (typed = layer.text)),
  closeText: () => {
    const text = typed
    typed = undefined
    return text
  },
  letGo: vi.fn(),
  draw: vi.fn<CanvasScene['draw']>(),
  destroy: vi.fn(),
} satisfies CanvasScene

beforeEach(() => {
  vi.clearAllMocks()
  typed = undefined
})

const blank = createBlankCanvasDoc('vertical')
const headline: CanvasLayer = {
  ...createTextLayer(blank, 'headline', 'Hello'),
  id: 'headline',
  x: 100,
  y: 200,
  width: 600,
  height: 200,
  fontSize: 80,
}
const picture: CanvasLayer = {
  ...createImageLayer(blank, '/noodles.jpg'),
  id: 'picture',
  x: 0,
  y: 0,
  width: 1080,
  height: 1920,
}
const locked: CanvasLayer = { ...picture, id: 'locked', lockedForMerchant: true }

function openCanvas(layers: CanvasLayer[], options: CanvasControllerOptions = {}) {
  const controller = new CanvasController(
    { ...blank, layers },
    {
      openScene: (_host, _background, events) => {
        finger = events
        return scene
      },
      onSelect,
      onChange,
      onHistory,
      ...options,
    },
  )
  controller.mount({} as HTMLElement)
  return controller
}

const layerOf = (controller: CanvasController, id: string) =>
  controller.getDoc().layers.find((layer) => layer.id === id)

it('lets a tap through to the uppermost layer that may be edited', () => {
  const controller = openCanvas([picture, headline, locked])
  const taps = [
    { at: { x: 150, y: 250 }, selects: 'headline' },
    { at: { x: 150, y: 900 }, selects: 'picture' },
    { at: { x: -5, y: 900 }, selects: null },
  ]
  for (const { at, selects } of taps) {
    finger.tapped(at, 20)
    expect(controller.getSelectedId()).toBe(selects)
  }
  controller.selectLayer('picture')
  finger.handleTapped({ x: 150, y: 250 })
  expect(controller.getSelectedId()).toBe('headline')
  finger.handleTapped({ x: 150, y: 900 })
  expect(controller.getSelectedId()).toBe('headline')
  controller.setMerchantMode(false)
  finger.tapped({ x: 150, y: 250 }, 20)
  expect(controller.getSelectedId()).toBe('locked')
})

it('makes one step of a drag, snaps it, and puts the layer back when a second finger comes', () => {
  const controller = openCanvas([headline])
  controller.selectLayer('headline')
  expect(finger.moved({ x: 180, y: 300 })).toEqual({ x: 180, y: 300 })
  expect(finger.moved({ x: 232, y: 400 })).toEqual({ x: 240, y: 400 })
  expect(scene.showGuides).toHaveBeenLastCalledWith([{ axis: 'x', pos: 540 }])
  expect(onChange).not.toHaveBeenCalled()
  finger.released()
  expect(scene.showGuides).toHaveBeenLastCalledWith([])
  expect(onChange).toHaveBeenCalledTimes(1)

  finger.moved({ x: 500, y: 500 })
  finger.calledOff()
  finger.released()
  expect(layerOf(controller, 'headline')).toMatchObject({ x: 240, y: 400 })
  expect(onChange).toHaveBeenCalledTimes(1)

  controller.undo()
  expect(layerOf(controller, 'headline')).toMatchObject({ x: 100, y: 200 })
  expect(controller.canUndo).toBe(false)
})

it('makes letters grow with the whole slow pull at a corner, and gives a text new lines at its side', () => {
  const controller = openCanvas([headline])
  controller.selectLayer('headline')
  const { x, y, rotation } = headline
  for (let width = 600; width <= 900; width += 1)
    finger.pulled({ x, y, rotation, width, height: width / 3 }, 'corner')
  finger.released()
  expect(layerOf(controller, 'headline')).toMatchObject({ width: 900, height: 300, fontSize: 120 })

  finger.pulled({ x, y, rotation, width: 450, height: 300 }, 'side')
  finger.released()
  expect(layerOf(controller, 'headline')).toMatchObject({ width: 450, fontSize: 120 })
})

it('keeps what is being typed or dragged before anything else happens', () => {
  const controller = openCanvas([headline, picture], { merchantMode: true })
  controller.moveLayerOrder('headline', 'front')
  const settling: [string, () => unknown][] = [
    ['selecting another layer', () => controller.selectLayer('picture')],
    ['previewing', () => controller.setPreviewMode(true)],
    ['saving', () => controller.getDoc()],
    ['leaving the field', () => finger.textLeft()],
  ]
  for (const [step, act] of settling) {
    controller.setPreviewMode(false)
    controller.selectLayer('headline')
    finger.tapped({ x: 150, y: 250 }, 0)
    expect(scene.openText).toHaveBeenCalled()
    typed = step
    finger.typed()
    expect(onHistory).toHaveBeenLastCalledWith({ canUndo: true, canRedo: false, isDirty: true })
    act()
    expect(layerOf(controller, 'headline')).toMatchObject({ text: step })
  }

  controller.selectLayer('headline')
  finger.moved({ x: 400, y: 900 })
  controller.undo()
  expect(layerOf(controller, 'headline')).toMatchObject({ x: 100, text: 'leaving the field' })
})

it('keeps 300 characters of a text and makes no step of the same one', () => {
  const controller = openCanvas([headline])
  controller.selectLayer('headline')
  finger.tapped({ x: 150, y: 250 }, 0)
  finger.textLeft()
  expect(controller.canUndo).toBe(false)
  finger.tapped({ x: 150, y: 250 }, 0)
  typed = '🍜'.repeat(320)
  finger.textLeft()
  expect(layerOf(controller, 'headline')).toMatchObject({ text: '🍜'.repeat(300) })
})

it.each([
  ['forward', ['b', 'a', 'c']],
  ['front', ['b', 'c', 'a']],
  [1.6, ['b', 'c', 'a']],
  [9, ['b', 'c', 'a']],
  [-3, null],
  ['backward', null],
  ['back', null],
] as const)('moves the lowest of three layers: %s', (target, order) => {
  const controller = openCanvas(['a', 'b', 'c'].map((id) => ({ ...headline, id })))
  controller.moveLayerOrder('a', target)
  expect(controller.getDoc().layers.map(({ id }) => id)).toEqual(order ?? ['a', 'b', 'c'])
  expect(onChange).toHaveBeenCalledTimes(order ? 1 : 0)
})

it('adds copies within the canvas and no more than fit', () => {
  const controller = openCanvas([{ ...headline, x: 1060, y: 10 }])
  const copy = controller.duplicateLayer('headline', 2)
  expect(controller.getSelectedLayer()).toMatchObject({ id: copy, x: 1040, y: 46 })
  expect(controller.duplicateLayer('headline', 2)).toBeNull()
  expect(controller.addLayer(headline)).not.toBe('headline')
})

it('turns a picture into the background and back in one step', () => {
  const controller = openCanvas([
    headline,
    { ...picture, src: ' /noodles.jpg ', opacity: 0.5 } as CanvasLayer,
  ])
  controller.selectLayer('picture')
  expect(controller.promoteLayerToBackground('headline')).toBe(false)
  expect(controller.promoteLayerToBackground('picture')).toBe(true)
  expect(onSelect).toHaveBeenLastCalledWith(null)
  expect(controller.getDoc()).toMatchObject({
    backgroundImage: { src: '/noodles.jpg', fit: 'cover', opacity: 0.5 },
    layers: [{ id: 'headline' }],
  })
  controller.undo()
  expect(controller.getDoc().backgroundImage).toBeUndefined()
  expect(controller.getDoc().layers).toHaveLength(2)
})

it('lets go of a layer that can no longer be edited and shows the other orientation whole', () => {
  const controller = openCanvas([headline])
  controller.selectLayer('headline')
  controller.updateLayer('headline', { visible: false })
  expect(onSelect).toHaveBeenLastCalledWith(null)
  scene.fit.mockClear()
  controller.setOrientation('horizontal')
  controller.undo()
  expect(scene.fit).toHaveBeenCalledTimes(2)
  expect(shown.doc.orientation).toBe('vertical')
})

it('makes a change without history part of the next step', () => {
  const controller = openCanvas([headline])
  onHistory.mockClear()
  controller.updateLayer('headline', { opacity: 0.8 }, { recordHistory: false })
  expect(onChange).toHaveBeenCalledTimes(1)
  expect(onHistory).not.toHaveBeenCalled()
  controller.updateLayer('headline', { opacity: 0.6 })
  controller.undo()
  expect(layerOf(controller, 'headline')).toMatchObject({ opacity: 1 })
})

it('exports only a canvas that is shown and has come out as a picture', async () => {
  const controller = openCanvas([])
  const blob = new Blob(['hi'], { type: 'image/png' })
  scene.draw.mockResolvedValueOnce({ blob, width: 1080, height: 1920 })
  const dataUrl = 'data:image/png;base64,aGk='
  expect(await controller.exportPng()).toEqual({ blob, dataUrl, width: 1080, height: 1920, bytes: 2 })
  scene.draw.mockResolvedValueOnce({ blob: null, width: 0, height: 0 })
  await expect(controller.exportPng()).rejects.toThrow('canvas_export_empty')
  controller.destroy()
  await expect(controller.exportPng()).rejects.toThrow('canvas_not_mounted')
})

it('reports nothing once it is destroyed', () => {
  const controller = openCanvas([headline])
  controller.destroy()
  vi.clearAllMocks()
  controller.removeLayer('headline')
  finger.released()
  expect([onSelect, onChange, onHistory].flatMap((listener) => listener.mock.calls)).toEqual([])
})
