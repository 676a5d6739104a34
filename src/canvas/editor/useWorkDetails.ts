import { computed, ref } from 'vue'
import { useContextStore } from '@/core/stores/context'
import { trimmed } from '@/core/text/trimmed'
import { useChosenStore } from '@/stores/useChosenStore'
import type { CanvasWorkSource } from '../ad/canvasWorkSource'

/** What belongs to the work beside its document. */
export function useWorkDetails({ workName, storeId: workStoreId, sourceAdId }: CanvasWorkSource) {
  const context = useContextStore()
  /** An ad that was opened, or a picture of one, may belong to no store. */
  const stands = Boolean(sourceAdId)
  const name = ref(workName)
  const savedName = ref(workName)
  const storeId = useChosenStore(workStoreId, () => stands)
  /** Where the work stood before the merchant chose another store; null while it stands there. */
  const storeBefore = ref<number | null>(null)

  return {
    stands,
    name,
    storeId,
    store: computed(() => context.stores.find(({ id }) => id === storeId.value) ?? null),
    isChanged: computed(
      () =>
        trimmed(name.value) !== trimmed(savedName.value) ||
        (storeBefore.value !== null && storeBefore.value !== storeId.value),
    ),
    chooseStore(id: number): void {
      storeBefore.value ??= storeId.value
      storeId.value = id
    },
    /** Back to what stands. */
    reset(): void {
      name.value = savedName.value
      if (storeBefore.value !== null) storeId.value = storeBefore.value
      storeBefore.value = null
    },
    markSaved(): void {
      savedName.value = name.value
      storeBefore.value = null
    },
  }
}

export type WorkDetails = ReturnType<typeof useWorkDetails>
