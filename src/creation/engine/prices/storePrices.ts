import type { CreationDraft } from '../draft/creationDraft'
import type { ItemPrice } from '../draft/creationItem'
import { storePrice } from '../draft/itemPrices'
import { productLines } from '../draft/pickedProducts'
import { changeDishes, changePrices } from './saidPrices'

/** By the product's id; null for a price on request. */
export type StoreAmounts = ReadonlyMap<number, number | null>

/** Templates show what the store asks, or nothing: a draft from the chat may say otherwise. True when a price changed. */
export function normalizeTemplatePrices(draft: CreationDraft): boolean {
  if (draft.method !== 'template') return false
  const wrong = productLines(draft).filter(({ price: { mode, storeAmount } }) =>
    mode === 'store' ? storeAmount === null : mode !== 'hidden',
  )
  for (const item of wrong) item.price = storePrice(item.price.storeAmount)
  return wrong.length > 0
}

/**
 * Nothing is shown because the merchant wants it so. In a template, a product without a known price has merely waited for one;
 * in a talk, the prices were settled for all of them.
 */
const isHiddenOnPurpose = ({ dialogue }: CreationDraft, { mode, storeAmount }: ItemPrice) =>
  mode === 'hidden' && (storeAmount !== null || Boolean(dialogue?.priceDecision))

/** Takes the store's new prices over, also where the merchant had set another. Gives the names of what now shows a new one. */
export function syncItemPrices(draft: CreationDraft, amounts: StoreAmounts): string[] {
  const names = new Set<string>()
  const change = () => {
    for (const item of productLines(draft)) {
      const storeAmount = amounts.get(item.productId ?? 0)
      if (storeAmount === undefined) continue
      const wasHidden = isHiddenOnPurpose(draft, item.price)
      const price = wasHidden
        ? { ...storePrice(storeAmount), mode: 'hidden' as const }
        : storePrice(storeAmount)
      const { mode, amount, storeAmount: known } = item.price
      if (mode === price.mode && amount === null && known === storeAmount) continue
      item.price = price
      if (!wasHidden) names.add(item.name)
    }
  }
  if (draft.dialogue) changeDishes(draft, draft.dialogue, change)
  else changePrices(draft, change)
  return [...names]
}
