import { computed } from 'vue'
import type { Product } from '@/products/productRecord'
import type { CreationItem } from '../engine/draft/creationItem'
import { itemsAsProducts, mergePickedProducts } from '../engine/draft/pickedProducts'
import type { Creator } from '../engine/session/useCreatorDraft'

/** The products of a draft, as the merchant picks them. What was picked in a chat and not sent changes with them. */
export function useProductLines({ work }: Pick<Creator, 'work'>, onChange?: () => void) {
  const { draft, isLocked } = work
  const pending = () => draft.value.dialogue?.pending
  const listedItems = computed(() => pending()?.items ?? draft.value.items)

  function edit(change: (items: CreationItem[]) => CreationItem[]): void {
    if (isLocked.value) return
    draft.value.items = change(draft.value.items)
    const unsent = pending()
    if (unsent) unsent.items = change(unsent.items)
    onChange?.()
  }

  return {
    listedItems,
    listedProducts: computed(() => listedItems.value.filter(({ productId }) => productId)),
    pickerProducts: computed(() => itemsAsProducts(listedItems.value, draft.value.storeId)),
    selectProducts: (products: readonly Product[]) =>
      edit((items) => mergePickedProducts(items, products, { withPrice: true })),
    removeProducts: (ids: readonly number[]) =>
      edit((items) => items.filter(({ productId }) => !productId || !ids.includes(productId))),
    setProductPrice: (id: number, isShown: boolean) =>
      edit((items) =>
        items.map((item) => {
          const { storeAmount } = item.price
          if (item.productId !== id || storeAmount === null) return item
          return { ...item, price: { mode: isShown ? 'store' : 'hidden', amount: null, storeAmount } }
        }),
      ),
    removeManualItems: () => edit((items) => items.filter(({ productId }) => productId)),
  }
}
