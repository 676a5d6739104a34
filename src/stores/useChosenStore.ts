import { computed, ref } from 'vue'
import { useContextStore } from '@/core/stores/context'

/**
 * The store that a form is for: what the merchant chose in it, else what it was opened for, else the app's current
 * store. A list that comes late changes nothing that was chosen, and puts no other store in the place of one that is
 * gone. What `stands` already stays where it is, and may belong to none.
 */
export function useChosenStore(wantedId: number, stands = () => false) {
  const context = useContextStore()
  const chosenId = ref(0)
  const known = (id: number) => (context.stores.some((store) => store.id === id) ? id : 0)
  function unchosen(): number {
    if (!stands()) return known(wantedId) || (context.currentStore?.id ?? 0)
    return context.storesLoaded ? known(wantedId) : wantedId
  }
  return computed({
    /** 0 for none. */
    get: () => (chosenId.value ? known(chosenId.value) : unchosen()),
    set: (id) => void (chosenId.value = id),
  })
}
