import { ref, watch, type Ref } from 'vue'
import type { Store } from '@/core/api/stores'
import { useContextStore } from '@/core/stores/context'
import { fillTemplateSlots } from '../ad/productSlots'
import type { CanvasPanelKind } from '../panels/canvasPanel'
import { asSlotStore } from './openedWork'
import type { Canvas } from './useCanvas'
import type { WorkDetails } from './useWorkDetails'

/** The store that the ad is for. What began as a template also shows its name and logo. */
export function useLinkedStore(
  { controller }: Canvas,
  { store, chooseStore }: WorkDetails,
  panel: Ref<CanvasPanelKind | ''>,
  isTemplate: boolean,
) {
  const context = useContextStore()
  const isAdding = ref(false)
  watch(panel, (kind) => {
    if (kind === 'store' && !context.stores.length) void context.loadStores(true, { silent: true })
  })

  function showStore(): void {
    if (!isTemplate || !store.value || !controller.value) return
    const filled = fillTemplateSlots(controller.value.getDoc(), [], asSlotStore(store.value))
    controller.value.setDoc(filled, { preserveSelection: true })
  }
  // The list of stores may come later than the template.
  if (!store.value) watch(() => controller.value && store.value, showStore)

  function select(id: number): void {
    chooseStore(id)
    panel.value = ''
    showStore()
  }

  return {
    isAdding,
    select,
    adopt(added: Store): void {
      context.upsertStore(added, true)
      select(added.id)
    },
  }
}
