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
  { store, storeId, chooseStore }: WorkDetails,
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

  /** Each choice that changed the document, too: one undo takes back both. */
  const choices: Record<'before' | 'after', ReturnType<typeof now>>[] = []
  const now = () => ({ storeId: storeId.value, doc: controller.value && snapshot(controller.value.getDoc()) })

  function select(id: number): void {
    const before = now()
    chooseStore(id)
    panel.value = ''
    showStore()
    const after = now()
    if (before.doc !== after.doc) choices.push({ before, after })
  }

  function travel(way: 'undo' | 'redo', from: 'before' | 'after', to: 'before' | 'after'): void {
    const left = now()
    controller.value?.[way]()
    const reached = now()
    const choice = choices.find((one) => one[from].doc === left.doc && one[to].doc === reached.doc)
    if (choice) chooseStore(choice[to].storeId)
  }

  return {
    isAdding,
    select,
    adopt(added: Store): void {
      context.upsertStore(added, true)
      select(added.id)
    },
    undo: () => travel('undo', 'after', 'before'),
    redo: () => travel('redo', 'before', 'after'),
  }
}
