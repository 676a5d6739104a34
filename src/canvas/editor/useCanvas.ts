import { computed, ref, shallowRef, watch } from 'vue'
import type { CanvasDoc } from '@/ads/canvas/canvasDoc'
import type { CanvasController, HistoryState } from '../scene/canvasController'

/** What the page knows of the document on its stage. Only the controller changes it. */
export function useCanvas(opened: CanvasDoc) {
  const doc = shallowRef(opened)
  const selectedId = ref<string | null>(null)
  const history = shallowRef<HistoryState>({ canUndo: false, canRedo: false, isDirty: false })

  /** A pull at a slider or a word being typed, which is no step in the history yet. */
  const isUnderWay = ref(false)
  watch(history, () => (isUnderWay.value = false), { flush: 'sync' })

  return {
    /** Absent until all that draws is here. */
    controller: shallowRef<CanvasController>(),
    doc,
    selected: computed(() => doc.value.layers.find(({ id }) => id === selectedId.value) ?? null),
    selectedId,
    history,
    isUnderWay,
    isChanged: computed(() => history.value.isDirty || isUnderWay.value),
  }
}

export type Canvas = ReturnType<typeof useCanvas>
