/*
 * Offers the products of a draft as lists to show and as edits to make. The lists include what is
 * pending in the chat, and each edit goes through one function that changes the draft and the
 * pending items alike. That function does nothing while the work is locked.
 */
import { computed } from 'vue'
import type { Product } from '@/products/productRecord'
import { mergePendingMaterials } from '../engine/dialogue/pendingMaterials'
import { rememberPicks } from '../engine/dialogue/productChanges'
import type { CreationItem } from '../engine/draft/creationItem'
import { itemsAsProducts, mergePickedProducts } from '../engine/draft/pickedProducts'
import type { Creator } from '../engine/session/useCreatorDraft'

/** The products of a draft, as the merchant picks them. What was picked in a chat and not sent is among them. */
export function useProductLines({ work }: Pick<Creator, 'work'>, onChange?: () => void) {
  const { draft, isLocked } = work
  const listedItems = computed(() => {
    const pending = draft.value.dialogue?.pending
    return pending ? mergePendingMaterials(draft.value, pending).items : draft.value.items
  })

  // The change runs once on the draft's items and again on pending ones, so it must depend on its
  // argument alone and return a new list.
  function edit(change: (items: CreationItem[]) => CreationItem[]): void {
    if (isLocked.value) return
    // The old list is held here before it is replaced, because rememberPicks needs both the old
    // and the new one.
    const { dialogue, items } = draft.value
    draft.value.items = change(items)
    if (dialogue) rememberPicks(dialogue, items, draft.value.items)
    const unsent = dialogue?.pending
    if (unsent) {
      // For a pending message with keys a and b, adding c leaves a and b, while removing a leaves
      // b.
      const changed = change(unsent.items)
      const known = new Set(unsent.items.map(({ key }) => key))
      // What goes along with a message stays that, and does not grow by what the draft has now.
      unsent.items = unsent.mode === 'message' ? changed.filter(({ key }) => known.has(key)) : changed
    }
    onChange?.()
  }

  return {
    listedItems,
    listedProducts: computed(() => listedItems.value.filter(({ productId }) => productId)),
    pickerProducts: computed(() => itemsAsProducts(listedItems.value, draft.value.storeId)),
    selectProducts: (products: readonly Product[]) =>
      edit((items) => mergePickedProducts(items, products, { withPrice: true })),
    // Items without a product id were not picked from a store, so they stay whatever ids are
    // given.
    removeProducts: (ids: readonly number[]) =>
      edit((items) => items.filter(({ productId }) => !productId || !ids.includes(productId))),
    setProductPrice: (id: number, isShown: boolean) =>
      edit((items) =>
        items.map((item) => {
          // Without a store amount there is no price to show, so the item stays as it is.
          // Otherwise a custom amount is dropped.
          const { storeAmount } = item.price
          if (item.productId !== id || storeAmount === null) return item
          return { ...item, price: { mode: isShown ? 'store' : 'hidden', amount: null, storeAmount } }
        }),
      ),
    removeManualItems: () => edit((items) => items.filter(({ productId }) => productId)),
  }
}
