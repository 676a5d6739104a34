import { ref, watch, type Ref } from 'vue'
import type { Store } from '@/core/api/stores'
import { useContextStore } from '@/core/stores/context'
import type { CanvasWorkSource } from '../ad/canvasWorkSource'
import { fillStorePlaces } from '../ad/productSlots'
import { snapshot } from '../history/canvasHistory'
import type { CanvasPanelKind } from '../panels/canvasPanel'
import { asSlotStore } from './openedWork'
import type { Canvas } from './useCanvas'
import type { WorkDetails } from './useWorkDetails'

/** The store that the ad is for. What began as a template also shows its name and logo. */
export function useLinkedStore(
  work: CanvasWorkSource,
  { controller }: Canvas,
  { name, store, storeId, chooseStore }: WorkDetails,
  panel: Ref<CanvasPanelKind | ''>,
) {
  const context = useContextStore()
  const isAdding = ref(false)
  watch(panel, (kind) => {
    if (kind === 'store' && !context.stores.length) void context.loadStores(true, { silent: true })
  })

  function showStore(places?: { onlyFree: boolean }): void {
    if (work.sourceKind !== 'canvas_template' || !store.value || !controller.value) return
    const filled = fillStorePlaces(controller.value.getDoc(), asSlotStore(store.value), places)
    controller.value.setDoc(filled, { preserveSelection: true })
  }

  if (!work.parentAdId && !store.value) {
    const stopWaiting = watch(
      () => controller.value && store.value,
      (found) => {
        if (!found) return
        stopWaiting()
        // The list of stores came later than the template. What the merchant has written by then stays.
        showStore({ onlyFree: true })
      },
    )
  }

  /** Each change of the work's details that changed the document, too: one undo takes back both. */
  const steps: Record<'before' | 'after', ReturnType<typeof now>>[] = []
  const now = () => ({
    name: name.value,
    storeId: storeId.value,
    doc: controller.value && snapshot(controller.value.getDoc()),
  })

  function asOneStep(change: () => void): void {
    const before = now()
    change()
    const after = now()
    if (before.doc !== after.doc) steps.push({ before, after })
  }

  function select(id: number): void {
    asOneStep(() => {
      chooseStore(id)
      panel.value = ''
      showStore()
    })
  }

  function travel(way: 'undo' | 'redo', from: 'before' | 'after', to: 'before' | 'after'): void {
    const left = now()
    controller.value?.[way]()
    const reached = now()
    const step = steps.find((one) => one[from].doc === left.doc && one[to].doc === reached.doc)
    if (!step) return
    chooseStore(step[to].storeId)
    // What was typed since stays, unless the step itself changed the name.
    if (step.before.name !== step.after.name) name.value = step[to].name
  }

  return {
    isAdding,
    asOneStep,
    select,
    adopt(added: Store): void {
      context.upsertStore(added, true)
      select(added.id)
    },
    undo: () => travel('undo', 'after', 'before'),
    redo: () => travel('redo', 'before', 'after'),
  }
}
