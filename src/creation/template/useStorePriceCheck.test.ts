/*
 * Checks what happens when a store's price differs from the one in the draft: it is either taken
 * over or the product is named as changed. The draft starts at 42 while the mocked store answers
 * 49, and the state of the dialogue decides between the two.
 */
import { flushPromises } from '@vue/test-utils'
import { ref } from 'vue'
import { expect, it, vi } from 'vitest'
import type { Product } from '@/products/productRecord'
import { createDialogueState, type DialogueState } from '../engine/dialogue/dialogueState'
import { createCreationDraft } from '../engine/draft/creationDraft'
import { createCreationItem } from '../engine/draft/creationItem'
import type { Creator } from '../engine/session/useCreatorDraft'
import { useStorePriceCheck } from './useStorePriceCheck'

const wonton = { id: 7, name: 'Wonton noodles', price: 49 } as Product
// Vitest hoists this call above the imports, yet the factory can use wonton because it is read
// only when the function is called.
vi.mock('@/products/allProducts', () => ({
  loadProductsByIds: () => Promise.resolve({ products: [wonton], judged: new Set([7]) }),
}))

const priceDraft = { mode: 'custom', text: 'Wonton noodles 40', preset: '' } as const

// With the price step open and no price draft, 49 is taken over and no name is left. A price
// draft, or no current step, keeps 42 and names the product.
it.each<[Partial<DialogueState>, storeAmount: number, changed: string[]]>([
  [{ current: 'price' }, 49, []],
  [{ current: 'price', priceDraft }, 42, ['Wonton noodles']],
  [{ current: '' }, 42, ['Wonton noodles']],
])('with %j in the talk, the store asks %d and %j has changed', async (dialogue, amount, changed) => {
  const own = createCreationDraft(11)
  own.items = [createCreationItem({ ...wonton, price: 42 })]
  const draft = ref({ ...own, dialogue: createDialogueState(own) })
  const creator = {
    work: { draft, media: ref([]), isLocked: ref(false) },
    editing: { fillIn: (write: (draft: unknown) => void) => write(draft.value) },
  }
  const { changedNames } = useStorePriceCheck(creator as unknown as Creator, () => true)
  await flushPromises()
  Object.assign(draft.value.dialogue, dialogue)
  await flushPromises()
  expect([draft.value.items[0]?.price.storeAmount, changedNames.value]).toEqual([amount, changed])
  expect(draft.value.dialogue).toMatchObject(dialogue)

  // The merchant says the new price.
  Object.assign(draft.value.items[0]?.price ?? {}, { mode: 'custom', amount: 49 })
  // Watchers run after the change, so the names are read only once they have settled. A custom
  // amount equal to the store's 49 clears them.
  await flushPromises()
  expect(changedNames.value).toEqual([])
})
