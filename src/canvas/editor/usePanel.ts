/*
 * Holds which panel is open and turns the events of the panels into calls on the canvas
 * controller. The panel, the selection and the controller stay in step through two watchers, and
 * while there is no controller the calls simply fall away. Changes that are still going on are
 * kept out of the history until their last one.
 */
import { ref, watch } from 'vue'
import type { CanvasOrientation } from '@/ads/canvas/canvasDoc'
import type { CanvasPanelEvents, CanvasPanelKind } from '../panels/canvasPanel'
import type { Canvas } from './useCanvas'

/** They show the selected layer, and go with the selection. */
const OF_A_LAYER: readonly string[] = ['text', 'font', 'color', 'layout', 'replace', 'crop', 'filter']

/**
 * Makes each event's tuple the parameters of its handler, so that satisfies below types change, id
 * and goesOn without annotations.
 */
type Answers = { [Event in keyof CanvasPanelEvents]: (...told: CanvasPanelEvents[Event]) => void }

/** The open panel, and what becomes of what the merchant does to the canvas in it. */
export function usePanel({ controller, doc, selectedId, isUnderWay }: Canvas) {
  const panel = ref<CanvasPanelKind | ''>('')
  const pendingOrientation = ref<CanvasOrientation>('vertical')

  // Handles show only while no panel is open. The orientation is read anew each time the size
  // panel opens, so a choice that was not applied does not linger.
  watch(panel, (kind) => {
    controller.value?.settle()
    controller.value?.showHandles(!kind)
    if (kind === 'size') pendingOrientation.value = doc.value.orientation
  })
  watch(selectedId, (id) => {
    if (id === null && OF_A_LAYER.includes(panel.value)) panel.value = ''
  })

  // A slider that tells 10 and 20 with goesOn and then 30 without it leaves one step in the
  // history, and isUnderWay ends as false.
  function step(goesOn = false): { recordHistory: boolean } {
    isUnderWay.value = goesOn
    return { recordHistory: !goesOn }
  }

  const answers = {
    updateLayer(change, goesOn) {
      if (selectedId.value) controller.value?.updateLayer(selectedId.value, change, step(goesOn))
    },
    selectLayer(id) {
      panel.value = ''
      controller.value?.selectLayer(id)
    },
    deleteLayer: (id) => void controller.value?.removeLayer(id),
    reorderLayer: (id, place) => controller.value?.moveLayerOrder(id, place),
    moveOrder(to) {
      if (selectedId.value) controller.value?.moveLayerOrder(selectedId.value, to)
    },
    setBackground: (color, goesOn) => controller.value?.setBackground(color, step(goesOn)),
    updateBackgroundImage(change, goesOn) {
      const image = doc.value.backgroundImage
      if (image) controller.value?.setBackgroundImage({ ...image, ...change }, step(goesOn))
    },
    clearBackgroundImage: () => controller.value?.setBackgroundImage(null),
    'update:pendingOrientation': (orientation) => void (pendingOrientation.value = orientation),
  } satisfies Partial<Answers>

  return {
    panel,
    pendingOrientation,
    answers,
    // Closing the panel does not touch pendingOrientation, so the choice is still there for the
    // next line.
    applyOrientation(): void {
      panel.value = ''
      controller.value?.setOrientation(pendingOrientation.value)
    },
  }
}
