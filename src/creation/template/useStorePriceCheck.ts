import { computed, ref, shallowRef, watch } from 'vue'
import { latestWins } from '@/core/async/latestWins'
import { itemsOfChangedProducts, syncProductLooks } from '../engine/dialogue/productChanges'
import { productStoreAmount } from '../engine/draft/creationItem'
import { productLines } from '../engine/draft/pickedProducts'
import { changeDishes } from '../engine/prices/saidPrices'
import { syncItemPrices } from '../engine/prices/storePrices'
import { findChangedProducts } from '../engine/session/changedProducts'
import type { Creator } from '../engine/session/useCreatorDraft'

const nothing = () => ({ key: '', changed: [] as string[], missing: [] as string[] })
const namesOf = (items: readonly { name: string }[]) => items.map(({ name }) => name)

/**
 * Looks the draft's products up while `isWanted`. A template shows them as the shop has them now; in the chat the merchant has
 * settled what the ad says, and is only told, unless they are just being asked for prices.
 */
export function useStorePriceCheck(
  { work, editing }: Pick<Creator, 'work' | 'editing'>,
  isWanted: () => boolean,
) {
  const { draft, media, isLocked } = work
  const begin = latestWins()
  const updatedNames = ref<string[]>([])
  const renewedNames = ref<string[]>([])
  const checked = shallowRef(nothing())

  const isAsked = computed(() => {
    const { current, priceDraft } = draft.value.dialogue ?? {}
    // What is being typed was filled in with the prices of before.
    return current === 'price' && !priceDraft
  })
  const products = computed(() => productLines(draft.value))
  const key = computed(() => {
    if (!isWanted() || !draft.value.storeId || products.value.length === 0) return ''
    const shown = products.value.map(({ productId, name, image, price }) => [productId, name, image, price])
    return JSON.stringify([draft.value.storeId, isAsked.value, shown])
  })

  async function check(): Promise<void> {
    const isCurrent = begin()
    if (!key.value) checked.value = nothing()
    // The check's own new prices need no other one.
    if (checked.value.key === key.value) return

    const found = await findChangedProducts(draft.value).catch(() => null)
    if (!found || !isCurrent()) return
    const amounts = new Map(found.products.map((product) => [product.id, productStoreAmount(product)]))
    const isFree = !isLocked.value && media.value.length === 0
    if (draft.value.method === 'template' && isFree) {
      editing.fillIn((draft) => {
        renewedNames.value = [...new Set([...renewedNames.value, ...syncProductLooks(draft, found.products)])]
        updatedNames.value = [...new Set([...updatedNames.value, ...syncItemPrices(draft, amounts)])]
      })
    } else if (isAsked.value && isFree) {
      editing.fillIn((draft) => {
        if (!draft.dialogue) return
        changeDishes(draft, draft.dialogue, () => {
          for (const { productId = 0, price } of productLines(draft)) {
            const storeAmount = amounts.get(productId)
            if (storeAmount !== undefined) price.storeAmount = storeAmount
          }
        })
      })
    }
    const changed = itemsOfChangedProducts(draft.value, found.changed, found.products)
    const missing = changed.filter(({ productId }) => !amounts.has(productId ?? 0))
    checked.value = { key: key.value, changed: namesOf(changed), missing: namesOf(missing) }
  }

  watch(draft, () => {
    updatedNames.value = []
    renewedNames.value = []
    checked.value = nothing()
  })
  watch([key, draft], check, { immediate: true })

  const current = computed(() => (checked.value.key === key.value ? checked.value : null))
  const missingNames = computed(() => current.value?.missing ?? [])
  return {
    /** Whose new price the ad now shows. */
    updatedNames,
    /** Which have a new name or photo in the ad now. */
    renewedNames,
    missingNames,
    /** Everything that the merchant is to look at again. */
    changedNames: computed(() =>
      draft.value.method === 'template'
        ? [...updatedNames.value, ...missingNames.value]
        : (current.value?.changed ?? []),
    ),
  }
}
